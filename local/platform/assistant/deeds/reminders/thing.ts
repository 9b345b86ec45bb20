import { DAY_MS, MINUTE_MS } from '../../../../../src/util/time';
import { lengthOfTimeIn } from '../reading/clock';
import { type Moment, momentBefore } from '../reading/moments';
import { type Said, together } from '../reading/when';
import { after, find, isAll, saidIn, several, type Word, wordsOf } from '../reading/words';
import { dateInFigures, hourInWords, weekdayInWords } from '../wording';

/** What a sentence asks to be reminded of, and when. */

/** What leads to the thing, and is no part of it. */
const LEADS = several(
  /اني|انه|ان|انو|عشان|مشان|لازم|[فب]يه[ام]?|عن|بخصوص|to|of|that|about|for|regarding|concerning|i have an?|عندي/,
);
const POINTS = /it|this|them|again|(?:كمان )?مره ثانيه|كمان مره|هاد|هاي|هذا|هذه/;
/** «بطلب الزبون» is the customer's order, and «بنتي» a daughter. */
const WITH_B =
  /^(?:ب(?=ال|ب|م|ف)|(?:[بل]|لل)(?=طلب|طلعه|دوا|ادوي|حب[هوت]|اجتماع|امتحان|شغل|قسط|اقساط|زيار|اوراق|حفل|عيد|تسليم|غسيل|عزوم|رحل|صلا|ورد|جرع|ابر|قطر|لقاح|تطعيم|تجديد|رخص|شرا|ايجار|اجار|عشا|غدا|تمرين|تمارين|واجب|سقي|موعد|دفع|اخ[ذد]))/;

/** As one would say it back: «ذكرني آخذ الدوا» is «آخذ الدوا». */
export function thingIn([first = [], ...others]: Word[][]): string {
  const led = after(first, LEADS) ?? first;
  const said = isAll(led, POINTS) ? '' : saidIn(led);
  const bare = WITH_B.test(wordsOf(said)[0]?.plain ?? '') ? said.replace(/^لل/, 'لال').slice(1) : said;
  return [bare, ...others.map(saidIn)].filter(Boolean).join(' ');
}

/** «امتحان، الأربعاء 6/1 الساعة 11 صباحاً»: who hears of it before wants to know when it is. */
export function withHour(what: string, { day, time }: Partial<Moment> & { day: string }, reminded?: string): string {
  const lang = /[ء-ي]/.test(what) ? 'ar' : 'en';
  const on = day === reminded ? '' : `${weekdayInWords(day)[lang]} ${dateInFigures(day, day)}`;
  const at = time ? `${{ ar: 'الساعة', en: 'at' }[lang]} ${hourInWords(time)[lang]}` : '';
  return `${what}${{ ar: '،', en: ',' }[lang]} ${[on, at].filter(Boolean).join(' ')}`;
}

/** So long before something else. */
export interface Earlier {
  minutes: number;
  /** "The night before". */
  part?: string;
}

const NIGHT_BEFORE = /the (?:night|evening) before|(?:قبلها |قبله )?ب?ليله قبل(?:ها|ه)?|قبل(?:ها|ه) بليله/;
const DAY_BEFORE = /(?:the |a |one )?day before|(?:ب|في )?(?:ال)?يوم (?:ال)?(?:لي |الي |اللي )?قبل(?:ها|ه|و)?/;
const BEFORE = /و?قبل(?:ها|ه|و)?|before|earlier|ahead|prior|بدري/;

/** «قبلها بساعة», «قبل العرس بيوم», "half an hour before". */
export function earlierIn(words: Word[]): Earlier | undefined {
  const day = DAY_MS / MINUTE_MS;
  if (find(words, NIGHT_BEFORE)) return { minutes: day, part: 'tonight' };
  if (find(words, DAY_BEFORE)) return { minutes: day };
  const minutes = find(words, BEFORE) && lengthOfTimeIn(words);
  return minutes ? { minutes } : undefined;
}

/** So long before something, or on that day at the hour that is said. */
export function whenEarlier(event: Moment, { minutes, part }: Earlier, said: Said): Said {
  const { day, time } = momentBefore(event, minutes);
  const hour = part ? { part } : said.times.length ? {} : { times: [time] };
  const when = together([{ ...said, days: [day] }, hour]);
  return { ...when, isUnclear: when.isUnclear || said.days.length > 0 || said.rhythm !== undefined };
}

/** Such a reminder, with or without the day. */
export const WITH_HOUR =
  /(?:، |, )(?<date>\S+ \d+\/\d+ )?(?:الساعة|at) [\d:]+ (?:صباحاً|ظهراً|مساءً|بعد منتصف الليل|am|pm)$/;
