/*
 * Checks the dates under which messages go to the platform when the phone's clock runs ahead of
 * the platform's. Each test writes messages under a faked clock, tells the sync what time the
 * platform gave, and reads from the collected changes the order that another device would see. The
 * cases cover wrong dates, messages held back behind a waiting question, and a clock that needs no
 * correction.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { signInAs } from '../../testing/account';
import type { ChatMessage } from '../app-state';
import { appendMessage, newConversation } from '../conversations';
import { replaceState } from '../live-state';
import { blankState } from '../state-fields';
import { noteAnswerTime } from './clock';
import { collectSyncChanges, sendingAll } from './local-changes';

/** The platform's clock; the phone's is half a minute ahead. */
const NOON = Date.parse('2026-03-05T12:00:00.000Z');
const AHEAD_MS = 30_000;

beforeEach(() => {
  // Only Date is faked, so real timers and promises go on working in the async test.
  vi.useFakeTimers({ toFake: ['Date'], now: NOON + AHEAD_MS });
  replaceState(blankState());
  signInAs('a@example.com');
});

afterEach(() => {
  vi.useRealTimers();
});

/** The platform answers at once, in the middle of a second. */
function answerComes(): void {
  noteAnswerTime(new Date(Date.now() - AHEAD_MS).toUTCString(), Date.now(), Date.now());
}

/**
 * Sorts by createdAt, since the collected order alone would not show whether the dates tell the
 * same story.
 */
function sentInOrder(): unknown[] {
  const messages = collectSyncChanges().changes.filter(({ kind }) => kind === 'message');
  const momentOf = ({ data }: (typeof messages)[number]) => Date.parse(String(data?.createdAt));
  return messages.toSorted((one, other) => momentOf(one) - momentOf(other)).map(({ data }) => data?.text);
}

test('what was written before the platform told its time goes out with that, and what waited follows the answer', () => {
  const conversation = newConversation();
  const write = (role: ChatMessage['role'], text: string, requestId?: string) => {
    // Two seconds pass before each message: the first three stand at 32, 34 and 36 seconds past
    // noon on the phone, which is 2, 4 and 6 by the platform.
    vi.setSystemTime(Date.now() + 2000);
    return appendMessage(conversation, role, text, { requestId });
  };
  write('user', 'ملف');
  const asked = write('user', 'سؤال');
  write('user', 'سؤال ينتظر');
  answerComes();
  // The request id ties the answer to its question, so the message that waited is dated behind the
  // answer although it was written earlier.
  write('bexaro', 'جواب', asked.id);
  write('user', 'بعده');
  expect(sentInOrder()).toEqual(['ملف', 'سؤال', 'جواب', 'سؤال ينتظر', 'بعده']);
  const [first] = collectSyncChanges().changes.filter(({ kind }) => kind === 'message');
  expect(Math.abs(Date.parse(String(first?.data?.createdAt)) - (NOON + 2000))).toBeLessThanOrEqual(1000);
});

test('what awaits its answer goes out with that, as all behind it does; who signs out takes it along', async () => {
  const conversation = newConversation();
  appendMessage(conversation, 'user', 'ملف');
  const asked = appendMessage(conversation, 'user', 'سؤال', { status: 'waiting' });
  appendMessage(conversation, 'user', 'ملف آخر');
  expect(sentInOrder()).toEqual(['ملف']);
  // The same collection holds all three while sendingAll runs, the waiting question included.
  await sendingAll(async () => expect(sentInOrder()).toHaveLength(3));
  asked.status = 'sent';
  expect(sentInOrder()).toEqual(['ملف', 'سؤال', 'ملف آخر']);
});

test('a clock that is right, or that somebody puts right, is believed', () => {
  const moments = [0, 400, 900].map((ms) => {
    vi.setSystemTime(NOON + 60_000 + ms);
    noteAnswerTime(new Date().toUTCString(), Date.now() - 50, Date.now());
    return Date.parse(newConversation().updatedAt) - Date.now();
  });
  // With 900 ms the platform's text lies 900 ms behind the phone, as it names whole seconds only.
  // That must not count as a wrong clock.
  expect(moments).toEqual([0, 0, 0]);
});
