import { twoDigits } from '../../../../../src/util/time';
import { fractionAt, numberAt, withPart } from './numbers';
import type { Piece } from './when';
import { beginning, plainOf, several, unjoined, type Word } from './words';

/** An hour, or how long something takes, as people say it: «السابعة والربع», "half past seven", «نص ساعة». */

const HOUR_NAMES =
  'الواحده,الثانيه,الثالثه,الرابعه,الخامسه,السادسه,السابعه,الثامنه,التاسعه,العاشره,الحاديه عشره?,الثانيه عشره?'
    .split(',')
    .map((name) => new RegExp(name));
const LEADS = several(
  /قبل|بعد|من|لحد|لغايه|حتي|before|after|until|till|from|by|ع|عند|علي|حوالي|تقريبا|at|around|about|for|@|و?(?:ال|عال|بال|لل|ل)?ساعه|عال|ال/,
);
const LIMIT = /^(?:قبل|بعد|من|لحد|لغايه|حتي|before|after|until|till|from|by)(?= |$)/;
const CLOCK = /ساعه|ال$|at$|@/;
/** "Half six" is half past. */
const PAST = /(?:half|(?:a )?(?<quarter>quarter)|(?:five|ten|twenty|\d\d?)(?: minutes)?) (?<to>past|to|till)|half/;
/** What is said behind the hour: «والربع», «الا خمسة». */
const MINUTES =
  /(?:و|(?<less>الا) )(?:ال)?(?:(?<m30>نصف?)|(?<m20>[تث]ل[تث]ا?)|(?<m15>ربعا?)|(?<m10>عشره?)|(?<m5>خمسه?))(?: دقايق)?/;

/** The hour with which these words begin. */
export function hourAt(words: Word[]): Piece | undefined {
  const lead = beginning(words, LEADS);
  const led = plainOf(lead?.found ?? []);
  const behind = lead?.after ?? words;
  const following = withoutArticle(behind);
  // "From 5 to 7" is no five to seven.
  const isSpan = /^(?:from|between)$/.test(words[0]?.plain ?? '');
  const said = (isSpan ? undefined : pastHour(following)) ?? writtenHour(following) ?? spokenHour(following);
  if (!said) return undefined;
  return {
    ...said,
    length: words.length - following.length + said.length,
    isBare: said.isBare && !CLOCK.test(led),
    isLimit: LIMIT.test(led),
  };
}

/** «ع الاربعة ونص», «عالوحدة», «السبعة الصبح». */
function withoutArticle(words: Word[]): Word[] {
  const bare = unjoined(words, /^[عب]?ال(?=(?:\S+ه|[تث]نتين|\S+عش)$)/);
  return bare[0]?.plain !== words[0]?.plain && numberAt(bare) ? bare : words;
}

/** "Quarter to eight". */
function pastHour(words: Word[]): Piece | undefined {
  const past = beginning(words, PAST);
  const hour = past && numberAt(past.after);
  if (!hour) return undefined;
  const { quarter, to } = past.parts;
  const minutes = quarter ? 15 : (numberAt(past.found)?.value ?? 30);
  return {
    times: timesOf(hour.value, !to || to === 'past' ? minutes : -minutes),
    length: past.found.length + hour.length,
    isBare: !to,
  };
}

/** "8:30", "08:30", 16:30; "8.30" may also be a price. */
function writtenHour(words: Word[]): Piece | undefined {
  const [, hour = '', dot, minutes] = /^(\d\d?)([:.])(\d\d)$/.exec(words[0]?.plain ?? '') ?? [];
  // Who writes a zero before the hour counts to 24.
  return hour
    ? { times: timesOf(Number(hour), Number(minutes), hour.startsWith('0')), length: 1, isBare: dot === '.' }
    : undefined;
}

/** «تسعه ونص», «السابعة والربع», "seven thirty", "9 o'clock". */
function spokenHour(words: Word[]): Piece | undefined {
  const part = fractionAt(words);
  const whole = part && numberAt(words, part.length);
  // «نص ستة» is no hour, and least of all six.
  if (whole) return { times: [], length: part.length + whole.length, isBare: true };
  const name = HOUR_NAMES.findLastIndex((hour) => beginning(words, hour));
  const named = name < 0 ? undefined : { value: name + 1, length: name < 10 ? 1 : 2 };
  const hour = named ?? numberAt(words);
  if (!hour || hour.value > 24) return undefined;
  let [{ length }, minutes] = [hour, 0];
  for (let more = beginning(words.slice(length), MINUTES); more; more = beginning(words.slice(length), MINUTES)) {
    const [name = ''] = Object.keys(more.parts).filter((name) => name !== 'less' && more?.parts[name]);
    minutes += Number(name.slice(1)) * (more.parts.less ? -1 : 1);
    length += more.found.length;
  }
  const isEnglish = /^[a-z]/.test(words[0]?.plain ?? '') && /^[a-z]/.test(words[length]?.plain ?? '');
  const digits = isEnglish ? numberAt(words, length) : undefined;
  if (digits && digits.value >= 10 && digits.value < 60) {
    minutes += digits.value;
    length += digits.length;
  }
  return { times: timesOf(hour.value, minutes), length, isBare: !named && !digits };
}

/** An hour up to 12 may lie in either half of the day. */
function timesOf(hour: number, minutes: number, isPadded = false): string[] {
  const total = Math.round(hour * 60) + minutes;
  if (hour >= 24 || minutes > 59 || !Number.isInteger(hour * 60)) return [];
  const half = 12 * 60;
  const all = isPadded || hour === 0 || hour >= 13 ? [total] : [total % half, (total % half) + half];
  return all.map((each) => `${twoDigits(Math.floor(each / 60))}:${twoDigits(each % 60)}`);
}

const UNITS: [RegExp, number][] = [
  [/دقيقه|دقيقتين|دقايق|minutes?|mins?/, 1],
  [/ساعه|ساعتين|ساعات|hours?|hrs?/, 60],
  [/يوم|يومين|ايام|days?/, 24 * 60],
  [/اسبوع|اسبوعين|اسابيع|weeks?/, 7 * 24 * 60],
];

/** How long, in minutes: «نص ساعة», «ساعتين ونص», "an hour and a half", "3 days". */
export function lengthOfTimeAt(words: Word[]): { minutes: number; length: number } | undefined {
  const number = numberAt(words) ?? fractionAt(words) ?? (beginning(words, /an?/) && { value: 1, length: 1 });
  const from = number?.length ?? 0;
  const named = words[from]?.plain ?? '';
  const [, unit] = UNITS.find(([name]) => beginning(words.slice(from), name)) ?? [];
  if (!unit || (!number && /^[a-z]/.test(named))) return undefined;
  const count = number?.value ?? (named.endsWith('ين') ? 2 : 1);
  const { value, length } = withPart(words, { value: count * unit, length: from + 1 }, unit);
  // "An hour and 15 minutes", «ساعة وعشر دقايق».
  const and = beginning(words.slice(length), /و|and/);
  const more = unit === 60 ? lengthOfTimeAt(and?.after ?? unjoined(words.slice(length))) : undefined;
  if (!more || more.minutes >= 60) return { minutes: Math.round(value), length };
  return { minutes: value + more.minutes, length: length + (and ? 1 : 0) + more.length };
}

/** How long, wherever it is said: «قبلها بساعة», "half an hour before". */
export function lengthOfTimeIn(words: Word[]): number | undefined {
  const lengths = words.map((_, place) => lengthOfTimeAt(unjoined(words.slice(place), /^ب(?=..)/))?.minutes);
  return lengths.find(Boolean);
}
