import { stateWritten } from '../store/persistence';
import { noteAnswerTime } from '../store/sync/clock';
import { isNumber } from '../util/number';
import { PLATFORM_ORIGIN } from '../util/platform-origin';
import { type AnyRecord, isRecord, parseJson } from '../util/record';
import { isText, textOf } from '../util/text';
import { nativeBridge } from './host-app';
import { unlessLeft } from './page-left';
import { PlatformError, timedOut } from './platform-error';

/** The origin before every path. */
export const PLATFORM_BASE_URL = PLATFORM_ORIGIN;

export const DEFAULT_TIMEOUT_MS = 10000;

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export interface HostRequest {
  method: Method;
  headers: Record<string, string>;
  body?: string | null;
  /** The bytes of a body that is no text. */
  bodyBase64?: string | null;
  /** The answer is an event stream. */
  stream?: boolean;
}

export interface HostAnswer {
  /** 0 when no answer came. */
  status: number;
  headers: AnyRecord;
  bodyText: string;
  bodyBase64?: string;
  /** An event stream that a host hands over while it still arrives, in place of the text. */
  stream?: ReadableStream<Uint8Array>;
}

export interface HttpOptions extends Partial<Omit<HostRequest, 'stream'>> {
  timeoutMs?: number;
}

export interface PlatformHttpResult {
  /** The status lies between 200 and 299. */
  ok: boolean;
  status: number;
  /** The parsed body; null when it is empty or no JSON. */
  data: unknown;
  text: string;
  headers: AnyRecord;
}

/** One request to the platform. Resolves with every answer, a refusal too; rejects only when none came. */
export async function http(path: string, options: HttpOptions = {}): Promise<PlatformHttpResult> {
  const { method = 'GET', headers = {}, body, bodyBase64, timeoutMs } = options;
  const request = { method, headers, body: body || null, bodyBase64: bodyBase64 ?? null };
  const send = nativeBridge() ? bridgeHttp : webHttp;
  await stateWritten();
  const answer = await send(PLATFORM_BASE_URL + path, request, timeoutMs);
  return {
    ok: answer.status >= 200 && answer.status <= 299,
    status: answer.status,
    data: parseJson(answer.bodyText) ?? null,
    text: answer.bodyText,
    headers: answer.headers,
  };
}

/** One request through the host app, which alone holds the session cookie, for callers that read the raw answer. */
export async function bridgeHttp(url: string, request: HostRequest, timeoutMs?: number): Promise<HostAnswer> {
  const host = nativeBridge();
  if (!host) throw new PlatformError('NO_NATIVE_TRANSPORT');
  await stateWritten();
  const limit = timeLimit(timeoutMs);
  const text = requestText({ ...request, timeoutMs: limit });
  const askedAt = Date.now();
  const answer = host.httpAsync
    ? await pendingAnswer((id) => host.httpAsync?.(id, url, text), limit)
    : host.http(url, text);
  const read = readAnswer(answer);
  if (!read.status) await unlessLeft();
  noteTime(read, askedAt);
  return read;
}

/** Every answer tells the platform's time. */
function noteTime({ headers }: HostAnswer, askedAt: number): void {
  noteAnswerTime(headers.date ?? headers.Date, askedAt, Date.now());
}

/** Called by the host app with the answer to one request. One that comes too late, or twice, finds nobody waiting. */
export function __onHttpResult(id: string, answer: unknown): void {
  pending.get(id)?.(answer);
}

export function contentTypeOf({ headers }: HostAnswer): string {
  return textOf(headers['content-type'] ?? headers['Content-Type']);
}

/** The requests that wait for the host app. Whatever settles one removes it, so nothing settles it again. */
const pending = new Map<string, (answer: unknown) => void>();
let requestNumber = 0;

function pendingAnswer(send: (id: string) => void, limit: number): Promise<unknown> {
  const id = `h${++requestNumber}-${Date.now()}`;
  return new Promise((resolve, reject) => {
    const settle = (finish: () => void) => {
      clearTimeout(timer);
      if (pending.delete(id)) finish();
    };
    const timer = setTimeout(() => settle(() => reject(timedOut())), limit);
    pending.set(id, (answer) => settle(() => resolve(answer)));
    try {
      send(id);
    } catch (error) {
      settle(() => reject(error));
    }
  });
}

/** Bytes in Base64 need no escaping: the many megabytes of a film are joined to the rest, not gone through once more. */
function requestText(request: HostRequest & { timeoutMs: number }): string {
  const { bodyBase64 } = request;
  if (!bodyBase64) return JSON.stringify(request);
  return JSON.stringify({ ...request, bodyBase64: '' }).replace(
    '"bodyBase64":""',
    () => `"bodyBase64":"${bodyBase64}"`,
  );
}

function readAnswer(answer: unknown): HostAnswer {
  const read = isText(answer) ? parseJson(answer) : answer;
  const { status, headers, bodyText, bodyBase64, stream } = isRecord(read) ? read : {};
  return {
    status: isNumber(status) ? status : 0,
    headers: isRecord(headers) ? headers : {},
    bodyText: textOf(bodyText),
    bodyBase64: textOf(bodyBase64),
    stream: stream instanceof ReadableStream ? stream : undefined,
  };
}

async function webHttp(url: string, request: HostRequest, timeoutMs?: number): Promise<HostAnswer> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), timeLimit(timeoutMs));
  const { method, headers, body } = request;
  const askedAt = Date.now();
  try {
    const answer = await fetch(url, { method, headers, body, credentials: 'include', signal: abort.signal });
    const read = { status: answer.status, headers: Object.fromEntries(answer.headers), bodyText: await answer.text() };
    noteTime(read, askedAt);
    return read;
  } catch (error) {
    await unlessLeft();
    throw abort.signal.aborted ? timedOut() : error;
  } finally {
    clearTimeout(timer);
  }
}

function timeLimit(timeoutMs = 0): number {
  return timeoutMs > 0 ? timeoutMs : DEFAULT_TIMEOUT_MS;
}
