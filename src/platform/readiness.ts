import { isRecord } from '../util/record';
import { OAUTH_PROVIDERS } from './browser-sign-in';
import { JSON_HEADERS } from './request';
import { http } from './transport';

/** Whether the platform offers a way to sign in; "unknown" when it does not say, as while it sleeps. */
export type Readiness = 'available' | 'unavailable' | 'unknown';

const READINESS_CACHE_TTL_MS = 60000;
const CONFIG_TIMEOUT_MS = 8000;
/** Long enough for a sleeping platform to wake. */
const EXCHANGE_TIMEOUT_MS = 25000;

/** What the platform has said lately, by the way to sign in. */
const known = new Map<string, { readiness: Readiness; at: number }>();

export function clearReadinessCache(): void {
  known.clear();
}

/** Whether signing in with Facebook or GitHub is offered. */
export async function providerAvailable(provider: string): Promise<Readiness> {
  if (!OAUTH_PROVIDERS.some((offered) => offered === provider)) return 'unknown';
  return remembered(provider, async () => {
    const { status, data } = await http('/api/auth/config', { timeoutMs: CONFIG_TIMEOUT_MS });
    if (status === 200) return isRecord(data) && data[provider] === true ? 'available' : 'unavailable';
    return status === 404 ? 'unavailable' : 'unknown';
  });
}

/** Whether the platform can hand the session of a browser sign-in over to the app. */
export async function googleMobileReady(): Promise<Readiness> {
  const probe = () => remembered('exchange', probeExchange);
  const first = await probe();
  return first === 'unknown' ? probe() : first;
}

/** An empty code is nobody's: the platform refuses it, and nothing happens there. */
async function probeExchange(): Promise<Readiness> {
  const { status } = await http('/api/auth/mobile-exchange', {
    method: 'POST',
    headers: JSON_HEADERS,
    body: JSON.stringify({ code: '' }),
    timeoutMs: EXCHANGE_TIMEOUT_MS,
  });
  if (status === 401) return 'available';
  return status === 404 || status === 501 ? 'unavailable' : 'unknown';
}

async function remembered(way: string, ask: () => Promise<Readiness>): Promise<Readiness> {
  const last = known.get(way);
  if (last && Date.now() - last.at < READINESS_CACHE_TTL_MS) return last.readiness;
  const readiness = await ask().catch(() => 'unknown' as const);
  if (readiness !== 'unknown') known.set(way, { readiness, at: Date.now() });
  return readiness;
}
