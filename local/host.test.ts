/*
 * Checks how the host carries the app's requests: httpAsync gives its result not to the caller but
 * to a callback on window, together with the id of the request. The tests replace fetch, start a
 * request and then read the callback's last call, or the options that fetch received.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { host } from './host';

const answers = vi.fn();
/**
 * The limit of 50 ms lets the tests outlast it quickly.
 */
const request = { method: 'GET', headers: {}, body: null, timeoutMs: 50 };

beforeEach(() => {
  answers.mockReset();
  Object.assign(window, { BexaroPlatform: { __onHttpResult: answers } });
});

afterEach(() => {
  vi.restoreAllMocks();
  Reflect.deleteProperty(window, 'BexaroPlatform');
});

test('a request is answered once, with its text and its bytes', async () => {
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response('أهلًا', { status: 201, headers: { 'X-Kind': 'greeting' } }));
  host.httpAsync('h1', `${location.origin}/api/hello`, JSON.stringify(request));
  await vi.waitFor(() => expect(answers).toHaveBeenCalled());
  const [id, result] = answers.mock.lastCall ?? [];
  expect(id).toBe('h1');
  // Header names arrive in lower case. The body comes twice, as text and as Base64 of its UTF-8
  // bytes.
  expect(JSON.parse(result)).toMatchObject({
    status: 201,
    headers: { 'x-kind': 'greeting' },
    bodyText: 'أهلًا',
    bodyBase64: '2KPZh9mE2YvYpw==',
  });
  // Waits 100 ms, twice the limit, so that a timer left running would have given its second answer
  // by now.
  await new Promise((resolve) => setTimeout(resolve, 2 * request.timeoutMs));
  expect(answers).toHaveBeenCalledOnce();
});

test('a request that takes too long is given up and answered as one without an answer', async () => {
  // This fetch settles only when aborted, so an answer shows that the host has ended it; status 0
  // stands for no answer.
  vi.spyOn(window, 'fetch').mockImplementation(silence);
  host.httpAsync('h1', `${location.origin}/api/hello`, JSON.stringify(request));
  await vi.waitFor(() => expect(answers).toHaveBeenCalled());
  expect(JSON.parse(answers.mock.lastCall?.[1])).toMatchObject({ status: 0, bodyText: '' });
});

test('a stream is handed over while it still runs, and breaks when its time is over', async () => {
  vi.spyOn(window, 'fetch').mockImplementation(async (_, options) => {
    // Sends one chunk and never closes; only the abort ends it, and its reason becomes the
    // reader's error.
    const endless = new ReadableStream({
      start(controller) {
        controller.enqueue(new TextEncoder().encode('event: stage'));
        options?.signal?.addEventListener('abort', () => controller.error(options.signal?.reason));
      },
    });
    return new Response(endless, { headers: { 'Content-Type': 'text/event-stream' } });
  });
  host.httpAsync('h1', `${location.origin}/api/talk`, JSON.stringify({ ...request, stream: true }));
  // By default waitFor looks every 50 ms, which is the whole time limit; 5 ms gets hold of the
  // stream while it still runs.
  await vi.waitFor(() => expect(answers).toHaveBeenCalled(), { interval: 5 });
  // A streamed result is an object holding the live stream, not JSON text as in the other tests.
  const reader = answers.mock.lastCall?.[1].stream.getReader();
  expect(new TextDecoder().decode((await reader.read()).value)).toBe('event: stage');
  await expect(reader.read()).rejects.toThrow('timeout');
});

test('the session cookie goes to the platform only', async () => {
  const fetching = vi.spyOn(window, 'fetch').mockImplementation(silence);
  for (const origin of [location.origin, 'https://elsewhere.example']) {
    host.httpAsync('h1', `${origin}/api/hello`, JSON.stringify(request));
  }
  // Read without waiting, so fetch has to be called before httpAsync returns.
  expect(fetching.mock.calls.map(([, options]) => options?.credentials)).toEqual(['include', 'omit']);
});

/** A server that never answers. */
function silence(_: unknown, options?: RequestInit): Promise<Response> {
  // Like the real fetch, it rejects with the signal's reason; without an abort it stays pending
  // for good.
  return new Promise((_, reject) => {
    options?.signal?.addEventListener('abort', () => reject(options.signal?.reason));
  });
}

test('a package from elsewhere is refused, so that the app opens it in the browser', () => {
  expect(() => host.downloadAndInstallApk('https://example.com/app.apk')).toThrow();
});
