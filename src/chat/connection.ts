import { sessionOutcome } from '../platform/boot-check';
import { notePlatformBack } from '../shell/kit/account/platform-back';
import { triedAgain } from '../shell/kit/account/tried-again';
import { t } from '../shell/kit/language';
import { FAILURE_MS } from '../shell/kit/toast';
import { onRedraw } from '../shell/redraw';
import type { TextKey } from '../shell/strings';
import { toastDoor } from '../shell/toast-door';
import { listeners } from '../util/listeners';

export type ConnectionState = 'connecting' | 'preparing' | 'online' | 'offline';

const TEXTS: Record<ConnectionState, TextKey> = {
  connecting: 'connConnecting',
  preparing: 'connPreparing',
  online: 'online',
  offline: 'connOffline',
};

let connState: ConnectionState | undefined;

const stillOffline = listeners();
/** Runs as long as the platform could not be reached, again and again: it may be back. */
export const onStillOffline = stillOffline.add;
const settle = triedAgain(stillOffline.tell);

/** Empty before the first word of it. */
export function connectionState(): ConnectionState | '' {
  return connState ?? '';
}

/** Tells beside the assistant's name whether the platform can be reached. */
export function setConnState(state: ConnectionState): void {
  const isBack = state === 'online' && connState !== 'online';
  connState = state;
  if (state === 'offline' || state === 'online') settle(state === 'online');
  drawBadge();
  if (isBack) notePlatformBack();
}

function drawBadge(): void {
  const badge = document.getElementById('connBadge');
  if (!badge || !connState) return;
  // The state may come from outside.
  const text = t(Object.hasOwn(TEXTS, connState) ? TEXTS[connState] : 'online');
  badge.hidden = false;
  // Written again, it would be said again, after every reply.
  if (badge.textContent !== text) badge.textContent = text;
  badge.className = `conn-badge st-${connState}`;
}

onRedraw(drawBadge);

/** What the platform client's session check gives. */
interface SessionCheck {
  me?: { ok: boolean; reason?: string } | null;
  health?: { reachable: boolean };
}

/**
 * Asks the platform whether it can be reached and who is signed in; nothing to wait for without the client. What is
 * checked by itself stays as it reads until the answer is there.
 */
export async function recheckConnection({ quietly = false } = {}): Promise<SessionCheck | undefined> {
  if (!quietly) setConnState('connecting');
  try {
    const answer = await window.BexaroPlatform?.refreshSessionAsync();
    // The host app checks at the start too, and often gets in first.
    const check: SessionCheck | undefined = answer?.alreadyRunning ? await sessionOutcome() : answer;
    setConnState(check?.health?.reachable ? 'online' : 'offline');
    return check;
  } catch {
    setConnState('offline');
    return undefined;
  }
}

/** Somebody was signed in before the check, and the platform no longer knows the session. */
export function noteSessionRestoreFailure(check: SessionCheck | undefined, wasSignedIn: boolean): void {
  if (!wasSignedIn || check?.me?.ok !== false || check.me.reason !== 'NOT_SIGNED_IN') return;
  // Who only finds the way to sign out loses what stands on the device alone.
  toastDoor(t('sessionRestoreFailed'), t('login'), 'login', {}, FAILURE_MS);
}
