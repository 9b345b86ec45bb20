import type { Automation } from '../store/app-state';
import { westernDigits } from '../util/number';
import { HOUR_ALONE, PART_OF_DAY } from '../util/part-of-day';
import { anySpelling, oneSpelling } from '../util/spelling';
import { fromFirstWord, UNSEEN } from '../util/text';
import { ammanMoment, parseDay } from '../util/time';
import type { NewAutomation } from './automations';
import { reminderTime, type TimeRefusal } from './reminder-time';

export type CommandRefusal =
  | TimeRefusal
  | {
      error: 'usage' | 'unknown-action' | 'note-required' | 'other-days' | 'once-usage' | 'once-bad-date' | 'once-past';
    };

const ONCE = commandWords('تذكير مرة واحدة', 'remind once');
const DAILY = commandWords('أتمتة', 'automation');
const GAP = `[\\s${UNSEEN}]`;
const TIME = /(\d{1,2}):(\d{2})/;
const MOMENT = new RegExp(
  `^(.*?)(\\d{4}-\\d{2}-\\d{2})${GAP}+(?:(?:${anySpelling('الساعة').source}|at)${GAP}+)?${TIME.source}((?:${GAP}*(?:في\\s+)?${PART_OF_DAY})?)\\.?${GAP}*$`,
  'isu',
);

const REMIND_ME = ['تذكير', 'ذكرني', 'ذكريني'].map((word) => anySpelling(word).source);
/** With whatever politeness stands before. */
const REMINDER = new RegExp(`^.*?(?:${REMIND_ME.join('|')}|remind(?:er| me)?)[\\p{L}\\p{M}]*`, 'isu');
/** What only leads to the hour: "على الساعة", "around". */
const HOUR_FOLLOWS = new RegExp(
  `(?<!\\p{L})(?:(?:ب?(?:${anySpelling('الساعة').source}|تمام)|ع|على|في|عند|حوالي|at|around|about|by|for)\\s*)+$`,
  'iu',
);
/** Each of them comes daily, so no note has to say it. */
const EACH_DAY = new RegExp(
  `(?<!\\p{L})(?:${anySpelling('كل يوم').source}|${anySpelling('يوميا').source}\\p{M}*|every day|daily)\\s*$`,
  'iu',
);
/** What says when, and not what. */
const WHEN = wordsOfTime(PART_OF_DAY);
/** "السحور 4:00" also says what, where nothing follows. */
const WHEN_ALONE = wordsOfTime(HOUR_ALONE);

const WEEKDAY = '(?:احد|ا?[ثت]نين|ثلاثاء?|تلاتاء?|اربعاء?|خميس|جمعه|سبت)';
const MONTH =
  '(?:كانون|شباط|اذار|نيسان|ايار|حزيران|تموز|اب|ايلول|تشرين|jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?)';
const SEVERAL = '(?:\\d+|[تث]لا[تث]|اربع|خمس|ست|سبع|[تث]مان|تسع|عشر)\\p{L}*';
/** Days and rhythms other than each day, in the one spelling and before the time. */
const OTHER_DAYS = new RegExp(
  `(?<![\\p{L}\\d])(?:${[
    // Each day has a tomorrow: "كل يوم أجهّز شنط بكرا". "غدا" is also lunch, but not right before the time.
    `(?<!(?:كل (?:يوم|ليله)|يوميا|every (?:day|night|evening)|daily) .*)(?:${[
      `[وبل]?بكر[اه]|غد|غدا(?=(?: ${PART_OF_DAY})?$)|(?<!(?:في|من|كل|طول) )(?:اليوم|الليله)`,
      // "Today's expenses" are written down each day.
      "(?:today|tonight|tomorrow)(?!['’]s)",
    ].join('|')})`,
    `(?:[وفبع]?ال|لل|يوم |كل )${WEEKDAY}`,
    '(?:يوم|ايام) (?:ال)?(?:دوام|مدرسه|عطله?)',
    'يوم (?:بعد|ورا) يوم',
    // "كل 24 ساعة" is each day, and "كل يوم ساعة رياضة" as well.
    `كل (?:(?:(?!24 )\\d+ |نص |ربع )?ساعه|ساعتين|${SEVERAL} (?:ساعات|دقا\\p{L}+))`,
    `(?:كل|بعد) (?:يومين|${SEVERAL} ايام|(?:${SEVERAL} )?(?:اسبوع|اسابيع|شهر|شهور|اشهر)(?:ين)?)`,
    'مر(?:ه|تين|ات) (?:ب|في )ال(?:اسبوع|شهر|سنه)|اسبوعيا|شهريا|سنويا|كل سنه',
    '(?:اول|نص|اخر|نهايه) ال(?:اسبوع|شهر|سنه)|ال(?:اسبوع|شهر|سنه) (?:الجاي|القادم|المقبل)ه?',
    // "1/2 حبة" is half a pill, and "كل يوم 2 حبة" a dose.
    `20\\d\\d-\\d+-\\d+|\\d+/\\d+/\\d+|\\d\\d/\\d+|\\d/\\d+$|(?<!كل )يوم \\d+|on (?:the )?\\d+(?:st|nd|rd|th)`,
    `\\d+ ${MONTH}|${MONTH} \\d+`,
    '(?:mon|tues|wednes|thurs|fri|satur|sun|week)days?|weekends?|hourly|weekly|monthly|yearly',
    'every (?:(?:other|second) day|(?!24 )\\w+ days|(?:(?!24 )\\w+ )?(?:minute|hour|week|month|year)s?)',
    '(?:a|per|each|next) (?:week|month|year)',
  ].join('|')})(?!\\p{L})`,
  'u',
);

const ACTIONS: [words: RegExp, action: Automation['action']][] = [
  [/ملخص|summary/, 'morning_summary'],
  [/دليل|guide/, 'refresh_guide'],
  [REMINDER, 'chat_reminder'],
  [/morning/, 'morning_summary'],
];

function wordsOfTime(hour: string): RegExp {
  const words = `كل|يوم|يوميا?|الساعه|في|لو سمحت[يم]?|every|each|day|daily|in|the|this|at|please|${hour}`;
  return new RegExp(`(?<!\\p{L})(?:${words})(?!\\p{L})|[\\s\\p{P}]`, 'gu');
}

/** How a command begins, with what follows. */
function commandWords(arabic: string, english: string): RegExp {
  const words = `${anySpelling(arabic).source}|${english}`.replaceAll(' ', '\\s+');
  return new RegExp(`^(?:${words})\\s*:\\s*(\\S.*)$`, 'isu');
}

/** Reads "automation: summary 07:00" or "remind once: call 2027-05-10 09:00"; nothing when the text is something else. */
export function parseAutomationCommand(text: string): NewAutomation | CommandRefusal | undefined {
  const asked = fromFirstWord(text);
  const [, once] = ONCE.exec(asked) ?? [];
  if (once) return parseOnce(once.trim());
  const [, daily] = DAILY.exec(asked) ?? [];
  return daily ? parseDaily(daily.trim()) : undefined;
}

function parseOnce(words: string): NewAutomation | CommandRefusal {
  const [, before, day = '', hour = '', minutes = '', after = ''] = MOMENT.exec(westernDigits(words)) ?? [];
  const note = words.slice(0, before?.length ?? 0).trim();
  if (!note) return { error: 'once-usage' };
  const meant = reminderTime({ hour, minutes, after, note });
  if (!parseDay(day) || ('error' in meant && meant.error === 'bad-time')) return { error: 'once-bad-date' };
  if (!('time' in meant)) return meant;
  const runAt = ammanMoment(day, meant.time) ?? '';
  if (Date.parse(runAt) <= Date.now()) return { error: 'once-past' };
  return { action: 'chat_reminder', kind: 'once', time: '', runAt, note };
}

function parseDaily(words: string): NewAutomation | CommandRefusal {
  const found = TIME.exec(westernDigits(words));
  if (!found) return { error: 'usage' };
  const [written, hour = '', minutes = ''] = found;
  const before = oneSpelling(words.slice(0, found.index));
  const [, action] = ACTIONS.find(([name]) => name.test(before)) ?? [];
  const after = words.slice(found.index + written.length);
  const meant = reminderTime(
    // A morning summary is called so at any hour, and its 5:00 is in the morning.
    action === 'chat_reminder'
      ? { hour, minutes, before, after }
      : { hour: hour.padStart(2, '0'), minutes, before: before.replace(/صباح|صبح|morning/g, ''), after },
  );
  if (!('time' in meant)) return meant;
  if (!action) return { error: 'unknown-action' };
  if (action !== 'chat_reminder') return { action, kind: 'recurring', time: meant.time, runAt: '', note: '' };
  if (OTHER_DAYS.test(before.replace(HOUR_FOLLOWS, '').trim().replace(/\s+/g, ' '))) return { error: 'other-days' };
  const note = noteOf(words.slice(0, found.index), meant.rest);
  if (/^\p{P}*$/u.test(note)) return { error: 'note-required' };
  return { action, kind: 'recurring', time: meant.time, runAt: '', note };
}

/** What to remind of. It may begin before the time: "ذكرني اتصل بسامر 9:00 مشان الفاتورة". */
function noteOf(before: string, after: string): string {
  const begun = before.replace(REMINDER, '').replace(HOUR_FOLLOWS, '').replace(EACH_DAY, '').trim();
  const more = oneSpelling(after).replace(WHEN, '') && after;
  const saysWhat = oneSpelling(begun).replace(more ? WHEN : WHEN_ALONE, '') !== '';
  return saysWhat ? `${begun} ${more}`.trim() : after;
}
