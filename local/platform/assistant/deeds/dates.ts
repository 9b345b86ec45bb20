import { textIn } from '../../../../src/shell/strings';
import { DAY_MS } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import type { Texts } from '../told';
import { type Context, type Meaning, telling } from './deed';
import { weekdayNamed } from './reading/calendar';
import { around, spansIn, together } from './reading/when';
import { after, anyOf, find, isAll, several, trimmed, type Word, without, wordsOf } from './reading/words';
import { hourInWords, inARow, inBoth, say } from './wording';

/** What the calendar and the clock say. */

const TIME_NOW = anyOf(
  /(?:(?:كم|قديش)(?: صارت)? الساعه|(?:صارت )?الساعه (?:كم|قديش))(?: (?:الان|هلا|هلق|هسا|هسه|عندك|معك))?/,
  /what time is it(?: now)?|what(?: is|['’]?s) the time(?: now)?/,
);
const HIJRI = /(?:ب?ال)?هجري|hijri|islamic/;
/** Who says only this, in any order, asks for a day, its date or how far away it is. */
const OF_A_DAY = several(
  anyOf(
    HIJRI,
    /which|what|what['’]?s|when|when['’]?s|day|days|weekday|date|does|do|did|is|are|was|will|the|it|a|an|of|on|in|i|have|fall|falls|be|begin|start|starts|week|year|this year|how|many|long|far|off|left|until|till|til|to|before|stay|remain|there|away|count|,/,
    /شو|ايش|ما|ب?اي|كم|قديش|متي|ايمتي|امتي|يوم|ايام|(?:ال)?تاريخ|(?:ب)?الاسبوع|هو|رح|ي?كون|بي?كون|بي?طلع|بي?صادف|يصادف|بي?جي|بي?بدا|يبدا|ببلش|باقي|بقي|ضل|ظل|ضايل|لسا|بعد|بين|بيننا|وبين|ل|الي|حتي|عدي?(?:لي)?|احكيلي|قولي?لي|هالسنه|السنه|هذا العام|عيد \S+/,
  ),
);
/** "How much today?" asks for no day. */
const ASKS =
  /is|اي|which|days?|weekday|date|when['’]?s?|long|far|count|شو|ايش|(?:ال)?تاريخ|يوم|متي|ايمتي|امتي|باقي|بقي|ضل|ظل/;
const ASKS_TODAY = /date|day is it|(?:ال)?تاريخ|(?:شو|اي|ايش) يوم/;
/** "How many days before my contract finishes, it is March 14": what isn't read as a day may be the one that is meant. */
const HOW_LONG = /how many days|how long (?:is it )?(?:until|till?|to|before)|(?:كم|قديش) يوم/;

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
  if (isAll(sentence, TIME_NOW)) return telling(say('الساعة {hour}.', 'It is {hour}.', { hour: hourInWords(now) }));
  const feast = FEASTS.find(({ said }) => find(sentence, said));
  if (feast && isAll(without(sentence, feast.said), OF_A_DAY)) return telling(feastOn(feast, today));
  const spans = spansIn(sentence, context);
  // "Is January 22 a Friday?"
  const dated = spans.filter(({ from, to }) => !weekdayNamed(sentence.slice(from, to), today).length);
  const { days } = together((dated.length ? dated : spans).map(({ when }) => when));
  const rest = around(sentence, spans).flat();
  const isOfDay = isAll(rest, OF_A_DAY) && find(rest, days.length ? ASKS : anyOf(ASKS_TODAY, HIJRI));
  if (!isOfDay && !(days.length && after(rest, HOW_LONG))) return undefined;
  const [day = today, ...others] = days;
  // "Next Friday" may be either.
  if (others.length) return telling(say('{days}.', '{days}.', { days: inARow(days.map(inFull), '.\n') }));
  if (day !== today && !find(rest, HIJRI)) return telling(away(day, today));
  return telling(say('{day}، {hijri}.', '{day}, {hijri}.', { day: inFull(day), hijri: hijri(day) }));
}

/** What the calendar doesn't know by these names. */
const FIXED: [RegExp, string][] = [
  [/christmas(?: day)?|(?:ال)?كريسماس|عيد الميلاد المجيد/, 'on 25/12'],
  [/(?:the )?new year(?:['’]s)?(?: day)?|راس السنه(?: الميلاديه)?/, 'on 1/1'],
  [/left in/, 'left until the end of'],
];

function withFixedDays(words: Word[]): Word[] {
  for (const [name, date] of FIXED) {
    const found = find(words, name);
    if (found) return [...found.before, ...wordsOf(date), ...found.after];
  }
  return words;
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
  return say(
    '{name}: {day} وقد تغيّره رؤية الهلال يوماً.',
    '{name}: {day} The sighting of the moon may change it by a day.',
    { name, day: away(day, today) },
  );
}

/** «الأحد، 17 كانون الثاني 2027، بعد 14 يوماً.» */
function away(day: string, today: string): Texts {
  const days = (Date.parse(day) - Date.parse(today)) / DAY_MS;
  const count = inBoth((lang) => textIn('dayCount', lang, Math.abs(days)).replace('{n}', String(Math.abs(days))));
  const values = { day: inFull(day), count };
  if (!days) return say('{day}، اليوم.', '{day}, today.', values);
  return days < 0
    ? say('{day}، قبل {count}.', '{day}, {count} ago.', values)
    : say('{day}، بعد {count}.', '{day}, in {count}.', values);
}

/** In the months that are said in Jordan. */
function inFull(day: string): Texts {
  return written(day, { ar: 'ar-JO-u-nu-latn', en: 'en-GB' }, 'long');
}

function hijri(day: string): Texts {
  return written(day, { ar: 'ar-u-ca-islamic-umalqura-nu-latn', en: 'en-GB-u-ca-islamic-umalqura-nu-latn' });
}

function written(date: string, locales: Texts, weekday?: 'long'): Texts {
  const parts = { weekday, day: 'numeric', month: 'long', year: 'numeric', timeZone: 'UTC' } as const;
  return inBoth((lang) => new Date(date).toLocaleDateString(locales[lang], parts));
}
