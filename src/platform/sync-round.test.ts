/*
 * Runs whole sync rounds against a fake host and checks what is sent, in which order, and what the
 * state holds afterwards. Each test lists the answers for each address; the last one of a list
 * also serves further requests. A round pushes waiting changes first and then pulls, and the tests
 * vary what goes wrong in between: no answer, a refusal, an expired session or a change of
 * account. All of them share the live `state`, which is made blank before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Task } from '../store/app-state';
import { addMessage, newConversation } from '../store/conversations';
import { KEY } from '../store/key-value-store';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import type { SyncChange } from '../store/sync/protocol';
import { tooLarge } from '../store/sync/round-news';
import { signInAs } from '../testing/account';
import { waitingTask } from '../testing/waiting-records';
import { type Answer, fakeBridge, fakeHost, SILENCE } from './fake-host';
import { syncNow } from './sync-round';

const PUSH = 'POST /api/vorla/sync/push';
const PULL = 'GET /api/vorla/sync/pull?since=&limit=200';
const NOTHING = { body: { changes: [] } };

// The account is set after the blank state, as a guest would get no round at all.
beforeEach(() => {
  fakeBridge();
  replaceState(blankState());
  signInAs('a@example.com');
  state.deviceId = 'phone';
});

afterEach(() => {
  vi.useRealTimers();
});

/** An answer that takes these changes. */
function accepted(changes: Pick<SyncChange, 'kind' | 'op' | 'clientId'>[]): Answer {
  // Names each change by kind, operation and client id, which is how an answer is matched to what
  // waits.
  return { body: { results: changes.map(({ kind, op, clientId }) => ({ kind, op, clientId, status: 'accepted' })) } };
}

function addTasks(count: number) {
  // Reversed because the task made last is pushed first; the answers for each batch of 50 must
  // name the tasks in that batch.
  const tasks = Array.from({ length: count }, (_, number) => waitingTask({ title: `${number}` })).reverse();
  return tasks.map(({ clientId }) => ({ kind: 'task', op: 'upsert', clientId }) as const);
}

function waitingTasks(): number {
  return state.tasks.filter(({ syncState }) => syncState === 'dirty').length;
}

test('a round pushes in batches, then pulls page after page', async () => {
  const changes = addTasks(120);
  const task = { kind: 'task', clientId: 'p', data: { title: 'من جهاز آخر', updatedAt: '2024-03-05T10:00:10.000Z' } };
  // The second page is found only if its cursor is encoded in the address. It says that there is
  // more but names no cursor, and the round ends there.
  const sent = fakeHost({
    [PUSH]: [accepted(changes.slice(0, 50)), accepted(changes.slice(50, 100)), accepted(changes.slice(100))],
    [PULL]: [{ body: { changes: [task], hasMore: true, cursor: 'ب&' } }],
    [`GET /api/vorla/sync/pull?since=&cursor=${encodeURIComponent('ب&')}&limit=200`]: [{ body: { hasMore: true } }],
  });
  const merged = { applied: 1, skipped: 0, restored: 0, trashed: 0 };
  expect(await syncNow()).toEqual({ ok: true, viewerOnly: false, pushed: 120, merged });
  const bodies = sent.filter(({ to }) => to === PUSH).map(({ body }) => JSON.parse(body ?? ''));
  expect(bodies.map((body) => body.changes.length)).toEqual([50, 50, 20]);
  expect([bodies[0].deviceId, bodies[0].changes[0].clientId]).toEqual(['phone', changes[0]?.clientId]);
  expect(sent[0]?.headers).toMatchObject({ 'X-Sync-Version': '1' });
  // `since` is five seconds before the newest change that was pulled: 10:00:10 becomes 10:00:05.
  expect(state.sync).toMatchObject({
    status: 'enabled',
    reason: '',
    since: '2024-03-05T10:00:05.000Z',
    pendingCount: 0,
  });
});

test('a page that gets no answer is asked for again, with more time after a time-out, and only twice', async () => {
  vi.useFakeTimers();
  const page = (cursor: string) => `GET /api/vorla/sync/pull?since=&cursor=${cursor}&limit=200`;
  const more = (cursor: string) => ({ body: { changes: [], hasMore: true, cursor } });
  // Page b fails at once, then times out, then answers; page c never answers.
  const sent = fakeHost({ [PULL]: [more('b')], [page('b')]: [0, SILENCE, more('c')], [page('c')]: [0] });
  let isOver = false;
  // The expectation is attached before the clock moves, so the rejection finds somebody waiting
  // for it.
  const round = expect(syncNow().finally(() => (isOver = true))).rejects.toMatchObject({ status: 0 });
  // A busy machine sets the clock of a request late.
  while (!isOver) await vi.advanceTimersByTimeAsync(1000);
  await round;
  // The failure at once keeps the limit at 10 seconds, the time-out raises it to 60, and page c
  // starts with the raised one. Three requests for a page are the first and its two repeats.
  expect(sent.map(({ to, timeoutMs }) => [to, timeoutMs / 1000])).toEqual([
    [PULL, 10],
    [page('b'), 10],
    [page('b'), 10],
    [page('b'), 60],
    [page('c'), 60],
    [page('c'), 60],
    [page('c'), 60],
  ]);
  await vi.runOnlyPendingTimersAsync();
});

test('what was answered before a batch failed stays answered', async () => {
  const changes = addTasks(120);
  // The first 50 tasks are answered and the second batch fails, so 70 of 120 still wait.
  fakeHost({ [PUSH]: [accepted(changes.slice(0, 50)), 503] });
  await expect(syncNow()).rejects.toMatchObject({ status: 503 });
  expect(waitingTasks()).toBe(70);
  expect(state.sync).toMatchObject({ lastSyncAt: '', pendingCount: 71 });
});

test('what a long push has reached is kept on the way, since the phone may end the app', async () => {
  // Only the date is faked; `vi.waitFor` needs timers that really run.
  vi.useFakeTimers({ toFake: ['Date'] });
  const changes = addTasks(120);
  const slowly = Promise.resolve().then(() => {
    // The clock jumps 11 seconds before the first batch is answered, so the push counts as a long
    // one.
    vi.setSystemTime(Date.now() + 11_000);
    return accepted(changes.slice(0, 50));
  });
  const sent = fakeHost({ [PUSH]: [slowly, SILENCE] });
  // Not awaited, because the second batch never gets an answer. What is stored by then must have
  // been written in mid-round.
  void syncNow();
  await vi.waitFor(() => expect(sent).toHaveLength(2));
  const stored = JSON.parse(localStorage.getItem(KEY) ?? '');
  expect(stored.tasks.filter((task: Task) => task.syncState === 'clean')).toHaveLength(50);
});

test('a change that is too large for the platform is told once, and the pull goes on', async () => {
  waitingTask({ title: 'ن'.repeat(500) });
  const told = vi.fn();
  tooLarge.add(told);
  const sent = fakeHost({ [PUSH]: [413], [PULL]: [NOTHING] });
  for (let round = 0; round < 2; round++) expect(await syncNow()).toMatchObject({ ok: true, pushed: 0 });
  // The second round has no push: the change that was too large is not tried again.
  expect(sent.map(({ to }) => to)).toEqual([PUSH, PULL, PULL]);
  expect(told).toHaveBeenCalledOnce();
});

test('what is dated in the future hides nothing that comes before then', async () => {
  const task = (updatedAt: string) => ({ kind: 'task', clientId: updatedAt, data: { updatedAt } });
  const changes = [task('2099-01-01T00:00:00.000Z'), task('2024-03-05T10:00:10.000Z')];
  // A `since` in the future is not used either: the pull below asks with an empty one.
  state.sync.since = '2098-01-01T00:00:00.000Z';
  const sent = fakeHost({ [PULL]: [{ body: { changes } }] });
  await syncNow();
  expect(sent.map(({ to }) => to)).toEqual([PULL]);
  // Taken from the change of 2024, five seconds earlier; the one dated 2099 doesn't count.
  expect(state.sync.since).toBe('2024-03-05T10:00:05.000Z');
});

test('an account that may only look on still pulls', async () => {
  addTasks(120);
  // A refused push doesn't end the round, and the 120 tasks are not tried in further batches.
  const sent = fakeHost({ [PUSH]: [403], [PULL]: [NOTHING] });
  expect(await syncNow()).toMatchObject({ ok: true, viewerOnly: true, pushed: 0 });
  expect(sent.map(({ to }) => to)).toEqual([PUSH, PULL]);
  expect(state.sync.lastPushAt).toBe('');
});

test('a new device sends no settings that nobody switched on it', async () => {
  const sent = fakeHost({ [PUSH]: [{ body: {} }], [PULL]: [NOTHING] });
  // The first two rounds have the same theme and push nothing. The switch to light in the third is
  // what sends the settings, after that round's pull.
  for (const theme of ['dark', 'dark', 'light'] as const) {
    state.theme = theme;
    await syncNow();
  }
  expect(sent.map(({ to }) => to)).toEqual([PULL, PULL, PULL, PUSH]);
  expect(JSON.parse(sent[3]?.body ?? '').changes).toMatchObject([
    { kind: 'settings', data: { lang: 'ar', theme: 'light' } },
  ]);
});

test('an expired session is renewed once, and an old protocol is noted', async () => {
  const me = { body: { user: { role: 'client', email: 'a@example.com' } } };
  const renewal = { 'POST /api/auth/refresh': [200], 'GET /api/auth/me': [me] };
  // The first round meets 401, renews the session and pulls again. The second meets 401 before and
  // after its renewal and gives up, which makes four pulls in all.
  const sent = fakeHost({ ...renewal, [PULL]: [401, NOTHING, 401] });
  expect(await syncNow()).toMatchObject({ ok: true });
  await expect(syncNow()).rejects.toMatchObject({ status: 401 });
  expect(sent.filter(({ to }) => to === PULL)).toHaveLength(4);
  fakeHost({ [PULL]: [426] });
  await expect(syncNow()).rejects.toMatchObject({ status: 426 });
  expect(state.sync).toMatchObject({ status: 'error', reason: 'SYNC_VERSION_TOO_OLD' });
});

test('one round runs at a time, and a guest’s none', async () => {
  const sent = fakeHost({ [PULL]: [NOTHING] });
  // Not awaited, so that the second call comes while this round is still running.
  const first = syncNow();
  expect(await syncNow()).toEqual({ ok: false, reason: 'ALREADY_RUNNING' });
  expect(await first).toMatchObject({ ok: true });
  signInAs('');
  expect(await syncNow()).toEqual({ ok: false, reason: 'GUEST_NO_SYNC' });
  expect(sent).toHaveLength(1);
});

test('a round of one account neither touches the next one nor keeps it waiting', async () => {
  const conversation = newConversation();
  addMessage(conversation.id, 'user', 'لليان');
  let answer = (_: Answer) => {};
  // Holds back the answer to the push until the other account has finished a round of its own.
  const late = new Promise<Answer>((resolve) => {
    answer = resolve;
  });
  const sent = fakeHost({ [PUSH]: [late], [PULL]: [NOTHING] });
  const first = syncNow();
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  signInAs('b@example.com');
  expect(await syncNow()).toMatchObject({ ok: true, pushed: 0 });
  // The answer accepts the conversation, but it comes after the change of account, so the
  // conversation must stay `dirty` and the first round must not go on to pull.
  answer(accepted([{ kind: 'conversation', op: 'upsert', clientId: conversation.clientId }]));
  expect(await first).toEqual({ ok: false, reason: 'ACCOUNT_CHANGED' });
  expect(conversation.syncState).toBe('dirty');
  expect(sent.map(({ to }) => to)).toEqual([PUSH, PULL]);
});
