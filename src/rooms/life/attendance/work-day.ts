import type { AttendanceRecord } from '../../../platform/endpoints/attendance';
import { NIGHT_ENDS } from '../../../util/time';

const MORNING = '05:00';

/**
 * Whether times that are noted for today belong to the day before. Who leaves after midnight ends the day on which they
 * came, and who notes an hour at night that has yet to come writes up the day that has just ended.
 */
export function isOfDayBefore(
  { checkIn, checkOut = '' }: Pick<AttendanceRecord, 'checkIn' | 'checkOut'>,
  now: string,
  exitsUntil = NIGHT_ENDS,
): boolean {
  const isWrittenUp = now < NIGHT_ENDS && (checkIn || checkOut) >= MORNING;
  return isWrittenUp || (!checkIn && checkOut < exitsUntil);
}
