import { wait } from '../util/async';
import { networkMark } from './network-loss';
import { messageOf } from './platform-error';
import { http } from './transport';

const HEALTH_TIMEOUT_MS = 30000;
const HEALTH_RETRY_ATTEMPTS = 3;
const FIRST_GAP_MS = 5000;
const LATER_GAP_MS = 10000;

export interface HealthResult {
  reachable: boolean;
  status: number;
  data?: unknown;
  /** Why no answer came. */
  error?: string;
}

export interface HealthRetryResult {
  reachable: boolean;
  status: number;
  data?: unknown;
  attempts: number;
  /** The platform slept when it was first asked. */
  wokeUp: boolean;
}

export async function health(): Promise<HealthResult> {
  const sameNetwork = networkMark();
  try {
    const { ok, status, data } = await http('/api/v1/health', { timeoutMs: HEALTH_TIMEOUT_MS });
    if (!sameNetwork()) return { reachable: false, status: 0, error: 'NETWORK_LOST' };
    return { reachable: ok, status, data };
  } catch (error) {
    return { reachable: false, status: 0, error: messageOf(error) };
  }
}

/** Asks until the platform is awake: it sleeps when nobody uses it, and needs about 20 seconds to wake. */
export async function healthWithRetry(attempts = 0): Promise<HealthRetryResult> {
  const most = attempts > 0 ? attempts : HEALTH_RETRY_ATTEMPTS;
  for (let attempt = 1; ; attempt++) {
    const { reachable, status, data } = await health();
    if (reachable) return { reachable, status, data, attempts: attempt, wokeUp: attempt > 1 };
    if (attempt >= most) return { reachable, status, attempts: attempt, wokeUp: false };
    await wait(attempt === 1 ? FIRST_GAP_MS : LATER_GAP_MS);
  }
}
