import type { Automation } from '../store/app-state';
import { westernDigits } from '../util/number';
import { anySpelling, oneSpelling } from '../util/spelling';
import { fromFirstWord, UNSEEN } from '../util/text';
import { ammanMoment, typedClockTime, WRITTEN_TIME } from '../util/time';
import type { NewAutomation } from './automations';

export type CommandError =
  'usage' | 'bad-time' | 'unknown-action' | 'note-required' | 'once-usage' | 'once-bad-date' | 'once-past';

const ONCE = commandWords('تذكير مرة واحدة', 'remind once');
const DAILY = commandWords('أتمتة', 'automation');
const GAP = `[\\s${UNSEEN}]`;
const MOMENT = new RegExp(`^(.*?)(\\d{4}-\\d{2}-\\d{2})${GAP}+(${WRITTEN_TIME})${GAP}*$`, 'isu');
const TIME = new RegExp(WRITTEN_TIME, 'iu');

const ACTIONS: [words: RegExp, action: Automation['action']][] = [
  [/ملخص|morning|summary/, 'morning_summary'],
  [/دليل|guide/, 'refresh_guide'],
  [/تذكير|ذكرني|remind/, 'chat_reminder'],
];

/** How a command begins, with what follows. */
function commandWords(arabic: string, english: string): RegExp {
  return new RegExp(`^(?:${anySpelling(arabic).source}|${english})\\s*:\\s*(\\S.*)$`, 'isu');
}

/** Reads "automation: summary 07:00" or "remind once: call 2027-05-10 09:00"; nothing when the text is something else. */
export function parseAutomationCommand(text: string): NewAutomation | { error: CommandError } | undefined {
  const asked = fromFirstWord(text);
  const [, once] = ONCE.exec(asked) ?? [];
  if (once) return parseOnce(once.trim());
  const [, daily] = DAILY.exec(asked) ?? [];
  return daily ? parseDaily(daily.trim()) : undefined;
}

function parseOnce(words: string): NewAutomation | { error: CommandError } {
  const [, before, day = '', time = ''] = MOMENT.exec(westernDigits(words)) ?? [];
  const note = words.slice(0, before?.length ?? 0).trim();
  if (!note) return { error: 'once-usage' };
  const runAt = ammanMoment(day, typedClockTime(time) ?? '');
  if (!runAt) return { error: 'once-bad-date' };
  if (Date.parse(runAt) <= Date.now()) return { error: 'once-past' };
  return { action: 'chat_reminder', kind: 'once', time: '', runAt, note };
}

function parseDaily(words: string): NewAutomation | { error: CommandError } {
  const found = TIME.exec(westernDigits(words));
  if (!found) return { error: 'usage' };
  const time = typedClockTime(found[0]);
  if (!time) return { error: 'bad-time' };
  const wanted = oneSpelling(words.slice(0, found.index));
  const [, action] = ACTIONS.find(([name]) => name.test(wanted)) ?? [];
  if (!action) return { error: 'unknown-action' };
  const [written, , , part = ''] = found;
  const rest = words.slice(found.index + written.length);
  // "العصر" may also be the prayer of which it reminds, and "صباح الخير" greets.
  const isPartOfNote = part.includes('ال') || /^\s+الخير/.test(rest);
  const note = action === 'chat_reminder' ? `${isPartOfNote ? part : ''}${rest}`.trim() : '';
  if (action === 'chat_reminder' && !note) return { error: 'note-required' };
  return { action, kind: 'recurring', time, runAt: '', note };
}
