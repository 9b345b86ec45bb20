import { isRecord } from './record';

/** They say nothing of the request itself: the session ran out, the platform was slow, or busy. */
const SAYS_NOTHING = [401, 408, 429];
const GONE = [404, 410];
const CONFLICT = 409;

/**
 * Whether the platform said no, so that nothing was done. After any other failure nobody knows what became of the
 * request: it drops nothing that waits on the phone, and is not told as a refusal.
 */
export function isRefusal(error: unknown): boolean {
  const status = statusOf(error);
  return status >= 400 && status < 500 && !SAYS_NOTHING.includes(status);
}

/** Whether the platform has the record no more. */
export function isGone(error: unknown): boolean {
  return GONE.includes(statusOf(error));
}

/** Whether the platform said no because another device has changed the record before, or deleted it. */
export function isOutdated(error: unknown): boolean {
  return isGone(error) || statusOf(error) === CONFLICT;
}

/** Whether the platform knows of no session, so that trying again is of no use before a sign-in. */
export function isSignedOut(error: unknown): boolean {
  return statusOf(error) === 401;
}

/** The same where somebody signs in, or asks who has: there a 401 is the answer. */
export function isRefusedSignIn(error: unknown): boolean {
  return isSignedOut(error) || isRefusal(error);
}

function statusOf(error: unknown): number {
  return isRecord(error) ? Number(error.status) : 0;
}
