import { accountMark } from '../store/account';
import { deviceList } from '../store/device-list';
import { owned } from '../store/owner';
import { defineBareRecord } from '../store/records/define';
import { flag, text } from '../store/records/fields';
import { sharedMoment } from '../store/sync/clock';
import { isRefusal } from '../util/refusal';
import { ammanDay } from '../util/time';

const whole = text(Number.POSITIVE_INFINITY);

/**
 * The turns that this phone has carried out for an account. They stand apart from the automations, which each pull
 * replaces: the platform goes on calling one due until it has heard of its run.
 */
const turns = deviceList(
  'bexaro.automation-turns.v1',
  defineBareRecord({
    id: whole,
    /** Its day in Amman; none for one that runs once. */
    day: whole,
    isReported: flag,
  }),
);

export function isTurnDone(id: string, day: string): boolean {
  return turns.own().some((turn) => turn.id === id && turn.day === day);
}

export function noteTurnDone(id: string, day: string): void {
  turns.replace((all) => [...all, owned({ id, day, isReported: false })]);
}

/** Tells the account of what it has not heard yet. Of another day it hears nothing: that would count as today's run. */
export async function reportTurns(): Promise<void> {
  const sameAccount = accountMark();
  const today = ammanDay(sharedMoment());
  const isOver = ({ day }: { day: string }) => day !== '' && day !== today;
  if (turns.all().some(isOver)) turns.replace((all) => all.filter((turn) => !isOver(turn)));
  for (const turn of turns.own().filter(({ isReported }) => !isReported)) {
    if (!sameAccount()) return;
    try {
      await window.BexaroPlatform?.reportAutomationRun(turn.id, 'ok', '');
    } catch (error) {
      if (!isRefusal(error)) continue;
    }
    turn.isReported = true;
    turns.save();
  }
}
