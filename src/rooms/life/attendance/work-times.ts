import { html, nothing } from 'lit-html';
import type { Refused } from '../../../shell/kit/form-fields';
import { mixedText } from '../../../shell/kit/mixed-text';

interface WorkTimes {
  checkIn?: string | undefined;
  checkOut?: string | undefined;
}

/** What is wrong with the times of a day, if anything is. */
export function timesRefusal({ checkIn, checkOut }: WorkTimes): Refused<'checkIn' | 'checkOut'> | undefined {
  if (!checkIn && !checkOut) return { refused: 'checkIn', wrong: 'attRecNoTime' };
  return checkIn && checkOut && checkOut < checkIn ? { refused: 'checkOut', wrong: 'attRecBadOut' } : undefined;
}

/** A day, or a name, with the times that are known of it. */
export function withTimes(start: unknown, { checkIn, checkOut }: WorkTimes) {
  return html`${start}${checkIn ? html` · ${mixedText(checkIn)}` : nothing}${
    checkOut ? html` — ${mixedText(checkOut)}` : nothing
  }`;
}
