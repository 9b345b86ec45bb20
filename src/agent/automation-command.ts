import type { Automation } from '../store/app-state';
import { westernDigits } from '../util/number';
import { PART_OF_DAY } from '../util/part-of-day';
import { anySpelling, oneSpelling } from '../util/spelling';
import { fromFirstWord, UNSEEN } from '../util/text';
import { ammanMoment, parseDay } from '../util/time';
import type { NewAutomation } from './automations';
import { reminderTime, type TimeRefusal } from './reminder-time';

export type CommandRefusal =
  TimeRefusal | { error: 'usage' | 'unknown-action' | 'note-required' | 'once-usage' | 'once-bad-date' | 'once-past' };

const ONCE = commandWords('تذكير مرة واحدة', 'remind once');
const DAILY = commandWords('أتمتة', 'automation');
const GAP = `[\\s${UNSEEN}]`;
const TIME = /(\d{1,2}):(\d{2})/;
const MOMENT = new RegExp(
  `^(.*?)(\\d{4}-\\d{2}-\\d{2})${GAP}+(?:(?:${anySpelling('الساعة').source}|at)${GAP}+)?${TIME.source}((?:${GAP}*(?:في\\s+)?${PART_OF_DAY})?)\\.?${GAP}*$`,
  'isu',
);

const REMINDER = /تذكير|ت?ذكري?ني|remind(?:er| me)?/;
/** What says when, and not what. */
const WHEN = new RegExp(
  `(?<!\\p{L})(?:كل|يوم|يوميا?|الساعه|في|every|day|daily|in|the|this|at|${PART_OF_DAY})(?!\\p{L})|[\\s\\p{P}]`,
  'gu',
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
  // "ذكرني آخذ الدوا الساعة 8:00 المسا" says what before the time, and would remind of "المسا".
  const rest = oneSpelling(meant.rest);
  const isNoteBefore = !saysWhat(rest) && saysWhat(before.replace(REMINDER, ''));
  if (/^\p{P}*$/u.test(rest) || isNoteBefore) return { error: 'note-required' };
  return { action, kind: 'recurring', time: meant.time, runAt: '', note: meant.rest };
}

function saysWhat(words: string): boolean {
  return words.replace(WHEN, '') !== '';
}
