import { nowIso, parseDay } from '../../util/time';
import type { TextKey } from '../strings';

/** What the platform takes as an account's name, e-mail and birth date. */

const PROFILE_NAME_MAX = 100;
const PROFILE_EMAIL_RE = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
const EARLIEST_BIRTH = '1900-01-01';

/** The text that says what is wrong with a name, or null. */
export function validateProfileName(name: string): TextKey | null {
  const { length } = name.trim();
  if (length === 0) return 'nameEmpty';
  return length > PROFILE_NAME_MAX ? 'nameTooLong' : null;
}

/** The text that says what is wrong with an e-mail, or null. */
export function validateProfileEmail(email: string): TextKey | null {
  return PROFILE_EMAIL_RE.test(email.trim()) ? null : 'emailInvalid';
}

/** Whether a text is a real day as YYYY-MM-DD that somebody alive may be born on. */
export function validBirthDate(value: string): boolean {
  const day = value.trim();
  const today = nowIso().slice(0, EARLIEST_BIRTH.length);
  return parseDay(day) !== undefined && day >= EARLIEST_BIRTH && day <= today;
}
