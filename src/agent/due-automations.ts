import { renderChat } from '../chat/conversation-view';
import { syncQuietly } from '../chat/quiet-sync';
import type { Came } from '../shell/kit/account/tried-again';
import { t } from '../shell/kit/language';
import { accountMark } from '../store/account';
import type { Automation, AutomationRun, ChatMessage } from '../store/app-state';
import { automationIsDue, automationIsNew, automationTurnAt } from '../store/automation-schedule';
import { activeConversation, appendMessage, newConversation, openConversations } from '../store/conversations';
import { save } from '../store/persistence';
import { isGuest } from '../store/roles';
import { sharedMoment } from '../store/sync/clock';
import { momentOf } from '../store/sync/sync-identity';
import { uuidOf } from '../util/id';
import { isSignedOut } from '../util/refusal';
import { cut } from '../util/text';
import { ammanClock, ammanDay, displayDate, HOUR_MS, MINUTE_MS } from '../util/time';
import { failureText } from './ask-platform';
import { automations, isResting } from './automations';
import { isTurnDone, noteTurnDone, reportTurns } from './done-turns';
import { formatMorningSummaryText } from './morning-summary';
import { tellOfUnseen } from './unseen-reminders';

const DETAIL_LENGTH = 300;
const RUNS_KEPT = 20;
/** What another phone has run longer ago is no news any more. */
const NEWS_MS = 5 * MINUTE_MS;

interface Ran {
  id: string;
  status: AutomationRun['status'];
}

/** The turns that failed since the app started; until the next start nobody tries them again. */
const failedTurns = new Set<string>();
/** The turns that the platform did not call due an hour after their time. It has reasons of its own. */
const passedOver = new Set<string>();
let isChecking = false;
/** What became of the last check. */
let came: Came = true;
/** Since when somebody may have the phone in hand. */
let inViewSince = Date.now();
document.addEventListener('visibilitychange', () => {
  if (!document.hidden) inViewSince = Date.now();
});

/** Runs what is due, one after the other. Nothing runs while the app is closed, so this is called when it shows. */
export async function checkDueAutomations(): Promise<Ran[]> {
  if (isChecking) return [];
  isChecking = true;
  const sameAccount = accountMark();
  const ran: Ran[] = [];
  try {
    for await (const automation of dueNow()) {
      if (!sameAccount()) break;
      if (isSettled(automation)) continue;
      const { id } = automation;
      const day = dayOf(automation);
      const failure = await runAutomation(automation, sameAccount);
      if (!sameAccount()) break;
      const status = failure === undefined ? 'ok' : 'failed';
      noteRun(id, status, failure ?? '');
      if (failure !== undefined) failedTurns.add(turnOf(automation));
      if (!isGuest()) tellAccount(id, day, failure);
      ran.push({ id, status });
    }
    if (isGuest() || !came) return ran;
    // The account's other phones will find in the conversation what is not due there any more.
    if (ran.length > 0) void syncQuietly();
    await reportTurns();
  } catch (error) {
    console.error(error);
  } finally {
    isChecking = false;
  }
  return ran;
}

/** Whether the last check got no answer, or something is due by what this phone knows and has not run here. */
export function isCheckDue(): boolean {
  if (!came) return came === false;
  return automations.entries().some((one) => isAwaited(one) && !passedOver.has(turnOf(one)));
}

function isAwaited(automation: Automation): boolean {
  return !isResting(automation) && automationIsDue(automation, now()) && !isSettled(automation);
}

/** The platform knows what is due on an account, for all its devices; a guest's device decides by itself. */
async function* dueNow(): AsyncGenerator<Automation> {
  came = true;
  if (isGuest()) {
    yield* automations.entries().filter(isAwaited);
    return;
  }
  const due = await window.BexaroPlatform?.fetchDueAutomations().catch((error) => {
    // A platform that is just being renewed may say no for a moment. Only who has no session has nothing to wait for.
    came = isSignedOut(error) ? undefined : false;
  });
  if (!due) return;
  yield* due.filter((one) => !automationIsNew(one, now()));
  yield* await runElsewhere(due);
}

/**
 * What should be due as well. Where another phone was faster by a moment, the one in use may be this, and says it too; the
 * rest was deleted, or is early by the platform's clock.
 */
async function runElsewhere(due: Automation[]): Promise<Automation[]> {
  const awaited = automations.entries().filter((one) => isAwaited(one) && !due.some(({ id }) => id === one.id));
  if (awaited.length === 0) return [];
  const cameInView = awaited.filter((one) => turnAt(one) > sharedMoment(inViewSince)).map(({ id }) => id);
  await automations.pull();
  const isNews = ({ lastRunAt }: Automation) => now() - Date.parse(lastRunAt ?? '') < NEWS_MS;
  const ran = automations
    .entries()
    .filter((one) => cameInView.includes(one.id) && one.lastRunStatus === 'ok' && isNews(one));
  for (const one of awaited) if (now() - turnAt(one) > HOUR_MS) passedOver.add(turnOf(one));
  // It may stand in the conversation by now.
  if (ran.length > 0) await syncQuietly();
  return ran;
}

/** It had its turn on this phone. A daily automation has one each day, also while the app stays open over night. */
function isSettled(automation: Automation): boolean {
  return failedTurns.has(turnOf(automation)) || isTurnDone(automation.id, dayOf(automation));
}

function turnOf(automation: Automation): string {
  return automation.id + dayOf(automation);
}

function turnAt(automation: Automation): number {
  return automationTurnAt(automation, now());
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
    if (action === 'chat_reminder') say(automation, reminderText(automation));
    else if (!platform) return 'no-platform';
    else if (action === 'refresh_guide') await platform.fetchGuide();
    else if (action === 'morning_summary') {
      const summary = await platform.fetchMorningSummary();
      if (!summary) return 'failed';
      if (sameAccount()) say(automation, formatMorningSummaryText(summary));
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

/** What another phone, or another automation, has said in its place is told of here, but not said again. */
function say(automation: Automation, text: string): void {
  const messages = openConversations().flatMap((conversation) => conversation.messages);
  const turn = turnAt(automation);
  const answersNothing = { unseen: true, requestId: '' };
  // Two phones that lie open say it in the same second: it is one message on both, also where a summary has changed since.
  const clientId = uuidOf(`${automation.id} ${turn}`);
  const isSame = (one: ChatMessage) => one.text === text && momentOf(one.createdAt) >= turn;
  const said = messages.find((one) => one.role === 'bexaro' && (one.clientId === clientId || isSame(one)));
  if (said) Object.assign(said, answersNothing);
  else appendMessage(activeConversation() ?? newConversation(), 'bexaro', text, { ...answersNothing, clientId });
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
