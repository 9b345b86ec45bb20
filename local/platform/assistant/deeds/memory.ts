import type { MemoryCard } from '../../../../src/platform/endpoints/memory';
import { factIn } from '../../features/memory-facts';
import { languageOf } from '../../language-of';
import type { Answer } from '../answer';
import type { KnownOfUser, Question } from '../question';
import { answering, type Texts } from '../told';
import { type Context, type Deed, type Meaning, wish } from './deed';
import { isAsking } from './reading/verbs';
import { whenIn } from './reading/when';
import { after, beginning, find, isAll, isSame, plainOf, saidIn, trimmed, type Word, wordsOf } from './reading/words';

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

/** «شو المعلومات اللي حافظها عني؟», "what notes do you have on me?" */
const ABOUT_ME = /عني|(?:about|on|of) me|(?:في |ب)?ذاكرتكي?|your memory/;
const KNOWS =
  /ب?تعرفي?|عارفه?|(?:ب?ت)?تذكري?|متذكره?|(?:حافظ|محفوظ|مسجل|مخزن|كاتب)\S*|معلومات\S*|ملاحظات\S*|(?:في |ب)?ذاكرتكي?|know|known|remember(?:ed)?|(?:you['’]ve )?(?:saved|stored|kept|noted)|notes?|facts|memory/;
const ASKS_WHO_I_AM =
  /what do you (?:know|remember)|what did i (?:ask|tell) you(?: to remember)?|(?:ما|شو|ايش|وش) (?:هو )?اسمي|(?:مين|من) انا|ب?تعرفني|who am i|what(?: is|['’]?s) my name/;

const ASKS_ABOUT =
  /(?:ب?تتذكري?|متذكره?|فاكره?) (?:شو|كم|وين|مين|متي|ايش|اذا|كيف)|(?:شو|ماذا|ايش) (?:حكيتلك|قلتلك|خبرتك|اخبرتك) عن|do you remember(?: (?:what|where|who|when|how|if|whether))?|what (?:did i tell you|do you remember) about|(?:شو|ماذا|ايش) (?:ب?تتذكري?|متذكره?) عن/;

/** That it is to be kept is said beside it. */
const KEEP =
  '(?:ا?تذكري?|احفظي?(?:لي)?(?! (?:سعر|فاتوره))|اعرفي?|خليكي? (?:متذكره?|عارفه?|فاكره?)|(?:لا|ما) تنسي?|خلي(?:ها|ه)|خلي عندكي? خبر|(?:سجل|اكتب|ضيف|خذ|خد)(?:ي|ي?لي)?(?= (?:عندك|معلومه|ملاحظه|ان|اني|انه|انو) ))(?: عندكي?)?(?: (?:معلومه|ملاحظه))?(?: عني)?';
const REMEMBER = new RegExp(
  [
    `${KEEP}(?: (?:[:,]|انه?|انها|اني|انو))+`,
    '(?:خلي(?:ها|ه|كي?)?|حطي?(?:ها)?) (?:ب|في )بالكي?(?: (?::|انه?|اني|انو))?|احفظي?(?:لي)?(?: عندك)?(?! (?:سعر|فاتوره))(?= .*\\d)',
    '(?:معلومه عني|for future reference)(?: [:,])?',
    "(?:remember(?: this)?|keep in mind|note|(?:save|store)(?= that (?:i|my|we|our) )|(?:make|take) a note(?: of this)?|save this|(?:save|keep|store|put|write)(?: it| this)?(?: down)? in (?:your |the )?memory|(?:don['’]?t|do not) forget) (?::|that)",
    "(?:remember|keep in mind)(?= (?:i|i['’]\\S+|my|we|our) )",
  ].join('|'),
);
const REMEMBER_THAT =
  /(?:[,.] )*(?:please |pls )?(?:(?:don['’]?t|do not|never) forget|remember) (?:that|this)|(?:[,.] )*(?:لا تنسي? (?:هذا|هالشي|هالمعلومه)|خليها ببالكي?|تذكريها|تذكرها|احفظها|احفظيها|خليكي? (?:متذكره?|فاكره?|عارفه?))|(?:[,.?] )*(?:please |so )?(?<!(?:i|we|you|they|to) )(?:keep|save|note|write) (?:that|this|it)(?: down)? (?:some?where|for later|in mind)/;
const DID_I_SAY = /did i (?:ever )?(?:tell|mention to) (?:you|u)(?: that)?|(?:حكيتلك|قلتلك|خبرتك) (?:انه?|اني|انو)/;
/** This may also be about something to do. */
const DO_NOT_FORGET = /(?:[,.] )*(?:لا تنسي?(?:ها)?|(?:please )?(?:don['’]?t|do not) forget(?: it)?)/;
/** "Remember when we were young?" */
const RECALLS = /(?:i )?(?:paid|spent|bought)|دفعت|صرفت|اشتريت|when|the time|those|لما|ايام|وقت|يوم/;

export function readMemory(words: Word[], context: Context): Meaning | undefined {
  const sentence = trimmed(words, /^[,.?!]$/);
  if ((isAsking(words) && find(sentence, ABOUT_ME) && find(sentence, KNOWS)) || isAll(sentence, ASKS_WHO_I_AM))
    return { wishes: [], tell: (question) => ({ result: whatIsKnown(question) }) };
  const about = saidIn(after(sentence, ASKS_ABOUT) ?? []);
  if (about) return { wishes: [], tell: ({ cards = [] }) => ({ result: rememberedOf(about, cards) }) };
  if (words.at(-1)?.plain === '?') return undefined;
  const asked = beginning(sentence, REMEMBER);
  const kept = asked?.after ?? before(sentence, REMEMBER_THAT) ?? before(sentence, DO_NOT_FORGET);
  const text = kept && (after(kept, DID_I_SAY) ?? kept);
  if (!text?.length || after(text, RECALLS)) return undefined;
  const wishes = [wish(remember, { text: saidIn(text) })];
  const { days, times, rhythm } = whenIn(text, context);
  // What is soon over is rather a reminder.
  const isLasting = !days.length && !times.length && !rhythm && !before(sentence, DO_NOT_FORGET);
  const isExact = asked?.found.at(-1)?.plain === ':';
  if (isExact || (isLasting && isFact(text))) return { wishes };
  return { wishes, asks: { ar: 'أحفظها في ذاكرتي؟', en: 'Shall I remember this?' } };
}

/** "… that I told you so", «… إني بحبك» and «من حالك» are said and not to be kept. */
const SAID_TO_ME = /you|your|u|told|said|انتي?|\S+لكي?|ب?حبكي?|حكيت\S*|قلت\S*/;
const STATES =
  /(?:is|are|am|was|has|have|had|can|cannot|does|do|likes?|loves?|hates?|eats?|takes?|drinks?|wears?|works?|lives?|needs?|prefers?|\S+['’](?:s|m|re|t|ve))/;

function isFact(text: Word[]): boolean {
  const isArabic = /[ء-ي]/.test(plainOf(text));
  return (
    text.length > 2 &&
    !find(text, SAID_TO_ME) &&
    !after(text, /من|علي|عن/) &&
    (isArabic || find(text, STATES) !== undefined)
  );
}

/** What the sentence says before it ends so. */
function before(sentence: Word[], pattern: RegExp): Word[] | undefined {
  const found = find(sentence, pattern);
  return found?.after.length === 0 ? found.before : undefined;
}

/** The cards that speak of it. */
function rememberedOf(about: string, cards: string[]): Texts {
  return (
    cardsAbout(wordsOf(about), cards) ?? {
      ar: `لا شيء في ذاكرتي عن «${about}».`,
      en: `There is nothing in my memory about “${about}”.`,
    }
  );
}

/** Those that share a word with it. What is written in another language can't be compared, and is told where none does. */
function cardsAbout(about: Word[], cards: string[]): Texts | undefined {
  const sought = about.map(stemOf).filter(Boolean);
  const found = cards.filter((card) => wordsOf(card).some((word) => sought.includes(stemOf(word)))).join('\n');
  if (found) return { ar: found, en: found };
  const others = cards.filter((card) => languageOf(card) !== languageOf(plainOf(about))).join('\n');
  return others ? { ar: `هذا ما أتذكّره عنك:\n${others}`, en: `This is what I remember of you:\n${others}` } : undefined;
}

/** «قهوتي» is «القهوة»; little words are none. */
export function stemOf({ plain }: Word): string {
  const bare = plain.replace(/^[وبلك]?ال|^لل/, '');
  const stem = /[ء-ي]/.test(bare) ? bare.replace(/(?:ت?(?:ي|نا|ك)|ه|ات)$/, '') : bare.replace(/s$/, '');
  return stem.length < 3 || LITTLE.test(stem) ? '' : stem;
}

const LITTLE =
  /^(?:my|the|and|for|are|what|how|when|where|who|which|take|does|did|have|with|that|this|like|شو|كيف|متي|وين|مين|كم|اذا|علي|عند|كان|بدو|اللي)$/;

/** "How do I take my coffee?", «شو مقاس رجلي؟» */
const ASKS_OF_ONESELF =
  /what(?: is|['’]s| are) my|(?:how|what|which|where|when) (?:\p{L}+ )?(?:do|did|am) i (?:take|like|drink|eat|wear|prefer|live|work|park)|do you know (?:how|what|where|when|if) (?:i|my)|do i (?:take|like|drink|eat|prefer)|ب(?:شرب|حب|اكل|لبس|فضل|اخذ)|\p{L}{3,}ي/u;

/** What nobody else answers may be something that its user has told of themselves. */
export function recall(question: Question): Answer | undefined {
  const words = wordsOf(question.command);
  const { cards = [] } = question;
  const found = isAsking(words) && find(words, ASKS_OF_ONESELF) ? cardsAbout(words, cards) : undefined;
  return found && answering(question, () => ({ result: found }));
}

/** Whoever asks what the assistant knows about them reads all of it. */
function whatIsKnown(known: KnownOfUser): Texts {
  const { name, businessName, profession, cards = [], imports = '', instructions } = known;
  const person = {
    ar: [name && `اسمك ${name}`, businessName && `عملك ${businessName}`, profession && `مهنتك ${profession}`],
    en: [
      name && `You are ${name}`,
      businessName && `your business is ${businessName}`,
      profession && `your profession is ${profession}`,
    ],
  };
  const kept = [...cards, imports].filter(Boolean).join('\n');
  const [ar, en] = [person.ar.filter(Boolean).join('، و'), person.en.filter(Boolean).join(', ')];
  return {
    ar: `${ar ? `${ar}. ` : ''}${kept ? `وأتذكّر:\n${kept}` : `لا شيء${ar && ' غير هذا'} في ذاكرتي بعد.`}\n\nتعليماتك:\n${instructions || 'لا تعليمات بعد.'}`,
    en: `${en ? `${en}. ` : ''}${kept ? `I remember:\n${kept}` : `There is nothing${en && ' else'} in my memory yet.`}\n\nYour instructions:\n${instructions || 'None yet.'}`,
  };
}
