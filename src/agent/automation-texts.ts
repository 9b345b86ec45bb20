import { byAmman } from '../shell/kit/by-amman';
import { t } from '../shell/kit/language';
import type { TextKey } from '../shell/strings';
import type { Automation, AutomationAction } from '../store/app-state';
import { ammanClock, displayAmmanMoment } from '../util/time';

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

/** The hour of one as people say it, so that who meant the evening sees that it comes in the morning. */
export function automationHourText({ time, runAt }: Automation): string {
  const [hour, minutes] = (time || ammanClock(runAt).slice(-5)).split(':');
  const { am, pm } = eitherHalf(`${Number(hour) % 12 || 12}:${minutes}`);
  return t(time ? 'automationHourDaily' : 'automationHour', { time: byAmman(Number(hour) < 12 ? am : pm) });
}

/** The two hours that "8:00" may mean. */
export function eitherHalf(time: string): { am: string; pm: string } {
  return { am: t('hourBeforeNoon', { time }), pm: t('hourAfterNoon', { time }) };
}

function timeOf(automation: Automation): string {
  return automation.kind === 'once' ? displayAmmanMoment(automation.runAt) : automation.time;
}
