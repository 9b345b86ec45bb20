import { ammanDay, DAY_MS } from '../../../../src/util/time';
import type { Texts, Told } from '../told';

/** How the assistant writes days, hours and amounts, and how its own sentences bring them back. */

export function inBoth(say: (lang: keyof Texts) => string): Texts {
  return { ar: say('ar'), en: say('en') };
}

/** What is the same in both languages, such as a name, or has a text in each. What is missing says nothing. */
type Value = string | number | Texts | undefined;

function valueIn(lang: keyof Texts, value: Value): string {
  return String((typeof value === 'object' ? value[lang] : value) ?? '');
}

/** A sentence in both languages: each "{name}" in it stands for the value of that name, and may be missing at the end. */
export function say(ar: string, en: string, values: Record<string, Value>): Texts {
  return inBoth((lang) => ({ ar, en })[lang].replace(/\{(\w+)\}/g, (_, name) => valueIn(lang, values[name])).trimEnd());
}

/** What there is of them, one behind the other; nothing where there is nothing. */
export function inARow(values: Value[], between: Value = { ar: '، ', en: ', ' }): Texts | undefined {
  const said = values.filter((value) => value !== undefined && value !== '');
  const joined = (lang: keyof Texts) => said.map((value) => valueIn(lang, value)).join(valueIn(lang, between));
  return said.length ? inBoth(joined) : undefined;
}

/** Each on a line of its own. */
export function listed(lines: Value[]): Texts | undefined {
  const points = lines.map((line) => inARow(['•', line], ' '));
  return inARow(points, '\n');
}

/** What there is of something, or that there is none. */
export function tellAll(lines: Value[], none: Texts, heading: Texts, end?: Texts): Told {
  return { result: lines.length ? inARow([inARow([heading, ':'], ''), listed(lines), end], '\n') : none };
}

/** "tomorrow, Sunday"; "Sunday 10/1" for a day further away. */
export function dayInWords(day: string, today = ammanDay()): Texts {
  const away = (Date.parse(day) - Date.parse(today)) / DAY_MS;
  const near = NEAR_DAYS.get(away);
  const values = { near, weekday: weekdayInWords(day), date: dateInFigures(day, today) };
  if (!near) return say('{weekday} {date}', '{weekday} {date}', values);
  return away === 0 ? near : say('{near} {weekday}', '{near}, {weekday}', values);
}

const WEEKDAY = { weekday: 'long', timeZone: 'UTC' } as const;
const weekdays = { ar: new Intl.DateTimeFormat('ar', WEEKDAY), en: new Intl.DateTimeFormat('en', WEEKDAY) };

export function weekdayInWords(day: string): Texts {
  return inBoth((lang) => weekdays[lang].format(new Date(day)));
}

const NEAR_DAYS = new Map<number, Texts>([
  [-1, { ar: 'أمس', en: 'yesterday' }],
  [0, { ar: 'اليوم', en: 'today' }],
  [1, { ar: 'غداً', en: 'tomorrow' }],
]);

/** Day and month, with the year where it is another one. */
export function dateInFigures(day: string, today: string): string {
  const [year, month, date] = day.split('-');
  return [Number(date), Number(month), ...(today.startsWith(`${year}`) ? [] : [year])].join('/');
}

/** "9 am", "9:30 مساءً". Of noon and midnight many take «12 مساءً» the other way round. */
export function hourInWords(time: string): Texts {
  const [hour = 0, minutes = 0] = time.split(':').map(Number);
  const clock = `${hour % 12 || 12}${minutes ? `:${String(minutes).padStart(2, '0')}` : ''}`;
  if (hour % 12 === 0)
    return hour ? { ar: `${clock} ظهراً`, en: `${clock} pm` } : { ar: `${clock} بعد منتصف الليل`, en: `${clock} am` };
  return hour < 12 ? { ar: `${clock} صباحاً`, en: `${clock} am` } : { ar: `${clock} مساءً`, en: `${clock} pm` };
}

/** "tomorrow, Sunday at 9 am"; "every day at 9 am" of what has no day of its own. */
export function momentInWords({ day, time }: { day?: string; time?: string }, today?: string): Texts | undefined {
  const on = day ? dayInWords(day, today) : { ar: 'كل يوم', en: 'every day' };
  return inARow([on, time && say('الساعة {hour}', 'at {hour}', { hour: hourInWords(time) })], ' ');
}

/** "3.5 JD", «5 دنانير», «20 ديناراً». */
export function amountInWords(value: number): Texts {
  const amount = Math.round(value * 1000) / 1000;
  return say(DINARS[arabicForm.select(value)] ?? '{amount} دينار', '{amount} JD', { amount });
}

const arabicForm = new Intl.PluralRules('ar');
const DINARS: Partial<Record<Intl.LDMLPluralRule, string>> = {
  one: 'دينار واحد',
  two: 'دينارين',
  few: '{amount} دنانير',
  many: '{amount} ديناراً',
};
