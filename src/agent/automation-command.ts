import type { Automation } from '../store/app-state';
import { AUTOMATION_TIME_RE } from '../store/automation-schedule';
import { westernDigits } from '../util/number';
import { cut } from '../util/text';
import { ammanMoment } from '../util/time';
import { type NewAutomation, NOTE_LENGTH } from './automations';

export type CommandError =
  'usage' | 'bad-time' | 'unknown-action' | 'note-required' | 'once-usage' | 'once-bad-date' | 'once-past';

const ONCE = /^(?:تذكير مرة واحدة|remind once)\s*:\s*(\S.*)$/is;
const DAILY = /^(?:أتمتة|automation)\s*:\s*(\S.*)$/is;

const ACTIONS: [words: RegExp, action: Automation['action']][] = [
  [/ملخص|morning|summary/, 'morning_summary'],
  [/دليل|guide/, 'refresh_guide'],
  [/تذكير|تذكرني|remind/, 'chat_reminder'],
];

/** Reads "automation: summary 07:00" or "remind once: call 2027-05-10 09:00"; nothing when the text is something else. */
export function parseAutomationCommand(text: string): NewAutomation | { error: CommandError } | undefined {
  const asked = text.trim();
  const [, once] = ONCE.exec(asked) ?? [];
  if (once) return parseOnce(once.trim());
  const [, daily] = DAILY.exec(asked) ?? [];
  return daily ? parseDaily(daily.trim()) : undefined;
}

function parseOnce(words: string): NewAutomation | { error: CommandError } {
  const [, before, day = '', time = ''] =
    /^(.*?)(\d{4}-\d{2}-\d{2})\s+(\d{1,2}:\d{2})$/s.exec(westernDigits(words)) ?? [];
  const note = words.slice(0, before?.length ?? 0).trim();
  if (!note) return { error: 'once-usage' };
  const runAt = ammanMoment(day, time.padStart(5, '0'));
  if (!runAt) return { error: 'once-bad-date' };
  if (Date.parse(runAt) <= Date.now()) return { error: 'once-past' };
  return { action: 'chat_reminder', kind: 'once', time: '', runAt, note: cut(note, NOTE_LENGTH) };
}

function parseDaily(words: string): NewAutomation | { error: CommandError } {
  const found = /\d{1,2}:\d{2}/.exec(westernDigits(words));
  if (!found) return { error: 'usage' };
  const time = found[0].padStart(5, '0');
  if (!AUTOMATION_TIME_RE.test(time)) return { error: 'bad-time' };
  const wanted = words.slice(0, found.index).toLowerCase();
  const [, action] = ACTIONS.find(([name]) => name.test(wanted)) ?? [];
  if (!action) return { error: 'unknown-action' };
  const note = action === 'chat_reminder' ? cut(words.slice(found.index + found[0].length).trim(), NOTE_LENGTH) : '';
  if (action === 'chat_reminder' && !note) return { error: 'note-required' };
  return { action, kind: 'recurring', time, runAt: '', note };
}
