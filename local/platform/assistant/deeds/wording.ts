import { DAY_MS } from '../../../../src/util/time';
import type { Texts } from '../told';

/** How the assistant writes days, hours and amounts, and how its own sentences bring them back. */

export function inBoth(say: (lang: keyof Texts) => string): Texts {
  return { ar: say('ar'), en: say('en') };
}

/** "tomorrow, Sunday"; "Sunday 10/1" for a day further away. */
export function dayInWords(day: string, today: string): Texts {
  const away = (Date.parse(day) - Date.parse(today)) / DAY_MS;
  const near = NEAR_DAYS.get(away);
  return inBoth((lang) => {
    const weekday = weekdayInWords(day)[lang];
    if (near) return away === 0 ? near[lang] : `${near[lang]}${{ ar: ' ', en: ', ' }[lang]}${weekday}`;
    return `${weekday} ${dateInFigures(day, today)}`;
  });
}

export function weekdayInWords(day: string): Texts {
  return inBoth((lang) => new Date(day).toLocaleDateString(lang, { weekday: 'long', timeZone: 'UTC' }));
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

/** "9 am", "9:30 مساءً". */
export function hourInWords(time: string): Texts {
  const [hour = 0, minutes = 0] = time.split(':').map(Number);
  const clock = `${hour % 12 || 12}${minutes ? `:${String(minutes).padStart(2, '0')}` : ''}`;
  return hour < 12 ? { ar: `${clock} صباحاً`, en: `${clock} am` } : { ar: `${clock} مساءً`, en: `${clock} pm` };
}

/** "3.5 JD", «5 دنانير», «20 ديناراً». */
export function amountInWords(value: number): Texts {
  const figures = String(Math.round(value * 1000) / 1000);
  return { ar: DINARS[arabicForm.select(value)](figures), en: `${figures} JD` };
}

const arabicForm = new Intl.PluralRules('ar');
const DINARS: Record<Intl.LDMLPluralRule, (figures: string) => string> = {
  zero: (figures) => `${figures} دينار`,
  one: () => 'دينار واحد',
  two: () => 'دينارين',
  few: (figures) => `${figures} دنانير`,
  many: (figures) => `${figures} ديناراً`,
  other: (figures) => `${figures} دينار`,
};

/** Each on a line of its own. */
export function listed(lines: string[]): string {
  return lines.map((line) => `\n• ${line}`).join('');
}
