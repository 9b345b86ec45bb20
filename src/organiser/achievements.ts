import type { TaskAchievements } from '../platform/endpoints/tasks';
import { remoteSource } from '../shell/kit/account/remote-source';
import { t } from '../shell/kit/language';
import { currentScreen, redrawScreen } from '../shell/screens';
import { state } from '../store/live-state';
import { ownRecords } from '../store/owner';
import { isGuest } from '../store/roles';
import { isNumber } from '../util/number';
import { DAY_MS, utcDay } from '../util/time';

/** The account's own count, which knows what was done on other devices. */
export const achievements = remoteSource(
  () => (isGuest() ? undefined : window.BexaroPlatform?.fetchTaskAchievements()),
  () => currentScreen === 'tasks' && redrawScreen(),
);

export function achievementsText(): string {
  const { reply, failure } = achievements;
  const ofAccount = !isGuest() && !failure && isNumber(reply?.total) ? reply : undefined;
  const line = achievementsLine(ofAccount ?? localAchievements());
  return `${t('achTitle')} — ${line} · ${t(ofAccount ? 'achAccount' : 'achLocal')}`;
}

function achievementsLine({ done, total, doneToday, streakDays }: TaskAchievements): string {
  return t('achLine', { done, total, today: doneToday, streak: t('dayCount', { n: streakDays }) });
}

/** Counted from the device's own list, by UTC days as the platform does. */
export function localAchievements(): TaskAchievements & { today: string } {
  const today = utcDay();
  const tasks = ownRecords(state.tasks);
  const done = tasks.filter((task) => task.done);
  const days = new Set(done.map(({ doneAt }) => doneAt));
  return {
    total: tasks.length,
    done: done.length,
    doneToday: done.filter(({ doneAt }) => doneAt === today).length,
    streakDays: streakUpTo(Date.now(), days),
    today,
  };
}

/** The days in a row up to a moment, whose own day may still come. */
function streakUpTo(at: number, days: Set<unknown>): number {
  let last = days.has(utcDay(at)) ? at : at - DAY_MS;
  let length = 0;
  for (; days.has(utcDay(last)); last -= DAY_MS) length++;
  return length;
}
