import type { Answer } from './answer';
import { isAll, plainOf, wordsOf } from './deeds/reading/words';
import { proposing } from './offered/prepared';
import type { Question } from './question';
import { answering, type Offer, type Texts, type Told } from './told';

const ASKED =
  /(?:ال)?مساعده|ساعدني|ساعديني|(?:شو|ماذا|ايش) (?:بتقدر|بتعرف|تستطيع|ممكن|يمكنك ان) (?:تعمل|تعملي|تعمللي|تفعل|تساعدني)(?: لي)?|(?:شو|ماذا|ايش) (?:بتعمل|تفعل)|(?:شو|ايش) فيكي? تعملي?|كيف (?:بستخدمك|استخدمك|بتشتغلي?|بتشتغل)|help(?: me)?|what (?:can|do) you do(?: for me)?|how (?:do i use you|does (?:this|it) work)/;

const WHAT_I_DO: Texts = {
  ar: 'أذكّرك، وأكتب قائمة التسوق والمصاريف والفواتير والأسعار والمهام، وأحسب، وأكتب رسالة قصيرة. جرّب:',
  en: 'I can remind you, keep your shopping, expenses, bills, prices and tasks, reckon, and write a short message. Try:',
};

const FIRST_STEPS: Offer[] = [
  proposing('ذكّرني غداً الساعة 9 صباحاً', 'Remind me tomorrow at 9 am'),
  proposing('ماذا على قائمتي؟', 'What is on my list?'),
  proposing('كم صرفت هذا الشهر؟', 'What did I spend this month?'),
];

export function help(question: Question): Answer | undefined {
  // "Hi, I am new here. What can you do?"
  const sentences = question.command.split(/[.!?؟،,\n]+/).filter((said) => said.trim());
  return isAll(wordsOf(sentences.at(-1) ?? ''), ASKED)
    ? answering(question, () => ({ result: WHAT_I_DO, offers: FIRST_STEPS }))
    : undefined;
}

/** Whoever writes more than this has no single thing to do in mind. */
const LONGEST_THING = 100;
/** Whoever wants to know or to read something has nothing to keep. */
const QUESTION =
  /^(?:اخبرني|احكيلي|احكي لي|قل لي|قولي|اكتب|اكتبلي|اكتبي|اقترح|اعطيني|tell|write|suggest|give|find|ما|ماذا|شو|ايش|من هو|من هي|مين|ليش|لماذا|كيف|اين|وين|متي|ايمتي|كم|قديش|هل|اشرح|اشرحلي|حل|حللي|what|who|why|how|where|when|which|is|are|does|did|do|can|explain|solve) |\?/;

/** What the assistant says to everything that it doesn't understand while it has no language model. */
export function introduction(question: Question): Answer {
  const thing = question.command.trim();
  return answering(question, () => ({ ...notUnderstood(thing), more: { source: 'introduction' } }));
}

function notUnderstood(thing: string): Told {
  if (QUESTION.test(plainOf(wordsOf(thing))))
    return {
      words: {
        ar: `هذا لا أعرفه: أعرف ما تحفظه عندي وحده. ${WHAT_I_DO.ar}`,
        en: `That I do not know: I know only what you keep with me. ${WHAT_I_DO.en}`,
      },
      offers: FIRST_STEPS,
    };
  if (thing.length > LONGEST_THING || thing.includes('\n'))
    return {
      words: { ar: `لم أفهم هذا. ${WHAT_I_DO.ar}`, en: `I did not understand this. ${WHAT_I_DO.en}` },
      offers: FIRST_STEPS,
    };
  return {
    words: {
      ar: 'لم أفهم هذا. أضيفه إلى مهامك، أم أذكّرك به؟ واكتب «مساعدة» لترى ما أفعله لك.',
      en: 'I did not understand this. Shall I add it to your tasks, or remind you of it? Write “help” to see what I do for you.',
    },
    offers: toKeep(thing),
  };
}

function toKeep(thing: string): Offer[] {
  return [
    {
      label: { ar: 'مهمة لليوم', en: 'A task for today' },
      sentence: { ar: `أضف مهمة لليوم: ${thing}`, en: `Add a task for today: ${thing}` },
    },
    {
      label: { ar: 'تذكير غداً 9 صباحاً', en: 'A reminder tomorrow at 9 am' },
      sentence: { ar: `ذكّرني غداً الساعة 9 صباحاً: ${thing}`, en: `Remind me tomorrow at 9 am: ${thing}` },
    },
  ];
}
