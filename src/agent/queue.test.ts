/*
 * Tests the queue, its screen and its verdicts together against a small platform kept in memory.
 * The stub holds its own list of requests, enforces their order when one is claimed, and logs each
 * reported result, so a test can compare what the page shows with what the platform was told.
 * Tests for accounts sign in, announce the change and load the queue before they act; those for
 * guests work on the device's list. Changing the stub's list behind the page's back stands for
 * events elsewhere.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { QueueItem } from '../platform/endpoints/queue';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { showScreen } from '../shell/screens';
import { noteAccountChange } from '../store/account';
import { replaceState, state } from '../store/live-state';
import { handRecordsOver } from '../store/owner';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import {
  enqueue,
  loadQueue,
  requests,
  requeueBrokenOff,
  runNext,
  running,
  runRequest,
  type WaitingRequest,
} from './queue';
import './queue-screen';
import { check, verdictOn } from './queue-verdicts';

let queue: QueueItem[];
let sendChat: ReturnType<typeof vi.fn>;
/**
 * Pairs of request id and reported result. It is a constant, so it is emptied before each test
 * rather than replaced.
 */
const log: unknown[][] = [];

beforeEach(() => {
  showPage();
  replaceState(blankState());
  log.length = 0;
  // Two queued requests with the ids 7 and 8.
  queue = ['الأول', 'الثاني'].map((command, place) => ({
    id: place + 7,
    command,
    channel: 'chat',
    status: 'queued',
    analysis: { blocked: false },
    result: {},
  }));
  // The blanks around the reply let a test see that the excerpt is trimmed.
  sendChat = vi.fn(async (command: string) => ({ available: true, reply: ` تم ${command} ` }));
  window.BexaroPlatform = {
    // A clone, so that a status set by the page on its own copy does not change the platform's.
    fetchRequestQueue: async () => ({ queue: structuredClone(queue) }),
    async claimRequest(id: number) {
      // Only the oldest queued request may be claimed, and only while none runs: 8 is refused with
      // 409 as long as 7 is queued. A successful claim leaves the status alone, so tests that need
      // 'running' set it themselves.
      const isNext = queue.find(({ status }) => status === 'queued')?.id === id;
      if (!isNext || queue.some(({ status }) => status === 'running')) {
        throw Object.assign(new Error('ليس دوره'), { status: 409 });
      }
      return {};
    },
    async completeRequest(id: number, result: QueueItem['result']) {
      log.push([id, result]);
      // The result becomes visible to the page at its next load. An unknown id is merged into a
      // throwaway object.
      Object.assign(queue.find((item) => item.id === id) ?? {}, { status: result.status, result });
    },
    // Gives the first request whatever id is asked for, so only checks of that one mean anything.
    fetchQueueItem: async () => ({ item: queue[0] }),
    sendChat,
  } as unknown as Window['BexaroPlatform'];
});

test('one request runs at a time, and the platform may let another one go first', async () => {
  signInAs('a@example.com');
  noteAccountChange();
  await loadQueue();
  // Request 8 is claimed while 7 still waits, so the platform refuses it and the page reloads the
  // list.
  await runRequest(requests()[1] as WaitingRequest);
  expect(byId('toast').textContent).toContain(t('queueNotOldest'));
  // Read anew, because the reload after the refusal brought new objects.
  const [first, second] = requests();
  if (!first || !second) throw new Error('No requests');
  expect(second.status).toBe('queued');

  // Not awaited: `running` is set before the first await, so the second call already finds the
  // queue busy.
  const running = runRequest(first);
  await runRequest(second);
  expect(byId('toast').textContent).toContain(t('queueBusy'));
  await running;
  // Just one question reached the chat, which shows that neither the refused nor the busy attempt
  // was sent.
  expect(sendChat.mock.calls).toEqual([['الأول', { mode: 'task', messageId: 'queue-7', lang: 'ar' }]]);
  expect(log).toEqual([[7, { status: 'done', replyExcerpt: 'تم الأول' }]]);
});

test('a paper that comes with the answer waits on the desk, and is what the user hears of', async () => {
  // The stub has no enqueueRequest, so this takes the guest's path onto the device.
  await enqueue('جهّز العرض');
  sendChat.mockResolvedValue({ available: true, reply: 'جهّزت ورقة تنتظر قرارك.', approval: { title: 'العرض' } });
  await runRequest(requests()[0] as WaitingRequest);
  expect(state.decisions).toMatchObject([{ title: 'العرض', status: 'pending' }]);
  // With an approval in the answer the notice of the end is left out, so the toast still speaks of
  // the paper.
  expect(byId('toast').textContent).toContain(t('controlApprovalArrived'));
});

test('a request whose claim got no answer runs all the same, and one that runs elsewhere is named as the reason', async () => {
  signInAs('a@example.com');
  noteAccountChange();
  await loadQueue();
  const claim = window.BexaroPlatform?.claimRequest as (id: number) => Promise<unknown>;
  Object.assign(window.BexaroPlatform ?? {}, {
    // The claim takes effect but its answer is lost. The page then asks for the record, finds it
    // 'running' and carries on.
    async claimRequest(id: number) {
      await claim(id);
      Object.assign(queue[0] ?? {}, { status: 'running' });
      throw new Error('BRIDGE_TIMEOUT');
    },
  });
  runNext();
  await vi.waitFor(() => expect(log).toHaveLength(1));

  Object.assign(window.BexaroPlatform ?? {}, { claimRequest: claim });
  await vi.waitFor(() => expect(running).toBeUndefined());
  await loadQueue();
  // Set after the load, so the page still takes request 8 for queued and tries to claim it. The
  // refusal leads to a reload that shows it running, and since this phone did not begin it, the
  // reason given is that the queue is busy.
  Object.assign(queue[1] ?? {}, { status: 'running' });
  runNext();
  await vi.waitFor(() => expect(byId('toast').textContent).toContain(t('queueBusy')));
  // Still one entry: the second request was never carried out here.
  expect(log).toHaveLength(1);
});

test('“not carried out” is said of a request only until it runs', async () => {
  signInAs('a@example.com');
  noteAccountChange();
  await loadQueue();
  const [first] = requests();
  if (!first) throw new Error('No requests');
  await check(first);
  // The verdict is stored under the status 'queued'.
  expect(verdictOn(first)).toBe(t('rqNotExecuted'));
  await runRequest(first);
  // The same id with another status no longer matches the stored verdict, so nothing is shown.
  expect(verdictOn({ ...first, status: 'done' })).toBe('');
});

test('what ran for one account is reported for no other', async () => {
  signInAs('a@example.com');
  noteAccountChange();
  await loadQueue();
  // The account changes while the chat is answering, after the request was claimed and sent.
  sendChat.mockImplementation(async () => {
    signInAs('b@example.com');
    noteAccountChange();
    return { available: true, reply: 'سر' };
  });
  const [first] = requests();
  if (first) await runRequest(first);
  // The reply is dropped before it is reported, and the new account's list holds nothing of the
  // old one's.
  expect(log).toEqual([]);
  expect(requests()).toEqual([]);
});

test('what one account claimed is not asked in the name of the next', async () => {
  signInAs('a@example.com');
  noteAccountChange();
  await loadQueue();
  const [first] = requests();
  if (!first) throw new Error('No requests');
  // The account changes while the claim is under way, that is, before the question goes to the
  // chat.
  const running = runRequest(first);
  signInAs('b@example.com');
  noteAccountChange();
  await running;
  expect(sendChat).not.toHaveBeenCalled();
});

test('what broke off runs again only at a tap, before all others and without a second claim', async () => {
  signInAs('a@example.com');
  noteAccountChange();
  await loadQueue();
  // The status 0 makes the answer count as lost, so the request is neither done nor failed and
  // stays noted as begun by this phone.
  sendChat.mockRejectedValueOnce(Object.assign(new Error(), { status: 0 }));
  runNext();
  await vi.waitFor(() => expect(byId('toast').textContent).toContain(t('queueLoadFailed')));
  // The stub's claim does not change the status, so it is set here to what the platform would hold
  // after one.
  Object.assign(queue[0] ?? {}, { status: 'running' });
  const answer = vi.fn(async () => ({ available: true, reply: 'تم' }));
  for (const email of ['b@example.com', 'a@example.com']) {
    signInAs(email);
    noteAccountChange();
    showScreen('queue');
    await vi.waitFor(() => expect(byId('queueList').textContent).toContain('الثاني'));
    expect(byId('queueList').querySelectorAll('.main')).toHaveLength(email === 'a@example.com' ? 2 : 1);
  }
  // Signing in and opening the screen twice has sent nothing again.
  expect(sendChat).toHaveBeenCalledOnce();

  sendChat.mockImplementation(answer);
  byId('queueRunNext').click();
  // The tap picks 7 before the queued 8. A second claim would be refused by the stub, as 7 is
  // already running, so a result in the log shows that none was needed.
  await vi.waitFor(() => expect(log).toEqual([[7, { status: 'done', replyExcerpt: 'تم' }]]));
  // Both runs carry the same message id, by which the first run's reply can be given again.
  expect(new Set(sendChat.mock.calls.map(([, { messageId }]) => messageId))).toEqual(new Set(['queue-7']));
});

test('a request after which the platform asks for an approval is not called done', async () => {
  signInAs('a@example.com');
  noteAccountChange();
  await loadQueue();
  sendChat.mockResolvedValue({ available: true, reply: 'جاهز', requests: [{ id: 1 }] });
  runNext();
  // The platform is told 'done' all the same; only the user's notice differs, because open
  // approval requests suppress the one about the end.
  await vi.waitFor(() => expect(log).toEqual([[7, { status: 'done', replyExcerpt: 'جاهز' }]]));
  expect(byId('toast').textContent).toContain(t('controlApprovalArrived'));
});

test('a guest’s requests stay on the device through every sign-in, and one that broke off waits again', async () => {
  signInAs('');
  noteAccountChange();
  for (const command of ['قهوة', 'شاي']) await enqueue(command);
  // On the device a lost answer counts as a failure, with the reason as its excerpt; for an
  // account's request it would stay open.
  sendChat.mockRejectedValueOnce(new Error('لا اتصال'));
  runNext();
  await vi.waitFor(() =>
    expect(state.queueItems[0]).toMatchObject({ status: 'failed', result: { replyExcerpt: 'لا اتصال' } }),
  );
  // As if the app had been closed during the run. Only 'running' goes back to 'queued'; the failed
  // one keeps its status.
  Object.assign(state.queueItems[1] ?? {}, { status: 'running' });
  requeueBrokenOff();
  expect(requests().map(({ status }) => status)).toEqual(['failed', 'queued']);
  // As an older version left them.
  Object.assign(state.queueItems[0] ?? {}, { ownerEmail: 'a@example.com' });
  for (const email of ['a@example.com', '']) {
    signInAs(email);
    handRecordsOver('');
    noteAccountChange();
    // The signed-in account sees its platform list, which is not loaded here and so is empty; back
    // as a guest, both requests are there again.
    expect(requests().map(({ command }) => command)).toEqual(email ? [] : ['قهوة', 'شاي']);
  }
  // Results of device requests are stored on the device and not reported to the platform.
  expect(log).toEqual([]);
});
