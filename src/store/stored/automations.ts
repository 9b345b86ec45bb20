import { type AnyRecord, recordsOf } from '../../util/record';
import { cut, isFilled, isText, oneOf, textOf } from '../../util/text';
import { nowIso } from '../../util/time';
import { AUTOMATION_ACTIONS, type Automation } from '../app-state';
import { AUTOMATION_TIME_RE } from '../automation-schedule';
import { filledText, uniqueById } from './lists';

const RUNS_KEPT = 20;
/** Of a reminder's text. */
export const NOTE_LENGTH = 200;

/** Keeps the automations that can run: a known action, a time that exists and, for a reminder, its text. */
export function loadAutomations(value: unknown): Automation[] {
  return uniqueById(value, repairAutomation, () => true) as unknown as Automation[];
}

function repairAutomation(entry: AnyRecord): AnyRecord | undefined {
  const action = oneOf(entry.action, AUTOMATION_ACTIONS, undefined);
  const once = entry.kind === 'once';
  const timed = once ? isMoment(entry.runAt) : isText(entry.time) && AUTOMATION_TIME_RE.test(entry.time);
  const note = action === 'chat_reminder' ? filledText(entry.note, NOTE_LENGTH) : '';
  if (!action || !timed || (action === 'chat_reminder' && !note)) return undefined;
  return Object.assign(entry, {
    kind: once ? 'once' : 'recurring',
    time: once ? '' : entry.time,
    runAt: once ? entry.runAt : '',
    runs: recordsOf(entry.runs).filter(isRun).slice(-RUNS_KEPT),
    note,
    createdAt: isFilled(entry.createdAt) ? entry.createdAt : nowIso(),
    lastRunStatus: oneOf(entry.lastRunStatus, ['ok', 'failed'], null),
    lastRunAt: isText(entry.lastRunAt) ? entry.lastRunAt : null,
    lastRunDate: isText(entry.lastRunDate) ? entry.lastRunDate : null,
    lastRunDetail: cut(textOf(entry.lastRunDetail), 300),
  });
}

function isRun(run: AnyRecord): boolean {
  return (run.status === 'ok' || run.status === 'failed') && isMoment(run.at);
}

function isMoment(value: unknown): boolean {
  // The engine's own parser takes a "5" for a month.
  return isText(value) && /^\d{4}-\d{2}-\d{2}/.test(value) && !Number.isNaN(Date.parse(value));
}
