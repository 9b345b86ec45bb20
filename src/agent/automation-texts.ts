import { t } from '../shell/kit/language';
import type { TextKey } from '../shell/strings';
import type { Automation, AutomationAction } from '../store/app-state';
import { displayAmmanMoment } from '../util/time';

export const AUTOMATION_ACTION_KEYS: Record<AutomationAction, TextKey> = {
  morning_summary: 'automationActionMorning',
  refresh_guide: 'automationActionGuide',
  chat_reminder: 'automationActionReminder',
};

/** What an automation does. */
export function automationLabel(action: string): string {
  return Object.hasOwn(AUTOMATION_ACTION_KEYS, action) ? t(AUTOMATION_ACTION_KEYS[action as AutomationAction]) : action;
}

export function automationDisplayName(automation: Automation): string {
  return `${automationLabel(automation.action)} ${timeOf(automation)}`;
}

/** What the user reads when one has been made. */
export function automationCreatedText(automation: Automation): string {
  return t('automationCreated', {
    name: automationDisplayName(automation),
    action: automationLabel(automation.action),
    time: timeOf(automation),
  });
}

function timeOf(automation: Automation): string {
  return automation.kind === 'once' ? displayAmmanMoment(automation.runAt) : automation.time;
}
