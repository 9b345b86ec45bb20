import { type AnyRecord, parseJson, withoutGaps } from '../util/record';
import { errorTextOf, PlatformError, timedOut } from './platform-error';
import { bridgeHttp, type HostAnswer, type HostRequest, type HttpOptions, http, type Method } from './transport';

export const ME_TIMEOUT_MS = 20000;

const ASLEEP = 'المنصة في وضع السكون — أعد المحاولة بعد ~20 ثانية';

/**
 * Resolves with the reply's JSON, or with null when there is none; whoever names the reply's type takes the platform's
 * word for it. Rejects when the platform refuses or does not answer.
 */
export async function api<Reply>(path: string, options?: HttpOptions): Promise<Reply | null> {
  const { ok, status, data } = await http(path, options).catch((error: unknown) => {
    throw error instanceof PlatformError && error.timeout ? timedOut(ASLEEP) : error;
  });
  if (!ok) throw new PlatformError(errorTextOf(data) || `HTTP ${status}`, status);
  return withoutGaps(data) as Reply | null;
}

/** Sends a body as JSON; without one, none. */
export function jsonApi<Reply>(
  path: string,
  method: Method,
  body?: unknown,
  timeoutMs?: number,
): Promise<Reply | null> {
  return api(path, { method, headers: JSON_HEADERS, body: JSON.stringify(body), timeoutMs });
}

export function read<Reply>(path: string, timeoutMs = ME_TIMEOUT_MS): Promise<Reply | null> {
  return api(path, { timeoutMs });
}

export function remove<Reply>(path: string, timeoutMs = ME_TIMEOUT_MS): Promise<Reply | null> {
  return api(path, { method: 'DELETE', timeoutMs });
}

/** Reads the named list of a reply; a reply without it has none. */
export async function readList<Entry>(path: string, name: string, timeoutMs?: number): Promise<Entry[]> {
  const list = (await read<AnyRecord>(path, timeoutMs))?.[name];
  return Array.isArray(list) ? list : [];
}

/** Sends a record, an empty one when the caller has none. */
export function post<Reply>(path: string, body?: object | null, timeoutMs?: number): Promise<Reply | null> {
  return jsonApi(path, 'POST', body ?? {}, timeoutMs);
}

/** A `post` for which the platform may take as long as for a read. */
export function slowPost<Reply>(path: string, body?: object | null): Promise<Reply | null> {
  return post(path, body, ME_TIMEOUT_MS);
}

export function patch<Reply>(path: string, body?: object | null): Promise<Reply | null> {
  return jsonApi(path, 'PATCH', body ?? {});
}

export const JSON_HEADERS = { 'Content-Type': 'application/json' };

interface Refusals {
  /** Told when the platform gives no reason of its own. */
  failed: string;
  /** Told in place of the platform's reason when there is no session. */
  signedOut?: string;
}

/** The host app's raw answer to an accepted request; rejects with what the refusal means to the user. */
export async function hostRequest(
  url: string,
  request: HostRequest,
  timeoutMs: number,
  { failed, signedOut }: Refusals,
): Promise<HostAnswer> {
  const answer = await bridgeHttp(url, request, timeoutMs);
  if (answer.status === 200 || answer.status === 201) return answer;
  const reason = errorTextOf(parseJson(answer.bodyText)) || failed;
  throw new PlatformError((answer.status === 401 && signedOut) || reason, answer.status);
}
