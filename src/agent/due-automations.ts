import { renderChat } from '../chat/conversation-view';
import { syncQuietly } from '../chat/quiet-sync';
import { t } from '../shell/kit/language';
import { accountMark } from '../store/account';
import type { Automation, AutomationRun } from '../store/app-state';
import { automationIsDue, automationIsNew } from '../store/automation-schedule';
import { activeConversation, appendMessage, newConversation } from '../store/conversations';
import { save } from '../store/persistence';
import { isGuest } from '../store/roles';
import { sharedMoment } from '../store/sync/clock';
import { isRefusal, isSignedOut } from '../util/refusal';
import { cut } from '../util/text';
import { ammanClock, ammanDay, displayDate } from '../util/time';
import { failureText } from './ask-platform';
import { automations, isResting } from './automations';
import { isTurnDone, noteTurnDone, reportTurns } from './done-turns';
import { formatMorningSummaryText } from './morning-summary';
import { tellOfUnseen } from './unseen-reminders';

const DETAIL_LENGTH = 300;
const RUNS_KEPT = 20;
/** What another phone has run so long ago, it ran while this one was in use too. */
const JUST_NOW_MS = 60_000;

interface Ran {
  id: string;
  status: AutomationRun['status'];
}

/** The turns that failed since the app started; until the next start nobody tries them again. */
const failedTurns = new Set<string>();
let isChecking = false;
let isUnanswered = false;

/** Runs what is due, one after the other. Nothing runs while the app is closed, so this is called when it shows. */
export async function checkDueAutomations(): Promise<Ran[]> {
  if (isChecking) return [];
  isChecking = true;
  const sameAccount = accountMark();
  const ran: Ran[] = [];
  try {
    for (const automation of await dueNow()) {
      if (!sameAccount()) break;
      if (isSettled(automation)) continue;
      const { id } = automation;
      const day = dayOf(automation);
      const failure = await runAutomation(automation, sameAccount);
      if (!sameAccount()) break;
      const status = failure === undefined ? 'ok' : 'failed';
      noteRun(id, status, failure ?? '');
      if (failure !== undefined) failedTurns.add(id + day);
      if (!isGuest()) tellAccount(id, day, failure);
      ran.push({ id, status });
    }
    if (!isGuest() && ran.length > 0) {
      await reportTurns();
      // The account's other phones are told no more that these are due, and find them in the conversation.
      void syncQuietly();
    }
  } catch (error) {
    console.error(error);
  } finally {
    isChecking = false;
  }
  return ran;
}

/** Whether the last check got no answer, or something is due by what this phone knows and has not run here. */
export function isCheckDue(): boolean {
  return isUnanswered || automations.entries().some(isAwaited);
}

function isAwaited(automation: Automation): boolean {
  return !isResting(automation) && automationIsDue(automation, now()) && !isSettled(automation);
}

/** The platform knows what is due on an account, for all its devices; a guest's device decides by itself. */
async function dueNow(): Promise<Automation[]> {
  isUnanswered = false;
  if (isGuest()) return automations.entries().filter(isAwaited);
  const due = await window.BexaroPlatform?.fetchDueAutomations().catch((error) => {
    isUnanswered = !isRefusal(error) && !isSignedOut(error);
  });
  if (!due) return [];
  await reportTurns();
  return [...due.filter((one) => !automationIsNew(one, now())), ...(await runElsewhere(due))];
}

/**
 * What should be due as well. Where another phone was faster by a moment, the one in use may be this, and says it too;
 * the rest was deleted, or is early by the platform's clock.
 */
async function runElsewhere(due: Automation[]): Promise<Automation[]> {
  const awaited = automations.entries().filter((one) => isAwaited(one) && !due.some(({ id }) => id === one.id));
  if (awaited.length === 0) return [];
  await automations.pull({ emptyCounts: true });
  const ranJustNow = ({ id, lastRunStatus, lastRunAt }: Automation) =>
    awaited.some((one) => one.id === id) && lastRunStatus === 'ok' && now() - Date.parse(lastRunAt ?? '') < JUST_NOW_MS;
  return automations.entries().filter(ranJustNow);
}

/** It had its turn on this phone. A daily automation has one each day, also while the app stays open over night. */
function isSettled(automation: Automation): boolean {
  const { id } = automation;
  const day = dayOf(automation);
  return failedTurns.has(id + day) || isTurnDone(id, day);
}

function dayOf({ kind }: Automation): string {
  return kind === 'once' ? '' : ammanDay(now());
}

/** An account's automations run by the platform's clock, whatever this phone's own says. */
function now(): number {
  return isGuest() ? Date.now() : sharedMoment();
}

/** Does what the automation is for. Gives why it failed. */
async function runAutomation(automation: Automation, sameAccount: () => boolean): Promise<string | undefined> {
  const { action } = automation;
  const platform = window.BexaroPlatform;
  try {
    if (action === 'chat_reminder') say(reminderText(automation));
    else if (!platform) return 'no-platform';
    else if (action === 'refresh_guide') await platform.fetchGuide();
    else if (action === 'morning_summary') {
      const summary = await platform.fetchMorningSummary();
      if (!summary) return 'failed';
      if (sameAccount()) say(formatMorningSummaryText(summary));
    } else return 'unknown-action';
    return undefined;
  } catch (error) {
    return failureText(error) || 'failed';
  }
}

/** One for a day that has passed names it, or it would read like today's. */
function reminderText({ kind, note, runAt }: Automation): string {
  const text = `${t('automationActionReminder')}: ${note}`;
  const [day = ''] = ammanClock(runAt).split(' ');
  return kind === 'once' && day !== ammanDay(now()) ? `${text} — ${displayDate(day)}` : text;
}

function say(text: string): void {
  appendMessage(activeConversation() ?? newConversation(), 'bexaro', text, { unseen: true });
  save();
  renderChat();
  tellOfUnseen();
}

function noteRun(id: string, status: AutomationRun['status'], why: string): void {
  const at = new Date(now()).toISOString();
  const detail = cut(why, DETAIL_LENGTH);
  const known = automations.entries().find((automation) => automation.id === id);
  if (known) {
    Object.assign(known, { lastRunAt: at, lastRunStatus: status, lastRunDate: ammanDay(now()), lastRunDetail: detail });
    known.runs = [...known.runs, { at, status, detail }].slice(-RUNS_KEPT);
    automations.keepChanges();
  }
}

/** Of a failure the account hears once, or never; of what was done it has to hear. */
function tellAccount(id: string, day: string, failure: string | undefined): void {
  if (failure === undefined) noteTurnDone(id, day);
  else window.BexaroPlatform?.reportAutomationRun(id, 'failed', cut(failure, DETAIL_LENGTH)).catch(() => {});
}
