import { isTechErrText } from '../shell/kit/failure-text';
import { t } from '../shell/kit/language';
import type { MessageExtras } from '../store/app-state';
import { isRecord } from '../util/record';
import { isText, textOf } from '../util/text';
import { isTextOf } from './message-text';

/** Why a turn brought no reply, as far as it says so itself. */
export interface TurnFailure {
  status?: number;
  timeout?: boolean;
  code?: string | number;
  name?: string;
  message?: string;
  /** With status 401: the platform has not said that the session is over. */
  sessionUnknown?: boolean;
}

export function readFailure(failure: unknown): TurnFailure {
  if (isText(failure)) return { message: failure };
  return isRecord(failure) ? failure : {};
}

/** What the failure calls itself counts before the words that describe it. */
export function isUnreachable({ status, timeout, code, message, name, sessionUnknown }: TurnFailure): boolean {
  if (sessionUnknown) return true;
  // An answer came, whatever else the failure says.
  if (status === 401) return false;
  if (timeout === true || status === 0) return true;
  return !status && /timeout|Failed to fetch|network/i.test(textOf(code) || message || name || '');
}

/** No model could take the turn. Nothing that the platform does will change that. */
export function isWithoutRoute({ code }: TurnFailure): boolean {
  return code === 'ATTACHMENTS_NEED_PLATFORM' || code === 'NO_ROUTE_AVAILABLE';
}

/** What the user is told: a missing route in its own words, another failure with the platform's, where they can be read. */
export function refusalText(failure: TurnFailure): { text: string; extras: MessageExtras } {
  const { code, message } = failure;
  if (isWithoutRoute(failure)) {
    const usual = t(code === 'NO_ROUTE_AVAILABLE' ? 'engineFailed' : 'onDeviceAttachBlocked');
    return { text: message && message !== code ? message : usual, extras: {} };
  }
  const errorDetail = String(message || code || '').trim();
  const isReadable = errorDetail !== '' && !isTechErrText(errorDetail) && !isTextOf('engineFailed', errorDetail);
  return { text: t('engineFailed'), extras: isReadable ? { errorDetail } : {} };
}
