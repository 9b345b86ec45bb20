/*
 * Shows the platform's record of recent work in its own room. Opening the room loads the report;
 * groups() then draws a heading and a list for each group that has tasks, taskRow one task, and
 * stepText the steps below it. The tables translate the platform's words into text keys and icons,
 * each with a fallback for words they lack. The status key and the clock are also handed out
 * through workLogDoor.
 */
import { html } from 'lit-html';
import type { WorkLogReport, WorkLogTask } from '../platform/endpoints/activity';
import { type IconName, icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { remoteView } from '../shell/kit/remote-view';
import { dashed } from '../shell/kit/row-texts';
import { emptyNote, listRow, rowList } from '../shell/kit/rows';
import { openRoom, rooms } from '../shell/rooms';
import { redrawScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import { isText } from '../util/text';
import { ammanClock, displayDate } from '../util/time';

const GROUPS: Record<string, TextKey> = {
  'skill-build': 'worklogGroupSkillBuild',
  approvals: 'worklogGroupApprovals',
  automation: 'worklogGroupAutomation',
};

const STATUSES: Record<string, TextKey> = {
  pending: 'wlPending',
  running: 'wlRunning',
  done: 'wlDone',
  failed: 'wlFailed',
  rejected: 'wlRejected',
  expired: 'wlExpired',
};

const STEPS: Record<string, TextKey> = {
  requested: 'worklogStepRequested',
  decided: 'worklogStepDecided',
  executed: 'worklogStepExecuted',
  due: 'worklogStepDue',
  lastRun: 'worklogStepLastRun',
};

/**
 * A status without an entry, such as 'pending' or 'expired', gets the muted log sign in taskRow.
 */
const SIGNS: Record<string, [sign: IconName, look: string]> = {
  running: ['cycle', 'running'],
  done: ['done', 'good'],
  failed: ['failed', 'bad'],
  rejected: ['failed', 'bad'],
};

const report = remoteView({
  async read() {
    const reply = await window.BexaroPlatform?.fetchWorkLog();
    // A reply without a list of groups counts as none, so groups() can filter without checking
    // again.
    return Array.isArray(reply?.groups) ? reply : null;
  },
  content: groups,
  guestNote: 'worklogGuest',
  failed: 'worklogLoadFailed',
  redraw: redrawScreen,
});

/** What was done on the account today and yesterday, from the platform's own ledger. */
rooms.worklog.onOpen = () => void report.load();
rooms.worklog.content = () => html`<p class="meta">${t('worklogSub')}</p>${report.view()}`;

function groups({ groups, today, yesterday }: WorkLogReport) {
  const filled = groups.filter(({ tasks }) => tasks?.length);
  if (!filled.length) return emptyNote(t('worklogEmpty'));
  // The platform names its own today and yesterday, and days are compared with those as plain
  // strings, not with the clock of the device.
  const dayText = (day: string) =>
    day === today ? t('worklogToday') : day === yesterday ? t('worklogYesterday') : displayDate(day);
  return filled.map(
    ({ key, tasks }) => html`<h2>${t(GROUPS[key] ?? 'worklogGroupApprovals')}</h2>
      ${rowList(tasks, (task) => taskRow(task, dayText(task.day)))}`,
  );
}

function taskRow({ title, status, createdAt, time, steps = [] }: WorkLogTask, day: string) {
  const text = t(statusKey(status));
  const [sign, look] = SIGNS[status] ?? ['log', 'muted'];
  // The first detail is one line of status, day, clock and time, from which empty parts drop out;
  // each step follows as a detail of its own.
  return listRow({
    title,
    start: icon(sign, `status ${look}`),
    details: [[text, day, clockOf(createdAt), time].filter(Boolean).join(' · '), ...steps.map(stepText)],
  });
}

function stepText({ name, at, ok, detail }: WorkLogTask['steps'][number]) {
  const label = [t(stepKey(name)), clockOf(at)].filter(Boolean).join(' · ');
  if (ok) return label;
  // A decision that isn't ok is still awaited, so it doesn't read as a failure. Any other step
  // gives its detail, or a general word if it has none.
  return dashed(label, name === 'decided' ? t('worklogWaiting') : detail || t('worklogFailed'));
}

function statusKey(status: unknown): TextKey {
  return STATUSES[String(status)] ?? 'wlPending';
}

function stepKey(name: string): TextKey {
  return STEPS[name] ?? 'worklogStepRequested';
}

/** Hours and minutes in Amman of a UTC time that is written as date, blank and time. */
function clockOf(at: unknown): string {
  // '2026-12-30 06:00:00' becomes '2026-12-30T06:00:00Z', which is 09:00 in Amman; slice(11) drops
  // the day and the blank before the clock. A text under 16 characters has no full minutes and
  // gives ''.
  return isText(at) && at.length >= 16 ? ammanClock(`${at.replace(' ', 'T')}Z`).slice(11) : '';
}

/**
 * The same object is exported and set on window, so a change to its members reaches users of both.
 */
export const workLogDoor = { open: () => openRoom('worklog'), time: clockOf, statusKey };
window.BexaroWorkLog = workLogDoor;
