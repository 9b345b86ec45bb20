import type { Lang } from '../../../src/store/app-state';
import { shortened } from '../../../src/util/text';
import { Refusal } from '../refusal';
import type { Answer, Reply } from './answer';
import type { Question } from './question';

export type Texts = Record<Lang, string>;

/** What was done. It stays on the turn, so that the next message can take it back. */
export interface Receipt {
  deed: string;
  /** The record that it has made or changed. */
  id: string | number;
  /** What people call it. */
  name: string;
  /** What the deed was given: a correction changes a part of it. */
  given: object;
}

/** What the assistant says. */
export interface Told {
  /** What was done, or the text or the figure that was asked for. */
  result?: Texts;
  /** A question back, a refusal or small talk. With these alone, no task is done. */
  words?: Texts;
  offers?: Offer[];
  receipts?: Receipt[];
  /** What the reply carries besides. */
  more?: Partial<Reply>;
}

/** A button that puts a whole sentence into the composer, and does nothing else. */
export interface Offer {
  label: Texts;
  sentence: Texts;
}

const LABEL_LENGTH = 60;
/** With these words in an answer the app offers to build a new skill. What somebody has written themselves means none. */
const OFFERS_SKILL = /لم أتعرّف على أمر تنفيذي واضح|لم أجد أداة|لا أستطيع/g;

/**
 * The answer that is made while its turn runs, right before that is kept: what it does must not be done again when the
 * message comes once more.
 */
export function answering(question: Question, tell: () => Told | Promise<Told>): Answer {
  return { compose: async () => replyWith(question, await tell()) };
}

function replyWith({ lang, isTask, isSpoken }: Question, told: Told): Reply {
  const { result, words, offers = [], receipts, more } = told;
  const origin = { source: result ? 'local' : 'words', model: 'rules', ...more, ...(receipts?.length && { receipts }) };
  // Neither in a call nor beside a task does anybody see the buttons.
  const unseen = isSpoken || isTask ? offers.map(({ sentence }) => sentence[lang]) : [];
  const aloud = unseen
    .filter((sentence) => !words?.[lang].includes(sentence))
    .map((sentence) => `«${sentence}»`)
    .join({ ar: ' أو ', en: ' or ' }[lang]);
  if (isTask) {
    // Nobody answers a question there, and it would pass for the thing done.
    if (!result) throw new Refusal(422, [words?.[lang], aloud].filter(Boolean).join('\n'));
    return { reply: withoutSkillOffer(result[lang]), ...origin };
  }
  return {
    reply: withoutSkillOffer([result?.[lang], words?.[lang], aloud].filter(Boolean).join('\n')),
    ...origin,
    ...(offers.length && { professionButtons: offers.map((offer, place) => buttonOf(offer, place, lang)) }),
  };
}

function withoutSkillOffer(reply: string): string {
  // A no-break space reads the same.
  return reply.replace(OFFERS_SKILL, (words) => words.replace(' ', '\u00a0'));
}

function buttonOf({ label, sentence }: Offer, place: number, lang: Lang) {
  return { key: String(place), label: shortened(label[lang], LABEL_LENGTH - 1), prompt: sentence[lang] };
}
