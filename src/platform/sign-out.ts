import { noteSessionChange } from '../store/account';
import { isGuest } from '../store/roles';
import { forgetStart } from './browser-sign-in';
import { clearV1Key } from './key-chat';
import { lastingMark } from './lasting-mark';
import { statusOf } from './platform-error';
import { jsonApi } from './request';
import { changeSession } from './session-changes';

/** A sign-out that the platform has not heard of: until it has, the host app's cookie still opens the session. */
const owed = lastingMark('bexaro.signOutOwed.v1');

interface SignedOut {
  ok: true;
  /** What was removed from the device; null when that failed. */
  wiped: Awaited<ReturnType<Window['BexaroStore']['signOutWipe']>> | null;
  platformUnreachable?: true;
}

/** Ends the session and removes what the device holds of it, also when the platform does not answer. Never rejects. */
export async function logout(): Promise<SignedOut> {
  owed.set();
  forgetStart();
  const heard = await changeSession(endSession).then(
    () => true,
    () => false,
  );
  noteSessionChange();
  const wiped = await wipeDevice();
  return heard ? { ok: true, wiped } : { ok: true, wiped, platformUnreachable: true };
}

/** At the start: a sign-out that the phone broke off empties the device before anybody sees the account. */
export function finishSignOut(): void {
  if (owed.since() && !isGuest()) void wipeDevice();
}

/** Repeats a sign-out that the platform has not heard of. Rejects while it still can't be told. */
export async function settleSignOut(): Promise<void> {
  if (!owed.since()) return;
  try {
    // A sign-in may have come first, and then there is nothing to repeat.
    await changeSession(async () => owed.since() && endSession());
  } catch (error) {
    if (owed.since()) throw error;
  }
}

/** A new session has taken the place of the one that was to end. */
export function forgetSignOut(): void {
  owed.clear();
}

async function endSession(): Promise<void> {
  try {
    await jsonApi('/api/auth/logout', 'POST', {});
  } catch (error) {
    // There was no session any more.
    if (statusOf(error) === 401) owed.clear();
    throw error;
  }
  owed.clear();
}

async function wipeDevice(): Promise<SignedOut['wiped']> {
  clearV1Key();
  try {
    return await window.BexaroStore.signOutWipe();
  } catch (error) {
    console.error(error);
    return null;
  }
}
