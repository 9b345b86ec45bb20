import { SENSITIVE_ACTION } from '../../../src/agent/experts/roster';
import type { Lang } from '../../../src/store/app-state';
import { anySpelling } from '../../../src/util/spelling';
import type { Answer } from './answer';
import { calmWeek, demos, saying } from './demos';
import type { KnownOfUser } from './question';

/**
 * Shows a kind of reply to whoever asks for it: "show me a picture". `origin` is the address under which the client
 * reaches the platform.
 */
export function answerByRule(command: string, language: Lang, origin: string): Answer | undefined {
  const words = plain(command);
  const [, shown] = SHOW_ME.exec(words) ?? [];
  // The proposed expert gets its task by the bare name.
  const kinds = shown ? [calmWeek, ...demos] : [calmWeek];
  const asked = shown ?? words;
  return kinds.find(({ name }) => plain(name.ar) === asked || plain(name.en) === asked)?.answer(language, origin);
}

const SHOW_ME = /^(?:show me|show|ارني|اعرض) (?:an? |the )?(.+)/;

/** An expert's step wraps the user's task into instructions, so there the request stands in quotation marks. */
export function answerToStep(command: string, language: Lang, origin: string): Answer | undefined {
  const quoted = [...command.matchAll(/[«"“]([^«»"“”]+)[»"”]/g)].map(([, words = '']) => words);
  return quoted.map((words) => answerByRule(words, language, origin)).find(Boolean);
}

/** What an expert's step asks for, and whether it says that this is really to be done. */
const STEP = /^الخطوة المطلوبة \([^)]*\): (نفّذ الطلب المطلوب فعلاً: )?(.*)/ms;
/** Where an order begins, or goes on. "How do I send a mail?" is none, and "Rana sent a mail" neither. */
const ORDERS = String.raw`(?<=(?:^|[^\p{L}\p{N}\s]|(?<!\p{L})(?:ثم|فضلك|سمحت|and|then|please))\s*و?|\sو)`;
/** Who wants something sent to themselves wants to read it here. */
const SEND = String.raw`(?:أرسل|ارسل|ابعث|ابعت|send)(?!ت|ي?\s*(?:me|لي|إلي)(?!\p{L}))`;
const MAIL = new RegExp(`${ORDERS}${SEND}.*(?:بريد|إيميل|ايميل|رسالة|mail).*`, 'imu');

/** «حوّل 20 دولار لدينار» is reckoned, and moves no money. */
const INTO_MONEY = String.raw`.*\s(?:لل?|(?:إلى|الى)\s+(?:ال)?)(?:دينار|دولار|يورو|ريال|درهم)`;

/** What nobody does who only sends a mail. To ask and to remind the others is its purpose. */
const OTHER_DEEDS = [
  ...['احجز', 'اشتر', 'ادفع', 'سدد', 'احذف', 'الغ', 'انشر', 'اتصل', 'ذكرني'].map(
    (word) => String.raw`${anySpelling(word).source}\p{M}*[يى]?(?:لي)?`,
  ),
  String.raw`${anySpelling('اطلب').source}(?!\s+من)|(?:حوّل|حول(?=\s+\p{Nd}))(?!${INTO_MONEY})`,
  'book|buy|pay|transfer|delete|cancel|post|order|call|remind me',
];
const OTHER_DEED = new RegExp(String.raw`${ORDERS}(?:${OTHER_DEEDS.join('|')})\s+[\p{L}\p{N}]`, 'imu');
const SENDS = new RegExp(String.raw`${ORDERS}${SEND}ي?\s+[\p{L}\p{N}]`, 'imu');

/**
 * A task that has a mail sent waits for the user's word. Of an expert's steps only the one that carries the task out, or
 * begins with the sending: the others speak of it.
 */
export function mailToSend(command: string, language: Lang): Answer | undefined {
  const [, isToBeDone, step] = STEP.exec(command) ?? [];
  const [summary] = MAIL.exec(step ?? command) ?? [];
  if (!summary || (step && !isToBeDone && !step.startsWith(summary))) return undefined;
  // The sent mail would pass for all of it.
  if (asksForOther(step ?? command)) return undefined;
  const title = { ar: 'إرسال بريد', en: 'Send an email' }[language];
  return {
    ...saying({ ar: 'البريد جاهز، وينتظر موافقتك.', en: 'The email is ready, and awaits your approval.' })(
      language,
      '',
    ),
    asks: [{ action: 'gmail.send', title, summary: summary.split(' — ')[0] ?? summary }],
  };
}

/** Whether a task asks for more than words. */
export function asksForDeed(task: string): boolean {
  return asksForOther(task) || SENDS.test(withoutText(task));
}

function asksForOther(task: string): boolean {
  return OTHER_DEED.test(withoutText(task));
}

/** What is to be written stands behind a colon or in quotation marks. */
function withoutText(task: string): string {
  return task.replace(/[:\n«"“].*/su, '');
}

/** Whether an expert's step is to be done, and not only prepared: the last one of a task that asks for a deed. */
export function isDeed(command: string): boolean {
  const [, isToBeDone, step = ''] = STEP.exec(command) ?? [];
  const isToReport = step.includes('ورد بما تم فعلاً') && !SENSITIVE_ACTION.test(taskOfStep(command));
  return isToBeDone !== undefined || isToReport;
}

/** The task of which an expert's step is a part. */
export function taskOfStep(command: string): string {
  return /^المهمة: (.*)/m.exec(command)?.[1] ?? '';
}

/** Whether a command is the step of an expert, where the request doesn't say so. */
export function isStep(command: string): boolean {
  return STEP.test(command);
}

/** The questions about competitors and the region that a manager's register hands over. */
export function aboutMarket(command: string, profession = '') {
  const [, region] = /^خصوصية منطقتي: (.+)$/.exec(command) ?? [];
  if (!region && command !== 'حلّل منافسي مهنتي') return undefined;
  const about = region ? { ar: `عن ${region}`, en: `about ${region}` } : { ar: 'عن منافسيك', en: 'about competitors' };
  return saying({
    ar: `${profession ? `مهنتك المحفوظة: ${profession}.` : 'لا مهنة محفوظة في حسابك.'} أنا المساعد المحلي، وليست عندي بيانات سوق ${about.ar}، فلن أخمّن.`,
    en: `${profession ? `Your saved profession: ${profession}.` : 'Your account has no profession.'} I am the local assistant and have no market data ${about.en}, so I will not guess.`,
  });
}

/** What an expert's step brings while there is no language model; it tells what the expert knew of the user. */
export function stepResult(known: KnownOfUser) {
  const profile = profileOf(known);
  return saying(
    {
      ar: `أنا المساعد المحلي، وهذه نتيجة تجريبية للخطوة.\n${profile || 'عملت بلا أي بيانات من ملفك الشخصي.'}`,
      en: `I am the local assistant, and this is a trial result of the step.\n${profile || 'I worked with no data of your profile.'}`,
    },
    () => ({ source: 'trial' }),
  );
}

function profileOf({ cards = [], imports = '' }: KnownOfUser): string {
  return [...cards, imports].filter(Boolean).join('\n');
}

/** The words alone: no marks, and one form of each letter that Arabic writes in several. */
function plain(text: string): string {
  return text
    .toLowerCase()
    .replace(/[\u064b-\u0652\u0640]/g, '')
    .replace(/[أإآ]/g, 'ا')
    .replace(/ى/g, 'ي')
    .replace(/ة/g, 'ه')
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
}
