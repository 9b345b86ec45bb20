/*
 * Sends requests to build or install skills to the platform and keeps the records of those that
 * are followed up to date. What is posted goes through send, which turns guests away and gives
 * failures one shape. A build reply that carries a key becomes a tracked record; fetchFactorySkill
 * later writes the platform's news into it, and refreshTrackedRequests repeats that fetch for each
 * record in turn. lastRequest and the updates of records are written only while the account that
 * asked is still in use, so the mark must be taken before the wait.
 */
import { path } from '../../platform/path';
import { messageOf } from '../../platform/platform-error';
import { JSON_HEADERS } from '../../platform/request';
import { accountMark, onAccountChange } from '../../store/account';
import { owned } from '../../store/owner';
import { type AnyRecord, isRecord } from '../../util/record';
import { asText, isFilled, isText, textOf } from '../../util/text';
import { nowIso } from '../../util/time';
import { type Client, clientOf } from './client';
import { FactoryError, factoryError, refuseGuest } from './factory-error';
import { buildSpec, type SkillRequest } from './request-document';
import {
  type FoundryRequest,
  foundryRequest,
  getFoundryRequest,
  listFoundryRequests,
  trackRequest,
  updateRequest,
} from './tracked-requests';

/** The platform's service that builds and tests new skills. The app asks, and follows what becomes of it. */
export const FACTORY_BASE = '/api/skills/real';

/**
 * A skipped refresh names its reason and has counts of zero. In one that ran, updated and failed
 * may add up to less than total, since a change of account ends it early.
 */
export interface TrackedRefreshResult {
  total: number;
  updated: number;
  failed: number;
  skipped: boolean;
  reason: 'no-tracked-requests' | 'no-platform' | null;
}

/** What became of the last request that went out, from here or the chat, for as long as its asker uses the page. */
export let lastRequest: { reply: AnyRecord | null } | { error: unknown } | undefined;
onAccountChange(() => {
  lastRequest = undefined;
});

/** The platform answers with the key of the request, or with the paper on which an administrator decides. */
export async function requestCreation(platform: unknown, request: SkillRequest): Promise<AnyRecord | null> {
  const { specKind: _, ...spec } = buildSpec(request);
  const { description, kindHint } = spec;
  const client = factoryClient(platform);
  // Prepared before the request goes out; key, time and state are added once a reply brings them.
  const asked = owned(foundryRequest(spec));
  const sameAccount = accountMark();
  // Success and failure both become a value here, so that either can be kept in lastRequest before
  // a failure is thrown again.
  const outcome = await send(client, `${FACTORY_BASE}/request`, {
    description,
    kindHint: kindHint ?? undefined,
  }).then(
    (reply) => ({ reply }),
    (error: unknown) => ({ error }),
  );
  if (sameAccount()) lastRequest = outcome;
  if ('error' in outcome) throw outcome.error;
  const { reply } = outcome;
  // skillKey wins over key. A reply with neither, such as one that only has an approval number, is
  // returned but not tracked.
  const key = asText(reply?.skillKey || reply?.key);
  if (key) {
    const { stage, status } = reply ?? {};
    // The platform's stage and status go in last and only where they are filled, so an empty one
    // doesn't wipe what the record has.
    trackRequest(Object.assign(asked, { key, requestedAt: nowIso() }, filled({ stage, status })));
  }
  return reply;
}

/** What the platform says of a skill now. */
export async function fetchFactorySkill(platform: unknown, key: unknown): Promise<AnyRecord | null> {
  const wanted = checkedKey(key);
  const client = factoryClient(platform);
  const sameAccount = accountMark();
  const reply = await client.api<AnyRecord>(path`/api/skills/real/${wanted}`).catch((error) => {
    throw factoryError(error);
  });
  // Looked up after the answer, as the record may have gone during the wait. After a change of
  // account nothing is written, though the caller still gets the reply.
  const request = sameAccount() && getFoundryRequest(wanted);
  if (request) updateRequest(request, newsIn(reply));
  return reply;
}

/** Asks for the state of each request that is followed, one after the other. Never rejects. */
export async function refreshTrackedRequests(
  platform?: unknown,
  onDone?: (result: TrackedRefreshResult) => void,
): Promise<TrackedRefreshResult> {
  const result = await refreshAll(platform ?? window.BexaroPlatform);
  onDone?.(result);
  return result;
}

/** The account's owner decides on the installation. */
export async function requestFactoryInstall(platform: unknown, key: unknown): Promise<AnyRecord | null> {
  const wanted = checkedKey(key);
  return send(factoryClient(platform), path`/api/skills/real/${wanted}/request-install`, {});
}

export async function fetchFactoryProviders(platform: unknown): Promise<AnyRecord | null> {
  return factoryClient(platform).api(`${FACTORY_BASE}/providers`);
}

export async function fetchPendingCount(platform: unknown): Promise<AnyRecord | null> {
  return factoryClient(platform).api(`${FACTORY_BASE}/pending-count`);
}

async function refreshAll(platform: unknown): Promise<TrackedRefreshResult> {
  const requests = listFoundryRequests();
  const result = { total: requests.length, updated: 0, failed: 0, skipped: true };
  if (!requests.length) return { ...result, reason: 'no-tracked-requests' };
  if (!clientOf(platform)) return { ...result, reason: 'no-platform' };
  const sameAccount = accountMark();
  for (const request of requests) {
    // Null stands for success, so a failure without a message needs the fixed text or it would
    // pass for one.
    const lastAutoError = await fetchFactorySkill(platform, request.key).then(
      () => null,
      (error: unknown) => messageOf(error) || 'تعذّر التحديث',
    );
    // The others are not the next user's to ask for.
    if (!sameAccount()) break;
    // Success has already set the time in fetchFactorySkill; this sets it for failures too, and
    // clears the error of an earlier round.
    updateRequest(request, { lastCheckedAt: nowIso(), lastAutoError });
    if (lastAutoError === null) result.updated++;
    else result.failed++;
  }
  // If the account changes during the second of three requests, after a first that went well, the
  // result is total 3, updated 1, failed 0.
  return { ...result, skipped: false, reason: null };
}

function factoryClient(platform: unknown): Client {
  const client = clientOf(platform);
  if (!client) throw new FactoryError('no-platform', 'لا اتصال بالمنصة — الطلب لم يُرسَل');
  return client;
}

function checkedKey(key: unknown): string {
  // Blank keys are refused, but a good one is returned untrimmed, just as it came.
  if (!isText(key) || !key.trim()) throw new Error('مفتاح المهارة مطلوب');
  return key;
}

async function send(client: Client, address: string, body: object): Promise<AnyRecord | null> {
  // Stands outside the try, so the refusal reaches the caller as it was thrown and not by way of
  // factoryError.
  refuseGuest();
  try {
    // The await is needed: without it a rejection would leave the function past the catch.
    return await client.api<AnyRecord>(address, { method: 'POST', headers: JSON_HEADERS, body: JSON.stringify(body) });
  } catch (error) {
    throw factoryError(error);
  }
}

/**
 * Lifecycle is read before skill, field by field: with a stage only in lifecycle and a status only
 * in skill, both are taken. A reply without test results sets them to null.
 */
function newsIn(reply: AnyRecord | null): Partial<FoundryRequest> {
  const skill = isRecord(reply?.skill) ? reply.skill : {};
  const lifecycle = isRecord(reply?.lifecycle) ? reply.lifecycle : {};
  return {
    ...filled({
      stage: textOf(lifecycle.stage) || skill.stage,
      status: textOf(lifecycle.status) || skill.status,
    }),
    lastCheckedAt: nowIso(),
    live: reply,
    testResults: reply?.sandboxReport ?? reply?.testResults ?? skill.sandboxReport ?? skill.testResults ?? null,
  };
}

/** Those of the values that say something. */
function filled(values: Record<'stage' | 'status', unknown>): Partial<Record<'stage' | 'status', string>> {
  return Object.fromEntries(Object.entries(values).filter(([, value]) => isFilled(value)));
}
