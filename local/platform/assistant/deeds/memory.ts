import type { MemoryCard } from '../../../../src/platform/endpoints/memory';
import { westernDigits } from '../../../../src/util/number';
import { factIn } from '../../features/memory-facts';
import { languageOf } from '../../language-of';
import type { Answer } from '../answer';
import type { KnownOfUser, Question } from '../question';
import { answering, type Texts } from '../told';
import type { Deed } from './deed';
import { hear } from './hearing/hear';
import { stemOf, stemsOf } from './reading/names';
import { OWED } from './reading/talk';
import { find, isSame, plainOf, type Word, wordsOf } from './reading/words';
import { inARow, say } from './wording';

const PATH = '/api/memory/items';

export const remember: Deed<{ text: string }> = {
  name: 'remember',
  about: 'Keeps something about the user or their people for good.',
  takes: { text: { type: 'string', description: 'what is to be remembered, as the user says it' } },
  sentence: ({ text }) => ({ ar: `تذكّر: ${text}`, en: `Remember: ${text}` }),
  async carryOut({ hands }, given) {
    const { text } = given;
    const { items } = await hands.read<{ items: MemoryCard[] }>(PATH);
    const known = items.find((card) => isSame(card.text, text));
    const { category } = factIn(text) ?? {};
    const item = known ?? (await hands.change<{ item: MemoryCard }>('POST', PATH, { text, category })).item;
    return {
      result: known
        ? { ar: `أتذكّرها من قبل: ${text}.`, en: `I remember that already: ${text}.` }
        : { ar: `حفظتها: ${text}.`, en: `Noted: ${text}.` },
      receipts: [{ deed: 'remember', id: item.id, name: text, given }],
    };
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
};

/** «مين عليه مصاري؟», "who owes me money?" */
export function debtsIn(cards: string[]): Texts {
  const owed = cards.filter((card) => find(wordsOf(card), OWED));
  return inARow(owed, '\n') ?? { ar: 'لا دين في ذاكرتي.', en: 'I remember no debt.' };
}

/** The cards that speak of it. */
export function rememberedOf(about: string, cards: string[]): Texts {
  const none = { ar: `لا شيء في ذاكرتي عن «${about}».`, en: `There is nothing in my memory about “${about}”.` };
  return cardsAbout(wordsOf(about), cards) ?? none;
}

/** Those that share most words with it. What is written in another language can't be compared, and is told where none does. */
export function cardsAbout(about: Word[], cards: string[]): Texts | undefined {
  const shared = cards.map((card) => sharedWith(card, about));
  const most = Math.max(1, ...shared);
  const found = cards.filter((_, place) => shared[place] === most);
  // Digits are shown as everywhere.
  if (found.length) return inARow(found.map(westernDigits), '\n');
  const isOther = (card: string) => languageOf(card) !== languageOf(plainOf(about));
  const others = inARow(cards.filter(isOther), '\n');
  return others && say('هذا ما أتذكّره عنك:\n{others}', 'This is what I remember of you:\n{others}', { others });
}

function sharedWith(card: string, about: Word[]): number {
  const stems = wordsOf(card).map(stemOf);
  return stemsOf(about).filter((stem) => stems.includes(stem)).length;
}

/** What was kept and holds each word of a question answers it before all else. */
export function recall(question: Question): Answer | undefined {
  const words = wordsOf(question.command);
  // It need not sound much like a question of what was kept.
  if (!hear(words).some(({ chances }) => chances.recall > 0.1)) return undefined;
  const least = Math.max(2, stemsOf(words).length);
  const cards = (question.cards ?? []).filter((card) => sharedWith(card, words) >= least);
  const told = inARow(cards.map(westernDigits), '\n');
  return told && answering(question, () => ({ result: told }));
}

/** Whoever asks what the assistant knows about them reads all of it. */
export function whatIsKnown(known: KnownOfUser): Texts {
  const { name, businessName, profession, cards = [], imports, instructions } = known;
  const person = inARow(
    [
      name && say('اسمك {name}', 'You are {name}', { name }),
      businessName && say('عملك {businessName}', 'your business is {businessName}', { businessName }),
      profession && say('مهنتك {profession}', 'your profession is {profession}', { profession }),
    ],
    { ar: '، و', en: ', ' },
  );
  const kept = inARow([...cards, imports], '\n');
  const besides = person && { ar: ' غير هذا', en: ' else' };
  const none = say('لا شيء{besides} في ذاكرتي بعد.', 'There is nothing{besides} in my memory yet.', { besides });
  const memory = kept ? say('وأتذكّر:\n{kept}', 'I remember:\n{kept}', { kept }) : none;
  return say('{known}\n\nتعليماتك:\n{instructions}', '{known}\n\nYour instructions:\n{instructions}', {
    known: inARow([person, memory], '. '),
    instructions: instructions || { ar: 'لا تعليمات بعد.', en: 'None yet.' },
  });
}
