import { renderChat } from '../chat/conversation-view';
import { t } from '../shell/kit/language';
import { accountMark } from '../store/account';
import type { Automation, AutomationRun } from '../store/app-state';
import { automationIsDue } from '../store/automation-schedule';
import { activeConversation, appendMessage, newConversation } from '../store/conversations';
import { save } from '../store/persistence';
import { isGuest } from '../store/roles';
import { cut } from '../util/text';
import { ammanDay, nowIso } from '../util/time';
import { failureText } from './ask-platform';
import { automations } from './automations';
import { isTurnDone, noteTurnDone, reportTurns } from './done-turns';
import { formatMorningSummaryText } from './morning-summary';

const DETAIL_LENGTH = 300;
const RUNS_KEPT = 20;

interface Ran {
  id: string;
  status: AutomationRun['status'];
}

/** The turns that failed since the app started; until the next start nobody tries them again. */
const failedTurns = new Set<string>();
let isChecking = false;

/** Runs what is due, one after the other. Nothing runs while the app is closed, so this is called when it shows. */
export async function checkDueAutomations(): Promise<Ran[]> {
  if (isChecking) return [];
  isChecking = true;
  const sameAccount = accountMark();
  const ran: Ran[] = [];
  try {
    for (const automation of await dueNow()) {
      const { id } = automation;
      const day = dayOf(automation);
      if (!sameAccount()) break;
      if (failedTurns.has(id + day) || isTurnDone(id, day)) continue;
      const failure = await runAutomation(automation, sameAccount);
      if (!sameAccount()) break;
      const status = failure === undefined ? 'ok' : 'failed';
      if (failure !== undefined) failedTurns.add(id + day);
      noteRun(id, status, failure ?? '');
      if (!isGuest()) await tellAccount(id, day, failure);
      ran.push({ id, status });
    }
  } catch (error) {
    console.error(error);
  } finally {
    isChecking = false;
  }
  return ran;
}

/** The platform knows what is due on an account, for all its devices; a guest's device decides by itself. */
async function dueNow(): Promise<Automation[]> {
  if (isGuest()) return automations.entries().filter((one) => automationIsDue(one));
  await reportTurns();
  return (await window.BexaroPlatform?.fetchDueAutomations().catch(() => [])) ?? [];
}

/** A daily automation has a turn each day, also while the app stays open over night. */
function dayOf({ kind }: Automation): string {
  return kind === 'once' ? '' : ammanDay();
}

/** Does what the automation is for. Gives why it failed. */
async function runAutomation({ action, note }: Automation, sameAccount: () => boolean): Promise<string | undefined> {
  const platform = window.BexaroPlatform;
  try {
    if (action === 'chat_reminder') say(`${t('automationActionReminder')}: ${note}`);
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

function say(text: string): void {
  appendMessage(activeConversation() ?? newConversation(), 'bexaro', text);
  save();
  renderChat();
}

function noteRun(id: string, status: AutomationRun['status'], why: string): void {
  const at = nowIso();
  const detail = cut(why, DETAIL_LENGTH);
  const known = automations.entries().find((automation) => automation.id === id);
  if (known) {
    Object.assign(known, { lastRunAt: at, lastRunStatus: status, lastRunDate: ammanDay(), lastRunDetail: detail });
    known.runs = [...known.runs, { at, status, detail }].slice(-RUNS_KEPT);
    automations.keepChanges();
  }
}

/** Of a failure the account hears once, or never; of what was done it has to hear. */
async function tellAccount(id: string, day: string, failure: string | undefined): Promise<void> {
  if (failure === undefined) await noteTurnDone(id, day);
  else await window.BexaroPlatform?.reportAutomationRun(id, 'failed', cut(failure, DETAIL_LENGTH)).catch(() => {});
}
