import { turnLanguage } from '../chat/turn-language';
import type { QueueItem, QueueResult } from '../platform/endpoints/queue';
import { remoteSource } from '../shell/kit/account/remote-source';
import { noteFailure, takeBackFailure } from '../shell/kit/account/told-failure';
import { t } from '../shell/kit/language';
import { readAndTell } from '../shell/kit/look-up';
import { toast } from '../shell/kit/toast';
import { redrawScreen } from '../shell/screens';
import { accountMark, onAccountChange } from '../store/account';
import { deviceList } from '../store/device-list';
import { state } from '../store/live-state';
import { owned } from '../store/owner';
import { save } from '../store/persistence';
import { defineBareRecord } from '../store/records/define';
import { amount } from '../store/records/fields';
import { isGuest } from '../store/roles';
import { uid } from '../util/id';
import { recordsOf } from '../util/record';
import { isRefusal } from '../util/refusal';
import { cut } from '../util/text';
import { askPlatform } from './ask-platform';
import { noteEnded } from './note-ended';

const EXCERPT_LENGTH = 200;

/** A request that waits until the user lets it run. A guest's stays on the device, and its id says so. */
export type WaitingRequest = Omit<QueueItem, 'id'> & { id: QueueItem['id'] | string };

export const platformQueue = remoteSource(() => window.BexaroPlatform?.fetchRequestQueue(), redrawScreen);

/** The request that this page runs: one at a time. */
export let running: WaitingRequest | undefined;
onAccountChange(() => {
  running = undefined;
});

/** What this phone has begun on an account that has not heard of its end. */
const begun = deviceList('bexaro.queue-begun.v1', defineBareRecord({ id: amount }));

/** The oldest first. Those of the device are the guest's, whoever signs in meanwhile. */
export function requests(): WaitingRequest[] {
  return isGuest() ? (state.queueItems as unknown as WaitingRequest[]) : (platformQueue.reply?.queue ?? []);
}

export async function loadQueue(): Promise<void> {
  if (isGuest()) return;
  await readAndTell(platformQueue, 'queueLoadFailed');
  const { reply, failure, isLoading } = platformQueue;
  if (!reply || failure || isLoading || running) return;
  // What the account calls ended, or took back, is no more this phone's than any other's.
  const hasEnded = ({ id }: { id: number }) => !reply.queue.some((one) => one.id === id && one.status === 'running');
  const ended = begun.own().filter(hasEnded);
  if (ended.length) begun.replace((all) => all.filter((one) => !ended.includes(one)));
}

/**
 * The account waits for the end of what this phone has begun, and lets nothing else run meanwhile. No request goes on by
 * itself, so it waits for the user's tap again.
 */
export function isBrokenOff(request: WaitingRequest): boolean {
  return request.status === 'running' && request.id !== running?.id && isBegun(request);
}

function isBegun({ id }: WaitingRequest): boolean {
  return begun.own().some((one) => one.id === id);
}

/** The app was closed while these ran. Nothing that a guest asks for changes anything, so they may run again. */
export function requeueBrokenOff(): void {
  for (const request of state.queueItems) if (request.status === 'running') request.status = 'queued';
}

/** The platform looks at a request first, and may block it. */
export async function enqueue(command: string): Promise<void> {
  if (isGuest()) {
    const request = {
      command,
      channel: 'chat',
      status: 'queued',
      analysis: { blocked: false },
      result: {},
      local: true,
    };
    state.queueItems.push({ id: `local-${uid()}`, ...request });
    save();
    return;
  }
  const reply = await window.BexaroPlatform?.enqueueRequest({ command, channel: 'chat' });
  if (!reply?.item) throw new Error('The request was not taken');
}

export function runNext(): void {
  const next = running ?? requests().find(isBrokenOff) ?? requests().find(({ status }) => status === 'queued');
  if (next) void runRequest(next);
  else toast(t('queueEmpty'));
}

export async function runRequest(request: WaitingRequest): Promise<void> {
  if (running) {
    toast(t('queueBusy'));
    return;
  }
  const isClaimed = isBrokenOff(request);
  if (!isClaimed && request.status !== 'queued') return;
  const sameAccount = accountMark();
  running = request;
  request.status = 'running';
  redrawScreen();
  const refusal = isClaimed || isLocal(request) ? undefined : await claim(request);
  if (refusal && sameAccount()) {
    running = undefined;
    request.status = 'queued';
    if (refusal === 'queueNotOldest') forget(request);
    await loadQueue();
    const isBlocked = requests().some((other) => other.status === 'running' && !isBrokenOff(other));
    if (sameAccount()) noteFailure(toast(t(isBlocked ? 'queueBusy' : refusal)), platformQueue);
    return;
  }
  // The next account must not ask what this one queued.
  if (sameAccount()) await carryOut(request);
}

async function carryOut(request: WaitingRequest): Promise<void> {
  const sameAccount = accountMark();
  running = request;
  takeBackFailure(platformQueue);
  // Named by the request, so that a second run of it gets the first one's reply.
  const answer = await askPlatform(request.command, {
    messageId: `queue-${request.id}`,
    lang: turnLanguage(request.command),
  });
  if ('failure' in answer && answer.isLost && !isLocal(request)) {
    if (!sameAccount()) return;
    // Nobody knows what became of it. Run again, it brings the same reply.
    running = undefined;
    noteFailure(toast(t('queueLoadFailed')), platformQueue);
    redrawScreen();
    return;
  }
  const result: QueueResult =
    'reply' in answer
      ? { status: 'done', replyExcerpt: excerptOf(answer.reply.reply) }
      : { status: 'failed', replyExcerpt: excerptOf(answer.failure) };
  if (isLocal(request)) finishOnDevice(request, result);
  if (!sameAccount()) return;
  running = undefined;
  // What still asks for the user's word is not done, and the paper has been announced.
  const asks = 'reply' in answer && (answer.reply.approval || recordsOf(answer.reply.requests).length > 0);
  if (!asks) noteEnded('queue', t(result.status === 'done' ? 'queueDone' : 'queueFailed'), request.command);
  if (!isLocal(request)) await report(request, result);
  redrawScreen();
}

function isLocal(request: WaitingRequest): boolean {
  return typeof request.id === 'string' && request.id.startsWith('local-');
}

/** Asks whether it is this request's turn, and gives why it isn't. */
async function claim(request: WaitingRequest): Promise<'queueNotOldest' | 'queueLoadFailed' | undefined> {
  const id = request.id as number;
  const platform = window.BexaroPlatform;
  if (!platform) return 'queueLoadFailed';
  const wasBegun = isBegun(request);
  if (!wasBegun) begun.replace((all) => [...all, owned({ id })]);
  try {
    await platform.claimRequest(id);
    return undefined;
  } catch (error) {
    const refusal = isRefusal(error) ? 'queueNotOldest' : 'queueLoadFailed';
    if (refusal === 'queueNotOldest' && !wasBegun) return refusal;
    // The answer to this claim or to an earlier one was lost, and the request may be running all the same.
    const record = await platform.fetchQueueItem(id).catch(() => undefined);
    return record?.item?.status === 'running' ? undefined : refusal;
  }
}

function finishOnDevice(request: WaitingRequest, result: QueueResult): void {
  Object.assign(request, { status: result.status, result });
  save();
}

function forget({ id }: WaitingRequest): void {
  begun.replace((all) => all.filter((one) => one.id !== id));
}

async function report(request: WaitingRequest, result: QueueResult): Promise<void> {
  const { id } = request;
  const sameAccount = accountMark();
  await window.BexaroPlatform?.completeRequest(id as number, result).catch(() => {});
  if (sameAccount()) await loadQueue();
  // Whatever became of the report, the list tells whether the platform has it.
  if (!sameAccount()) return;
  if (requests().some((other) => other.id === id && other.status === 'running')) toast(t('queueLoadFailed'));
  else forget(request);
}

function excerptOf(text: string): string {
  return cut(text.trim(), EXCERPT_LENGTH);
}
