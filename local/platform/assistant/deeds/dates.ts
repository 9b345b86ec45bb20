import { textIn } from '../../../../src/shell/strings';
import { DAY_MS } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import type { Texts } from '../told';
import type { Context, Meaning } from './deed';
import { endOf, monthIn, weekdayNamed } from './reading/calendar';
import { isAsking } from './reading/verbs';
import { around, spansIn, together, whenIn } from './reading/when';
import { after, anyOf, find, isAll, saidIn, several, trimmed, type Word, wordsOf } from './reading/words';
import { hourInWords, inBoth } from './wording';

/** What the calendar and the clock say. */

const TIME_NOW = anyOf(
  /(?:(?:كم|قديش)(?: صارت)? الساعه|(?:صارت )?الساعه (?:كم|قديش))(?: (?:الان|هلا|هلق|هسا|هسه|عندك|معك))?/,
  /what time is it(?: now)?|what(?: is|['’]?s) the time(?: now)?/,
);
const DATE = anyOf(
  /(?:(?:كم|قديش|ما|شو|ايش|اي)(?: هو)? )?(?:تاريخ|التاريخ)|(?:كم|قديش) (?:بالشهر|الشهر)|شو|ايش|(?:شو|اي|ايش) يوم(?: (?:بكون|بيكون|بيجي|بصادف))?|(?:بيجي|بصادف|بكون) (?:اي|شو) يوم/,
  /what(?: is|['’]?s) (?:the|today['’]?s) date|(?:what|which) (?:date|day|weekday|day of the week) (?:is|was|will)(?: it)?(?: be)?(?: on)?/,
);
const HIJRI = anyOf(
  /(?:(?:كم|قديش|ما|شو|ايش)(?: هو)? )?(?:بالهجري|(?:ال)?تاريخ (?:ال)?هجري|محرم|رجب|شعبان|شوال)/,
  /(?:what(?: is|['’]?s) )?(?:the )?(?:hijri|islamic) date(?: of| on)?/,
);
const HOW_LONG = anyOf(
  /(?:كم|قديش)(?: يوم)? (?:ضل|ضايل|باقي|بقي|ظل|لسا)(?: (?:يوم|ايام))?(?: (?:ل|الي|علي|حتي|عن))?/,
  /(?:بعد )?(?:كم|قديش) يوم(?: (?:ل|الي|حتي))?/,
  /how (?:many days|long)(?: is it| are there| do i have)?(?: left)?(?: until| till| til| to| before)?/,
);
const WHEN = anyOf(
  /(?:متي|ايمتي|امتي)(?: (?:اول|بدايه|يبدا|بيبدا|ببلش|بيجي|بصير|هو))?(?: يوم)?/,
  /(?:when|what day)(?: is|['’]?s| does| will)?/,
);
/** "When does Ramadan start this year?" */
const BEHIND =
  /(?:begin|start|starts|be|this year|next|هالسنه|السنه|هذا العام|هذه السنه|الجاي|القادم|يبدا|بيبدا|ببلش)(?: this year)?/;

/** "And what weekday is that?" */
const OF_THAT =
  /(?:and )?(?:what|which) (?:day|weekday|day of the week) (?:is|was|will) (?:that|this)(?: be)?|و?(?:اي|شو|ايش) يوم(?: (?:هاد|هذا|هداك|بكون|بيكون|بيجي|بصادف|بطلع|بيطلع))+|و?(?:هاد|هذا|بكون|بيكون|بيجي|بصادف|بطلع|بيطلع) (?:اي|شو|ايش) يوم/;

/** Days of the Islamic calendar that people ask for, by month and day there. */
const FEASTS: { said: RegExp; on: string[]; name: Texts }[] = [
  { said: /(?:ل|شهر |لشهر )?رمضان|ramadan/, on: ['9/1'], name: { ar: 'أول رمضان', en: 'Ramadan begins' } },
  { said: /(?:ال|ل|لل)?عيد (?:ال)?فطر|eid al ?-? ?fitr/, on: ['10/1'], name: { ar: 'عيد الفطر', en: 'Eid al-Fitr' } },
  {
    said: /(?:ال|ل|لل)?عيد (?:ال)?(?:اضحي|كبير)|eid al ?-? ?adha/,
    on: ['12/10'],
    name: { ar: 'عيد الأضحى', en: 'Eid al-Adha' },
  },
  { said: /(?:ال|لل)عيد|eid/, on: ['10/1', '12/10'], name: { ar: 'العيد', en: 'Eid' } },
];

export function readDate(words: Word[], context: Context): Meaning | undefined {
  const { today, now } = context;
  const sentence = withFixedDays(trimmed(words, /^[,.?!]$/));
  if (isAll(sentence, TIME_NOW))
    return telling({ ar: `الساعة ${hourInWords(now).ar}.`, en: `It is ${hourInWords(now).en}.` });
  const { about } = context.before ?? {};
  if (about && isAll(sentence, OF_THAT)) return tellingOf(about, today);
  const feast = feastIn(sentence);
  if (feast) return telling(feastOn(feast, today));
  const { days, rest } = whenIn(sentence, context);
  const left = rest.flat().filter((word) => saidIn([word]));
  const [day = today] = days;
  // "Next Friday" may be either.
  if (days.length > 1 && isAll(left, DATE))
    return telling(inBoth((lang) => days.map((each) => `${inFull(each, lang)}.`).join('\n')));
  if (days.length < 2 && (isAll(left, HIJRI) || isAll(left, DATE)))
    return telling(inBoth((lang) => `${inFull(day, lang)}${{ ar: '، ', en: ', ' }[lang]}${hijri(day, lang)}.`));
  // What isn't read as a day may be the one that is meant.
  const isHowLong =
    !left.some(({ plain }) => /\d/.test(plain)) &&
    (isAll(left, HOW_LONG) || (left.length > 0 && find(left, HOW_LONG)?.before.length === 0));
  if (days.length === 1 && isHowLong) return tellingOf(day, today);
  return isAsking(words) || after(words, COUNT) ? askedOf(sentence, context) : undefined;
}

const COUNT = /count|عدي?(?:لي)?/;
/** In any order: who says only this asks for the weekday, or how far away a day is. */
const OF_A_DAY = several(
  anyOf(
    COUNT,
    /which|what|when|day|days|weekday|date|does|do|did|is|are|will|the|it|a|an|of|on|in|fall|falls|be|week|this year|how|many|much|long|far|off|left|until|till|til|to|before|stay|remain|there|away|,/,
    /شو|ايش|ب?اي|كم|قديش|متي|ايمتي|يوم|ايام|(?:ال)?تاريخ|(?:ب)?الاسبوع|هو|رح|ي?كون|بي?كون|بي?طلع|بي?صادف|يصادف|بي?جي|باقي|بقي|ضل|ظل|ضايل|لسا|بعد|بين|بيننا|وبين|ل|الي|حتي|احكيلي|قولي?لي|هالسنه|السنه|عيد \S+/,
  ),
);

function askedOf(sentence: Word[], context: Context): Meaning | undefined {
  const spans = spansIn(sentence, context);
  // "Is January 22 a Friday?"
  const dated = spans.filter(({ from, to }) => !weekdayNamed(sentence.slice(from, to), context.today).length);
  const rest = around(sentence, spans).flat();
  const [day, ...others] = together((dated.length ? dated : spans).map(({ when }) => when)).days;
  if (day) return !others.length && isAll(rest, OF_A_DAY) ? tellingOf(day, context.today) : undefined;
  const named = monthIn(sentence);
  if (!named || !isAll([...named.before, ...named.after], OF_A_DAY) || !find(named.before, /left|باقي|ضل|ظل/))
    return undefined;
  return tellingOf(endOf(named.month, context.today), context.today);
}

/** Days that have a name and always the same date. */
const FIXED: [RegExp, string][] = [
  [/christmas(?: day)?|(?:ال)?كريسماس|عيد الميلاد المجيد/, '25/12'],
  [/(?:the )?new year(?:['’]s)?(?: day)?|راس السنه(?: الميلاديه)?/, '1/1'],
];

function withFixedDays(words: Word[]): Word[] {
  for (const [name, date] of FIXED) {
    const found = find(words, name);
    if (found) return [...found.before, ...wordsOf(`on ${date}`), ...found.after];
  }
  return words;
}

/** Of this day people may ask more. */
function tellingOf(day: string, today: string): Meaning {
  return { ...telling(away(day, today)), about: day };
}

function telling(result: Texts): Meaning {
  return { wishes: [], tell: () => ({ result }) };
}

/** The feast whose day is asked for, or how long it is until then. */
function feastIn(sentence: Word[]) {
  return FEASTS.find(({ said }) => {
    const found = find(sentence, said);
    return (
      found &&
      ((!found.before.length && isAll(found.after, WHEN)) ||
        ((isAll(found.before, HOW_LONG) || isAll(found.before, WHEN)) &&
          (!found.after.length || isAll(found.after, BEHIND))))
    );
  });
}

const ISLAMIC_YEAR = 355;
const monthAndDay = new Intl.DateTimeFormat('en-u-ca-islamic-umalqura', {
  day: 'numeric',
  month: 'numeric',
  timeZone: 'UTC',
});

function feastOn({ on, name }: (typeof FEASTS)[number], today: string): Texts {
  const days = Array.from({ length: ISLAMIC_YEAR }, (_, ahead) => dayAfter(today, ahead));
  const day = days.find((each) => on.includes(monthAndDay.format(new Date(each)))) ?? today;
  const { ar, en } = away(day, today);
  return {
    ar: `${name.ar}: ${ar} وقد تغيّره رؤية الهلال يوماً.`,
    en: `${name.en}: ${en} The sighting of the moon may change it by a day.`,
  };
}

/** «الأحد، 17 كانون الثاني 2027، بعد 14 يوماً.» */
function away(day: string, today: string): Texts {
  const days = (Date.parse(day) - Date.parse(today)) / DAY_MS;
  const count = inBoth((lang) => textIn('dayCount', lang, Math.abs(days)).replace('{n}', String(Math.abs(days))));
  const when =
    days < 0 ? { ar: `قبل ${count.ar}`, en: `${count.en} ago` } : { ar: `بعد ${count.ar}`, en: `in ${count.en}` };
  return {
    ar: `${inFull(day, 'ar')}، ${days ? when.ar : 'اليوم'}.`,
    en: `${inFull(day, 'en')}, ${days ? when.en : 'today'}.`,
  };
}

/** In the months that are said in Jordan. */
const LOCALES = { ar: 'ar-JO-u-nu-latn', en: 'en-GB' };

function inFull(day: string, lang: keyof Texts): string {
  return new Date(day).toLocaleDateString(LOCALES[lang], {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
    year: 'numeric',
    timeZone: 'UTC',
  });
}

function hijri(day: string, lang: keyof Texts): string {
  return new Date(day).toLocaleDateString(`${{ ar: 'ar', en: 'en-GB' }[lang]}-u-ca-islamic-umalqura-nu-latn`, {
    day: 'numeric',
    month: 'long',
    year: 'numeric',
    timeZone: 'UTC',
  });
}
