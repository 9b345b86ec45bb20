/*
 * Checks what callers of `api` and `jsonApi` get for refusals, silence, unreadable answers and
 * different bodies. The shared cases run twice, once through a fake host app and once through a
 * stubbed `fetch`, so both roads must give the same result. The tests after them set up a single
 * road to check what is peculiar to it. Time is faked throughout, so a timeout passes only when
 * the clock is moved.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { type Answer, fakeHost, resultOf, SILENCE } from './fake-host';
import { api, jsonApi } from './request';

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  // A timer left over means that a settled request did not clear up after itself; the count has to
  // be read while the timers are still fake.
  expect(vi.getTimerCount()).toBe(0);
  vi.unstubAllGlobals();
  vi.useRealTimers();
  delete window.BexaroNative;
});

const roads = [
  ['the host app', (answer: Answer | Promise<Answer>) => fakeHost({ 'GET /x': [answer] })],
  ['the web view', answerFetch],
] as const;

describe.each(roads)('through %s', (_, answerWith) => {
  test.each([
    ['a refusal with a reason', { status: 404, body: { error: 'غير موجود' } }, 'غير موجود', 404, false],
    ['a refusal by something before the platform', { status: 502, body: '<html>' }, 'HTTP 502', 502, false],
    ['an answer that does not end in time', SILENCE, 'المنصة في وضع السكون — أعد المحاولة بعد ~20 ثانية', 0, true],
  ])('%s fails', async (_, answer, message, status, timeout) => {
    answerWith(answer);
    // The expectation is attached before the clock moves, so the rejection already has a handler
    // when the timeout fires.
    const failure = expect(api('/x')).rejects.toMatchObject({ message, status, timeout });
    await vi.advanceTimersByTimeAsync(10000);
    await failure;
  });

  test('what breaks off because the page is left has not failed, unless the page shows again', async () => {
    answerWith(0);
    window.dispatchEvent(new Event('beforeunload'));
    const failed = vi.fn();
    api('/x').catch(failed);
    await vi.advanceTimersByTimeAsync(20);
    window.dispatchEvent(new Event('pagehide'));
    await vi.advanceTimersByTimeAsync(1000);
    expect(failed).not.toHaveBeenCalled();
    window.dispatchEvent(new Event('pageshow'));
    await vi.advanceTimersByTimeAsync(1);
    expect(failed).toHaveBeenCalled();
  });

  test('an accepted request gives the JSON of its reply without gaps in its lists, or null', async () => {
    // A null drops out of a list, also of a nested one, but stays as the value of a field: `rows`
    // shrinks to one entry while `none` keeps its null.
    answerWith({ body: { id: 7, rows: [null, { texts: ['نعم', null], none: null }] } });
    expect(await api('/x')).toEqual({ id: 7, rows: [{ texts: ['نعم'], none: null }] });
    answerWith(204);
    expect(await api('/x')).toBeNull();
  });
});

test('whatever comes first settles a host request, and nothing after it does harm', async () => {
  const ids: string[] = [];
  window.BexaroNative = { http: () => '', httpAsync: (id) => ids.push(id) };
  const answer = (index: number, body: unknown) =>
    window.BexaroPlatform?.__onHttpResult(ids[index] ?? '', resultOf({ body }));

  const late = expect(api('/late')).rejects.toMatchObject({ timeout: true });
  await vi.advanceTimersByTimeAsync(10000);
  await late;
  answer(0, 'too late');

  const twice = api('/twice');
  // `ids[0]` belongs to `/late`; without this wait there may be no second id yet to answer.
  await vi.waitUntil(() => ids[1]);
  answer(1, { reply: 'first' });
  answer(1, { reply: 'second' });
  expect(await twice).toEqual({ reply: 'first' });

  const broken = new Error('the host app is broken');
  window.BexaroNative.httpAsync = () => {
    throw broken;
  };
  await expect(api('/broken')).rejects.toBe(broken);
});

test('a host answer that cannot be read counts as none', async () => {
  window.BexaroNative = { http: () => 'no JSON' };
  await expect(api('/x')).rejects.toMatchObject({ message: 'HTTP 0', status: 0 });
});

test('a host app without its blocking operation counts as absent', async () => {
  const httpAsync = vi.fn();
  window.BexaroNative = { httpAsync };
  answerFetch({ body: { from: 'web view' } });
  expect(await api('/x')).toEqual({ from: 'web view' });
  expect(httpAsync).not.toHaveBeenCalled();
});

test.each([
  ['no body', undefined, null],
  ['the JSON value null', null, 'null'],
  ['a record', { done: false }, '{"done":false}'],
])('%s goes out as such', async (_, body, text) => {
  const sent = fakeHost({ 'DELETE /x': [200] });
  // `JSON.stringify(undefined)` gives undefined, so no body goes out, while null becomes the text
  // `null`. No timeout is passed here, which leaves the default of 10000.
  await jsonApi('/x', 'DELETE', body);
  expect(sent).toMatchObject([{ body: text, timeoutMs: 10000 }]);
});

/** Answers the web view's requests; of an answer that never comes, the head arrives all the same. */
function answerFetch(answer: Answer | Promise<Answer>): void {
  vi.stubGlobal('fetch', async (_: string, { signal }: { signal: AbortSignal }) => {
    if (answer instanceof Promise) {
      // The body stays open until the request's signal aborts it; what the promise might resolve
      // to is not used.
      const start = (body: ReadableStreamDefaultController) =>
        signal.addEventListener('abort', () => body.error(signal.reason));
      return new Response(new ReadableStream({ start }));
    }
    const { status, bodyText } = JSON.parse(String(resultOf(answer)));
    if (!status) throw new TypeError('Failed to fetch');
    // A 204 may not carry a body, and even an empty string counts as one, so `Response` would
    // throw without the null.
    return new Response(bodyText || null, { status });
  });
}
