import { isOnAmmanTime } from '../../util/time';
import type { TextKey } from '../strings';
import { t, type Wording } from './language';

/*
 * Reminders come by Amman's clock. Where the phone's shows another time, each time of one says so.
 */

/** A time as its row shows it. */
export function byAmman(time: string): string {
  return time && !isOnAmmanTime() ? t('timeByAmman', { time }) : time;
}

/** The label of a field in which one is typed. */
export function wantedByAmman(label: TextKey): Wording {
  return () => (isOnAmmanTime() ? t(label) : t('labelByAmman', { label: t(label) }));
}
