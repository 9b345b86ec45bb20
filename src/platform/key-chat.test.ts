/*
 * Checks where the key of the text-only chat is kept, when it is sent, and how refusals are told.
 * The key goes through the real storing functions, while a fake host answers the chat requests and
 * records them. The kept key is module state, so it is cleared after each test.
 */
import { afterEach, expect, test } from 'vitest';
import { type Answer, fakeHost } from './fake-host';
import { clearV1Key, getV1Key, sendChatV1, setV1Key } from './key-chat';

const CHAT = 'POST /api/v1/chat';

afterEach(() => {
  // Comes before the host is removed, since clearing also deletes the key from the host's secure
  // storage if it has one.
  clearV1Key();
  delete window.BexaroNative;
});

test('the key lies in the secure storage of the host app and nowhere else', async () => {
  const safe = new Map<string, string>();
  fakeHost({});
  // `fakeHost` alone offers no secure storage, so the later test gets "memory-only" where this one
  // gets "secure-storage".
  Object.assign(window.BexaroNative ?? {}, {
    secureStore: (name: string, value: string) => safe.set(name, value),
    secureGet: (name: string) => safe.get(name) ?? null,
    secureDelete: (name: string) => safe.delete(name),
  });
  expect(setV1Key('secret')).toEqual({ stored: 'secure-storage' });
  expect(await getV1Key()).toBe('secret');
  clearV1Key();
  expect([...safe]).toEqual([]);

  setV1Key('secret');
  delete window.BexaroNative;
  // Without the host the key is read from memory, which storing it in the host had emptied.
  expect(await getV1Key()).toBe('');
  expect(JSON.stringify(localStorage)).not.toContain('secret');
});

test('a message goes out with the key, and not at all without one', async () => {
  const sent = fakeHost({ [CHAT]: [{ body: { reply: 'أهلاً', provider: 'p' } }, { body: {} }] });
  expect(await sendChatV1('hi')).toMatchObject({ available: false, reason: 'V1_KEY_REQUIRED' });
  // The missing key was noticed before any request, so both prepared answers are still there for
  // the calls below.
  expect(sent).toEqual([]);
  expect(setV1Key('kept')).toEqual({ stored: 'memory-only' });
  // The space is trimmed before the text is cut, so 4000 letters go out and not 3999.
  expect(await sendChatV1(` ${'a'.repeat(5000)}`)).toEqual({
    available: true,
    reply: 'أهلاً',
    provider: 'p',
    model: null,
    source: 'v1-text-only',
  });
  // A key passed in wins over the kept one. The empty body has no reply, and that failure is
  // thrown, not turned into a refusal.
  await expect(sendChatV1('hi', 'given')).rejects.toThrow('لم يصل رد مكتمل');
  expect(sent.map(({ headers }) => headers.Authorization)).toEqual(['Bearer kept', 'Bearer given']);
  expect(sent[0]?.body).toBe(JSON.stringify({ message: 'a'.repeat(4000) }));
});

// The first three come back as results with a reason. A 500 has none, so the error itself is
// thrown, and the `catch` below hands it to the same comparison.
test.each<[Answer, object]>([
  [
    { status: 403, body: { error: 'مفتاح معطّل' } },
    { reason: 'V1_KEY_INVALID', message: 'مفتاح معطّل' },
  ],
  [429, { reason: 'V1_RATE_LIMITED', message: 'HTTP 429' }],
  [503, { reason: 'V1_NO_MODEL' }],
  [500, { status: 500 }],
])('a refusal %j tells %j', async (answer, outcome) => {
  fakeHost({ [CHAT]: [answer] });
  expect(await sendChatV1('hi', 'key').catch((error: Error) => error)).toMatchObject(outcome);
});
