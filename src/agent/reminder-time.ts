/** What somebody means who writes "8:00" in the sentence of a reminder. */

import { HOUR_ALONE, hourIn, PART_OF_DAY } from '../util/part-of-day';
import { oneSpelling } from '../util/spelling';
import { UNSEEN } from '../util/text';
import { isClockTime, twoDigits } from '../util/time';

/** Of a time in doubt the user is asked whether it is before or after noon. */
export type TimeRefusal = { error: 'bad-time' | 'second-time' } | { doubt: string };

interface Sentence {
  hour: string;
  minutes: string;
  /** What comes before the time and is no note. */
  before?: string;
  after: string;
  /** A note that does not come after the time. */
  note?: string;
}

const PART = `(?<![\\p{L}\\p{N}])${PART_OF_DAY}`;
const PARTS = new RegExp(`${PART}[./]?`, 'gu');
/** "كل مسا", "in the evening", "الصبح والمسا". A dot behind "م" says something else only where more follows. */
const BEHIND = new RegExp(
  `^(?:(?:كل|يوم|يوميا|في|every|day|in|the|this|at) )*${PART}(?:(?: ?[،,/]| و| او| and| or) ?${PART_OF_DAY})*(?:[./](?=.))?`,
  'u',
);
const SECOND_TIME = new RegExp(
  `^(?:[ ،,&+/–-]|و|او|ثم|الساعه|and|or|then|at)*\\d{1,2}(?::\\d\\d| ?${PART_OF_DAY})`,
  'u',
);
/** What the note leaves out. "مساء الخير" greets, and "م. أحمد" is an engineer. */
const SAID_WITH_TIME = new RegExp(`^[\\s${UNSEEN}]*${HOUR_ALONE}(?<!م(?=[./]\\s*\\S))(?!\\s+الخير)\\.?`, 'iu');

/** The time of the day as HH:MM, with what follows it. */
export function reminderTime(sentence: Sentence): { time: string; rest: string } | TimeRefusal {
  const { minutes, after } = sentence;
  const typed = Number(sentence.hour);
  if (!isClockTime(`${twoDigits(typed)}:${minutes}`)) return { error: 'bad-time' };
  const following = plain(after);
  const [behind = ''] = BEHIND.exec(following) ?? [];
  if (SECOND_TIME.test(following.slice(behind.length))) return { error: 'second-time' };
  const [said = '', part] = SAID_WITH_TIME.exec(after) ?? [];
  // From 13:00 on the digits hold, and a part of the day can only be wrong.
  const isWholeDay = typed < 1 || typed > 12;
  const hour = isWholeDay ? (part ? hourIn(part, typed) : typed) : hourMeant(sentence, behind);
  if (hour === undefined) return { doubt: `${typed}:${minutes}` };
  if (Number.isNaN(hour)) return { error: 'bad-time' };
  return { time: `${twoDigits(hour)}:${minutes}`, rest: after.slice(said.length).trim() };
}

/** The hour that one from 1 to 12 means; undefined where it may lie in either half of the day. */
function hourMeant({ hour, before = '', after, note = '' }: Sentence, behind: string): number | undefined {
  const typed = Number(hour);
  const hoursOf = (parts: Part[]) => parts.map((part) => (isOfErrand(part) ? Number.NaN : hourIn(part.word, typed)));
  const near = partsIn(behind);
  const earlier = partsIn(before).filter(isWord);
  const sureBefore = hoursOf(earlier.filter(isSure));
  const sureBehind = hoursOf(near.filter(isSure));
  const [sure, ...others] = new Set(sureBehind.length ? sureBehind : sureBefore);
  if (sure !== undefined) {
    // Who was asked writes "ص" or "م" behind the time, and must not be asked again.
    const isMarked = near.some(({ word }) => /^(?:[صم]|[ap]\.?m)$/.test(word));
    const isAgreed = !others.length && (isMarked || !sureBefore.length || sureBefore.includes(sure));
    return isAgreed && !Number.isNaN(sure) ? sure : undefined;
  }
  const unsure = [...near, ...earlier, ...partsIn(plain(`${after} ${note}`)).filter(isWord)];
  const isMoved = hoursOf(unsure).some((other) => !Number.isNaN(other) && other !== typed);
  // Of the small hours only the dawn is meant by who names it.
  const isSmall = /^[1-5]$/.test(hour) && !unsure.some(({ whole }) => /الفجر|فجرا/.test(whole));
  return isMoved || isSmall ? undefined : typed;
}

interface Part {
  word: string;
  /** With its article. */
  whole: string;
  /** What stands before it. */
  lead: string;
}

function partsIn(text: string): Part[] {
  return [...text.matchAll(PARTS)].map(({ 0: whole, 1: word = '', index }) => ({
    word,
    whole,
    lead: text.slice(0, index),
  }));
}

/** "السحور" tells its hour. What is bought for it may be wanted at any, and so may a call "عن التراويح". */
function isOfErrand({ whole, lead }: Part): boolean {
  return /سحور|suhoor|تراويح|taraw/.test(whole) && /اشتر|جيب|جهز|حضر|اغراض|buy|shop|(?:^| )(?:عن|about) *$/.test(lead);
}

/** Away from the time, "م" is no part of the day, and "am" neither. */
function isWord({ word }: Part): boolean {
  return !['ص', 'م', 'am'].includes(word);
}

/**
 * "العشاء" is also dinner and "الإفطار" breakfast, "عصر" presses oranges, "ظهر" is a back, and "م. أحمد" an engineer.
 */
function isSure({ whole }: Part): boolean {
  return !/(?<!بعد.*)عشا|افطار|(?<!after )dinner|^[وفبل]?(?:عصر|ظهر|ضهر)$|م[./]$/.test(whole);
}

function plain(text: string): string {
  return oneSpelling(text).replace(/\s+/g, ' ');
}
