import { sessionMark } from '../store/account';
import { stateLoaded } from '../store/persistence';
import { wait } from '../util/async';
import { health } from './health';
import { statusOf } from './platform-error';
import { refreshSession, type SessionRefreshResult } from './renewal';
import { readSession } from './session';

const MAX_ATTEMPTS = 5;
const RETRY_GAP_MS = 8000;

export type BootSessionResult = { alreadyRunning: true } | SessionOutcome;

interface SessionOutcome {
  alreadyRunning?: undefined;
  me: SessionCheck;
  health: { reachable: boolean };
}

interface SessionCheck {
  checked: true;
  ok: boolean;
  attempts: number;
  reason?: 'NOT_SIGNED_IN' | 'PLATFORM_UNREACHABLE';
  refreshAttempted?: boolean;
  /** Why the renewal failed. */
  refreshReason?: string;
}

let running: Promise<SessionOutcome> | undefined;

/** Learns who is signed in and whether the platform answers, and tells the app both. Never rejects. */
export async function refreshSessionAsync(): Promise<BootSessionResult> {
  return running ? { alreadyRunning: true } : sessionOutcome();
}

/** The outcome of the check that runs, whoever began it, and of a new one when none does. */
export function sessionOutcome(): Promise<SessionOutcome> {
  // The host app asks as soon as the page is there, and the answer belongs into the stored state.
  running ??= stateLoaded.then(checkAll).finally(() => {
    running = undefined;
  });
  return running;
}

async function checkAll(): Promise<SessionOutcome> {
  for (;;) {
    const sameSession = sessionMark();
    const session = await checkSession();
    const platform = session.reason === 'PLATFORM_UNREACHABLE' ? { reachable: false } : await health();
    // Who signed in meanwhile was told that a check is running already, and still waits for the account's name.
    if (!sameSession()) continue;
    pushOnline(platform.reachable);
    return { me: session, health: platform };
  }
}

async function checkSession(): Promise<SessionCheck> {
  let refresh: SessionRefreshResult | undefined;
  for (let attempts = 1; ; attempts++) {
    try {
      await readSession();
      return { checked: true, ok: true, attempts };
    } catch (error) {
      const status = statusOf(error);
      if (status === 0 && attempts < MAX_ATTEMPTS) {
        // A sleeping platform needs some time to wake.
        await wait(RETRY_GAP_MS);
        continue;
      }
      if (status === 401 && !refresh) {
        refresh = await refreshSession();
        if (refresh.ok) continue;
      }
      return {
        checked: true,
        ok: false,
        attempts,
        reason: status === 401 ? 'NOT_SIGNED_IN' : 'PLATFORM_UNREACHABLE',
        refreshAttempted: refresh !== undefined,
        refreshReason: refresh?.ok === false ? refresh.reason : undefined,
      };
    }
  }
}

function pushOnline(online: boolean): void {
  try {
    window.BexaroBridge?.setPlatformOnline(online);
  } catch (fault) {
    console.error(fault);
  }
}
