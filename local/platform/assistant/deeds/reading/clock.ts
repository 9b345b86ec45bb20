import { twoDigits } from '../../../../../src/util/time';
import { numberAt } from './numbers';
import { beginning, type Word } from './words';

/** An hour, or how long something takes, as people say it: «السابعة والربع», "half past seven", «نص ساعة». */

export interface NamedHour {
  /** As HH:MM: two where it may lie in either half of the day, none for an hour that doesn't exist. */
  times: string[];
  /** How many words it takes. */
  length: number;
  /** A number that nothing marks as an hour. Beside a day it is one. */
  isBare?: boolean;
  /** Not at this hour, but before or after it. */
  isLimit?: boolean;
}

const HOUR_NAMES = [
  'الواحده',
  'الثانيه',
  'الثالثه',
  'الرابعه',
  'الخامسه',
  'السادسه',
  'السابعه',
  'الثامنه',
  'التاسعه',
  'العاشره',
  'الحاديه عشره?',
  'الثانيه عشره?',
].map((name) => new RegExp(name));
const LEAD =
  /(?:(?<limit>قبل|بعد|من|لحد|لغايه|حتي|before|after|until|till|from|by) )?(?:(?:ع|عند|علي|حوالي|تقريبا|تمام|في|at|around|about|for) )*(?<clock>و?(?:ال|عال|بال|لل|ل)?ساعه|عال|ع ال|at|@)|(?<limit2>before|after|until|till|by|from)|ع|علي|حوالي|for|around|about/;
const PAST =
  /(?:(?<half>half)|(?:a )?(?<quarter>quarter)|(?<minutes>five|ten|twenty|\d\d?)(?: minutes)?) (?<to>past|to|till)/;
const NOON = /(?:at )?(?:(?<noon>(?:12 )?noon|midday)|midnight)|(?:عند )?(?:منتصف|نص) الليل/;
/** "Half six" is half past. */
const HALF_HOUR =
  /(?<half>half)(?= (?:one|two|three|four|five|six|seven|eight|nine|ten|eleven|twelve|[1-9]|1[0-2])(?: |$))/;
const PART = /نصف?|ربع|[تث]ل[تث]/;
/** What is said behind the hour. */
const MINUTES: [RegExp, number][] = [
  [/وال?نصف?|ونصف?/, 30],
  [/و(?:ال)?ربع/, 15],
  [/و(?:ال)?[تث]ل[تث]/, 20],
  [/الا (?:ال)?ربعا?/, -15],
  [/الا (?:ال)?[تث]ل[تث]ا?/, -20],
  [/وخمسه?(?: دقايق)?/, 5],
  [/وعشره?(?: دقايق)?/, 10],
  [/الا خمسه?(?: دقايق)?/, -5],
  [/الا عشره?(?: دقايق)?/, -10],
];
export const EXACTLY = /o['’]clock|oclock|تماما|بال[زضظ]بط|sharp/;

/** The hour with which these words begin. */
export function hourAt(words: Word[]): NamedHour | undefined {
  const noon = beginning(words, NOON);
  if (noon) return { times: [noon.parts.noon ? '12:00' : '00:00'], length: noon.found.length };
  const lead = beginning(words, LEAD);
  const behind = lead?.after ?? words;
  const following = withoutArticle(behind);
  const said = pastHour(following) ?? writtenHour(following) ?? spokenHour(following);
  if (!said) return undefined;
  const { clock, limit, limit2 } = lead?.parts ?? {};
  const isAtHour = following !== behind && /^ع/.test(words[0]?.plain ?? '');
  return {
    ...said,
    length: words.length - following.length + said.length,
    isBare: said.isBare && !clock && !isAtHour,
    isLimit: Boolean(limit ?? limit2),
  };
}

/** «ع الاربعة ونص», «عالوحدة», «السبعة الصبح». */
function withoutArticle(words: Word[]): Word[] {
  const [first, ...others] = words;
  const article = /^ع?ال(?=(?:\S+ه|[تث]نتين|\S+عش)$)/;
  const bare = first && { ...first, plain: first.plain.replace(article, '') };
  return bare && bare.plain !== first.plain && numberAt([bare]) ? [bare, ...others] : words;
}

/** «وتسعة» is nine, and one more thing. */
export function withoutAnd([first, ...others]: Word[]): Word[] {
  return first ? [{ ...first, plain: first.plain.replace(/^و(?=..)/, '') }, ...others] : [];
}

/** "Quarter to eight". */
function pastHour(words: Word[]): NamedHour | undefined {
  const past = beginning(words, PAST) ?? beginning(words, HALF_HOUR);
  const hour = past && numberAt(past.after);
  if (!hour) return undefined;
  const { half, quarter, to } = past.parts;
  const minutes = half ? 30 : quarter ? 15 : (numberAt(past.found)?.value ?? 0);
  return {
    times: timesOf(hour.value, !to || to === 'past' ? minutes : -minutes),
    length: past.found.length + hour.length,
    isBare: !to,
  };
}

/** "8:30", "08:30", 16:30; "8.30" may also be a price. */
function writtenHour(words: Word[]): NamedHour | undefined {
  const [, hour = '', dot, minutes] = /^(\d\d?)([:.])(\d\d)$/.exec(words[0]?.plain ?? '') ?? [];
  // Who writes a zero before the hour counts to 24.
  return hour
    ? { times: timesOf(Number(hour), Number(minutes), hour.startsWith('0')), length: 1, isBare: dot === '.' }
    : undefined;
}

/** «تسعه ونص», «السابعة والربع», "seven thirty", "9 o'clock". */
function spokenHour(words: Word[]): NamedHour | undefined {
  const part = beginning(words, PART);
  const whole = part && numberAt(part.after);
  // «نص ستة» is no hour, and least of all six.
  if (whole) return { times: [], length: 1 + whole.length, isBare: true };
  const name = HOUR_NAMES.findLastIndex((hour) => beginning(words, hour));
  const named = name < 0 ? undefined : { value: name + 1, length: name < 10 ? 1 : 2 };
  const hour = named ?? numberAt(words);
  if (!hour || hour.value > 24 || /^\d+\D/.test(words[0]?.plain ?? '')) return undefined;
  let [{ length }, minutes] = [hour, 0];
  for (const [pattern, more] of [...MINUTES, ...MINUTES]) {
    const found = beginning(words.slice(length), pattern);
    if (!found) continue;
    minutes += more;
    length += found.found.length;
  }
  const isEnglish = /^[a-z]/.test(words[0]?.plain ?? '') && /^[a-z]/.test(words[length]?.plain ?? '');
  const digits = isEnglish ? numberAt(words, length) : undefined;
  if (digits && digits.value >= 10 && digits.value < 60) {
    minutes += digits.value;
    length += digits.length;
  }
  const exactly = beginning(words.slice(length), EXACTLY);
  return {
    times: timesOf(hour.value, minutes),
    length: length + (exactly?.found.length ?? 0),
    isBare: !exactly && !named && !digits,
  };
}

/** An hour up to 12 may lie in either half of the day. */
function timesOf(hour: number, minutes: number, isPadded = false): string[] {
  const total = Math.round(hour * 60) + minutes;
  if (hour >= 24 || minutes > 59 || !Number.isInteger(hour * 60)) return [];
  const half = 12 * 60;
  const all = isPadded || hour < 1 || hour >= 13 ? [total] : [total % half, (total % half) + half];
  return all.map((each) => `${twoDigits(Math.floor(each / 60))}:${twoDigits(each % 60)}`);
}

const UNITS: [RegExp, number][] = [
  [/دقيقه|دقايق|minutes?|mins?/, 1],
  [/ساعه|ساعات|hours?|hrs?/, 60],
  [/يوم|ايام|days?/, 24 * 60],
  [/اسبوع|اسابيع|weeks?/, 7 * 24 * 60],
];
const TWO: [RegExp, number][] = [
  [/دقيقتين/, 2],
  [/ساعتين/, 120],
  [/يومين/, 2 * 24 * 60],
  [/اسبوعين/, 14 * 24 * 60],
];
const PART_OF_HOUR =
  /(?:(?<half>نصف?|half an?)|(?<quarter>ربع|(?:a )?quarter of an)|(?<third>[تث]ل[تث])) (?:ساعه|hour)/;
const MORE: [RegExp, number][] = [
  [/ونصف?|and a half/, 0.5],
  [/وربع|and a quarter/, 0.25],
  [/الا ربع/, -0.25],
];

/** How long, in minutes: «نص ساعة», «ساعتين ونص», "an hour and a half", "3 days". */
export function lengthOfTimeAt(words: Word[]): { minutes: number; length: number } | undefined {
  const part = beginning(words, PART_OF_HOUR);
  if (part) return { minutes: part.parts.half ? 30 : part.parts.quarter ? 15 : 20, length: part.found.length };
  const two = TWO.find(([name]) => beginning(words, name));
  if (two) return withMore(words, two[1], two[1] / 2, 1);
  const number = numberAt(words) ?? (/^an?$/.test(words[0]?.plain ?? '') ? { value: 1, length: 1 } : undefined);
  const from = number?.length ?? 0;
  const unit = UNITS.find(([name]) => beginning(words.slice(from), name));
  if (!unit || (!number && /^[a-z]/.test(words[0]?.plain ?? ''))) return undefined;
  return withMore(words, (number?.value ?? 1) * unit[1], unit[1], from + 1);
}

function withMore(words: Word[], minutes: number, unit: number, length: number) {
  for (const [said, part] of MORE) {
    const more = beginning(words.slice(length), said);
    if (more) return { minutes: Math.round(minutes + part * unit), length: length + more.found.length };
  }
  // "An hour and 15 minutes", «ساعة وعشر دقايق».
  const and = beginning(words.slice(length), /و|and/);
  const also = unit === 60 ? lengthOfTimeAt(and?.after ?? withoutAnd(words.slice(length))) : undefined;
  if (!also || also.minutes >= 60 || !/^و|and/.test(words[length]?.plain ?? '')) return { minutes, length };
  return { minutes: minutes + also.minutes, length: length + (and ? 1 : 0) + also.length };
}
