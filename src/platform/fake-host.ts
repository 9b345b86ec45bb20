import { vi } from 'vitest';
import './index';

/** An answer of the platform: a status, or more of it. */
export type Answer =
  | number
  | {
      status?: number;
      body?: unknown;
      /** In Base64, of the given type. */
      bytes?: string;
      type?: string;
      stream?: ReadableStream<Uint8Array>;
    };

/** Leaves a request without an answer. */
export const SILENCE = new Promise<Answer>(() => {});

/** An answer that the test gives when it likes. */
export function lateAnswer() {
  let resolve = (_: Answer) => {};
  const promise = new Promise<Answer>((settle) => {
    resolve = settle;
  });
  return { promise, resolve };
}

interface Sent {
  /** Method and path. */
  to: string;
  headers: Record<string, string>;
  /** The text; bytes are given in Base64. */
  body: string | null;
  timeoutMs: number;
}

/**
 * Puts a host app into the page, for tests. It gives each address its answers in turn, the last one again and again, and
 * lists what it was asked.
 */
export function fakeHost(answers: Record<string, (Answer | Promise<Answer>)[]>): Sent[] {
  const sent: Sent[] = [];
  const httpAsync = async (id: string, url: string, request: string) => {
    const { method, headers, body, bodyBase64, timeoutMs } = JSON.parse(request);
    const to = `${method} ${url.slice(location.origin.length)}`;
    const turn = sent.filter((earlier) => earlier.to === to).length;
    sent.push({ to, headers, body: body ?? bodyBase64, timeoutMs });
    const own = answers[to] ?? [404];
    const answer = await (own[turn] ?? own.at(-1) ?? 404);
    window.BexaroPlatform?.__onHttpResult(id, resultOf(answer));
  };
  window.BexaroNative = { http: () => '', httpAsync };
  return sent;
}

/** Puts the app shell's side into the page, and returns its operations as spies. */
export function fakeBridge() {
  const bridge = { setRole: vi.fn(), setPlatformOnline: vi.fn() };
  Object.assign(window, { BexaroBridge: bridge });
  return bridge;
}

export function resultOf(answer: Answer): unknown {
  const given = typeof answer === 'number' ? { status: answer } : answer;
  const { status = 200, body = '', bytes, type, stream } = given;
  if (stream) return { status, headers: { 'content-type': 'text/event-stream' }, stream };
  const bodyText = typeof body === 'string' ? body : JSON.stringify(body);
  return JSON.stringify({ status, headers: { 'Content-Type': type }, bodyText, bodyBase64: bytes });
}
