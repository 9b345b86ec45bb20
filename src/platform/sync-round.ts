import { state } from '../store/live-state';
import { currentOwnerEmail } from '../store/owner';
import { isInCharge } from '../store/page-in-charge';
import { save, saveInPassing } from '../store/persistence';
import { sharedMoment } from '../store/sync/clock';
import { collectSyncChanges } from '../store/sync/local-changes';
import { mergePage } from '../store/sync/merge';
import type { SyncChange, SyncMergeCounts, SyncPulledChange, SyncPushResult } from '../store/sync/protocol';
import { endPull, startPull } from '../store/sync/pull-span';
import { settleResults } from '../store/sync/push-results';
import { noteSyncRound } from '../store/sync/round-end';
import { pageMerged, tooLarge } from '../store/sync/round-news';
import { noteSettingsSent } from '../store/sync/settings';
import { isFirstPullDue } from '../store/sync/status';
import { momentOf } from '../store/sync/sync-identity';
import { wait } from '../util/async';
import { recordsOf } from '../util/record';
import { textOf } from '../util/text';
import { nowIso } from '../util/time';
import { PlatformError, statusOf } from './platform-error';
import { withRenewal } from './renewal';
import { sendInBatches } from './sync-batches';
import { pullSync, pushSync, type SyncPullPage } from './sync-endpoints';

const PULL_PAGE = 200;
/** How often a page is asked for again. */
const FURTHER_TRIES = 2;
/** How long a weak network may take for a page. */
const SLOW_PAGE_MS = 60_000;
/** A pull may miss what is written while it runs, so the next one begins a little earlier. */
const OVERLAP_MS = 5000;
/** The phone may end the app in the middle of a long round, which should not begin anew for that. */
const SAVE_EVERY_MS = 10000;

export type SyncRoundResult =
  | { ok: true; viewerOnly: boolean; pushed: number; merged: SyncMergeCounts }
  | { ok: false; reason: 'ALREADY_RUNNING' | 'GUEST_NO_SYNC' | 'ACCOUNT_CHANGED' };

/** The round that runs now, for as long as it serves who uses the app. */
let running: Round | undefined;

/** Sends what changed on this device, then takes over what changed elsewhere. One round at a time. */
export async function syncNow(): Promise<SyncRoundResult> {
  if (running?.isConcerned() || !isInCharge()) return { ok: false, reason: 'ALREADY_RUNNING' };
  if (!currentOwnerEmail()) return refuseGuest();
  const round = openRound();
  running = round;
  let keep = save;
  try {
    return await withRenewal(async () => {
      const isFirst = isFirstPullDue();
      const sent = await push(round, ({ kind }) => kind !== 'settings');
      const merged = await pull(round);
      // Another device may have switched one of them meanwhile, which this one would switch back.
      if (!sent.viewerOnly) {
        const settings = await push(round, ({ kind }) => kind === 'settings');
        sent.pushed += settings.pushed;
        sent.hasOthers ||= settings.hasOthers;
      }
      noteSyncRound(isFirst);
      const { hasOthers, ...pushed } = sent;
      const hasNews = merged.applied + merged.restored + merged.trashed > 0;
      if (!isFirst && !hasNews && !hasOthers) keep = saveInPassing;
      return { ok: true, ...pushed, merged };
    });
  } catch (error) {
    if (!round.isConcerned()) return { ok: false, reason: 'ACCOUNT_CHANGED' };
    if (statusOf(error) === 426) Object.assign(state.sync, { status: 'error', reason: 'SYNC_VERSION_TOO_OLD' });
    throw error;
  } finally {
    // Once for all that came: the whole state is written each time, and what got lost would only come again. Where only
    // words were sent, which were written before, their marks can wait for the next write.
    if (round.isConcerned()) keep();
    if (running === round) running = undefined;
  }
}

interface Round {
  /** The state and the account are still those that the round began with. */
  isConcerned(): boolean;
  /** Waits for a reply, and ends the round when it concerns nobody any more. */
  reply<Reply>(request: Promise<Reply>): Promise<Reply>;
  /** What came so far is worth a save of its own. */
  isSaveDue(): boolean;
}

function openRound(): Round {
  const began = { state, owner: currentOwnerEmail() };
  const isConcerned = () => state === began.state && currentOwnerEmail() === began.owner;
  let savedAt = Date.now();
  return {
    isConcerned,
    isSaveDue() {
      if (Date.now() - savedAt < SAVE_EVERY_MS) return false;
      savedAt = Date.now();
      return true;
    },
    async reply(request) {
      const reply = await request;
      if (!isConcerned()) throw new Error('ACCOUNT_CHANGED');
      return reply;
    },
  };
}

interface Pushed {
  viewerOnly: boolean;
  pushed: number;
  /** Whether more than conversations and messages went out. */
  hasOthers: boolean;
}

async function push(round: Round, isMeant: (change: SyncChange) => boolean): Promise<Pushed> {
  const changes = collectSyncChanges().changes.filter((change) => isMeant(change) && mayGoOut(change));
  const hasOthers = changes.some(({ kind }) => kind !== 'conversation' && kind !== 'message');
  const settings = changes.find(({ kind }) => kind === 'settings');
  if (settings) noteSettingsSent(settings.data);
  const results: SyncPushResult[] = [];
  let pushed = 0;
  try {
    const left = await sendInBatches(changes, async (batch) => {
      const answer = await round.reply(pushSync(batch, state.deviceId));
      const answered = Array.isArray(answer?.results) ? answer.results : [];
      results.push(...answered);
      pushed += answered.length;
      if (!round.isSaveDue()) return;
      settleResults(results.splice(0));
      save();
    });
    for (const change of left) leftOut.set(change.clientId, lengthOf(change));
    if (left.length) tooLarge.tell(left);
    state.sync.lastPushAt = nowIso();
    return { viewerOnly: false, pushed, hasOthers };
  } catch (error) {
    // An account that may only look on still learns what is new.
    if (statusOf(error) !== 403) throw error;
    return { viewerOnly: true, pushed, hasOthers };
  } finally {
    // Also what was answered before a batch failed: else a long first push over a weak network never ends.
    if (round.isConcerned()) settleResults(results);
  }
}

/** What was too large for the platform, by its length. It goes out again once it is edited, or with the next start. */
const leftOut = new Map<string, number>();

function mayGoOut(change: SyncChange): boolean {
  return !leftOut.has(change.clientId) || leftOut.get(change.clientId) !== lengthOf(change);
}

function lengthOf({ data = {} }: SyncChange): number {
  return JSON.stringify(data).length;
}

async function pull(round: Round): Promise<SyncMergeCounts> {
  const merged = { applied: 0, skipped: 0, restored: 0, trashed: 0 };
  const readPage = pageReader(round, startPull());
  let newest = 0;
  let cursor = '';
  do {
    const page = await readPage(cursor);
    const changes = recordsOf(page?.changes);
    if (changes.length) {
      // A platform that hands on its phones' own times may name one that is still to come.
      const come = sharedMoment();
      newest = Math.max(newest, ...changes.map(latestMoment).filter((moment) => moment <= come));
      const counts = mergePage(changes);
      pageMerged.tell();
      for (const count of Object.keys(merged) as (keyof SyncMergeCounts)[]) merged[count] += counts[count];
      if (round.isSaveDue()) save();
      // Between two pages the app answers to taps.
      await round.reply(wait(0));
    }
    cursor = page?.hasMore ? textOf(page.cursor) : '';
  } while (cursor);
  endPull(newest && newest - OVERLAP_MS);
  return merged;
}

/** Reads page after page. One that gets no answer is asked for again, since the next round begins at the first. */
function pageReader(round: Round, since: string) {
  let timeoutMs: number | undefined;
  return async function readPage(cursor: string, furtherTries = FURTHER_TRIES): Promise<SyncPullPage | null> {
    try {
      return await round.reply(pullSync(since, cursor, PULL_PAGE, timeoutMs));
    } catch (error) {
      if (statusOf(error) || !round.isConcerned() || furtherTries === 0) throw error;
      if (error instanceof PlatformError && error.timeout) timeoutMs = SLOW_PAGE_MS;
      return readPage(cursor, furtherTries - 1);
    }
  };
}

function latestMoment({ data, updatedAt, deletedAt }: SyncPulledChange): number {
  return Math.max(momentOf(data?.updatedAt ?? updatedAt), momentOf(deletedAt));
}

function refuseGuest(): SyncRoundResult {
  const reason = 'GUEST_NO_SYNC';
  if (state.sync.reason !== reason) {
    Object.assign(state.sync, { status: 'disabled', reason });
    save();
  }
  return { ok: false, reason };
}
