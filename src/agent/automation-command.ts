import type { Automation } from '../store/app-state';
import { westernDigits } from '../util/number';
import { PART_OF_DAY } from '../util/part-of-day';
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
/** What says when, and not what. */
const WHEN = new RegExp(
  `(?<!\\p{L})(?:كل|يوم|يوميا?|الساعه|في|every|each|day|daily|in|the|this|at|${PART_OF_DAY})(?!\\p{L})|[\\s\\p{P}]`,
  'gu',
);

const WEEKDAY = 'احد|ا?[ثت]نين|ثلاثاء?|تلاتاء?|اربعاء?|خميس|جمعه|سبت';
/**
 * A day, or a rhythm other than each day. "غدا" is also lunch, but not right before the time; "كل" is also "eat", "كل يوم
 * 2 حبة" a dose, and "مرة في اليوم" each day.
 */
const OTHER_DAYS = new RegExp(
  [
    `(?<!\\p{L})(?:[بل]?بكر[اه]|غد|غدا(?=(?:\\s+${PART_OF_DAY})?(?:\\s+(?:(?:على|في)\\s+)?الساعه)?\\s*$))(?!\\p{L})`,
    `(?<!\\p{L}|(?:في|من|كل|طول) )(?:اليوم|الليله)(?!\\p{L})`,
    `(?:ال|يوم )(?:${WEEKDAY})(?!\\p{L})|(?<!كل |ال)يوم \\d|\\d{4}-\\d+-\\d|\\d/\\d+/\\d`,
    `(?<!\\p{L})كل (?:${WEEKDAY}|(?:(?!24 )\\d+ )?ساعه|ساعتين|يومين|(?!يوم )\\S+ (?:ساعات|ايام)|(?:اسبوع|شهر)(?:ين)?|سنه)(?!\\p{L})`,
    '\\bon (?:the \\d|(?:jan|feb|mar|apr|may|june?|july?|aug|sep|oct|nov|dec)\\w* \\d)',
    '\\b(?:today|tonight|tomorrow|(?:mon|tues|wednes|thurs|fri|satur|sun|week)days?|weekly|monthly)\\b',
    '\\bevery (?:(?!24 )\\w+ (?:hours|days|weeks|months)|other|second|hour|week|month|year)',
  ].join('|'),
  'u',
);

const ACTIONS: [words: RegExp, action: Automation['action']][] = [
  [/ملخص|summary/, 'morning_summary'],
  [/دليل|guide/, 'refresh_guide'],
  [REMINDER, 'chat_reminder'],
  [/morning/, 'morning_summary'],
];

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
  if (OTHER_DAYS.test(before)) return { error: 'other-days' };
  const note = `${noteIn(words.slice(0, found.index))} ${meant.rest}`.trim();
  if (/^\p{P}*$/u.test(note)) return { error: 'note-required' };
  return { action, kind: 'recurring', time: meant.time, runAt: '', note };
}

/** What to remind of, where that begins before the time: "ذكرني اتصل بسامر 9:00 مشان الفاتورة". */
function noteIn(before: string): string {
  const note = before.replace(REMINDER, '').replace(HOUR_FOLLOWS, '').trim();
  return oneSpelling(note).replace(WHEN, '') ? note : '';
}
