import type {
  AuthConfigResponse,
  ConnectionsResponse,
  GoogleStatusResponse,
  LinkedProvider,
  SocialLinksResponse,
} from '../../platform/endpoints/connections';
import { accountMark, onAccountChange } from '../../store/account';
import { latest } from '../../util/async';
import { isRecord } from '../../util/record';
import { isRefusedSignIn } from '../../util/refusal';
import { textOf } from '../../util/text';
import { nowIso } from '../../util/time';
import { failureText } from '../ask-platform';
import { redrawCentre } from './view';

/** What the platform last told of the user's connections; null where it was not asked. */
export interface IntegrationLiveState extends Answers {
  fetchedAt: string | null;
  /** Null while nobody knows. */
  signedIn: boolean | null;
  signInError: string | null;
  /** In the platform's words. */
  role: string | null;
}

interface Replies {
  google: GoogleStatusResponse;
  connections: ConnectionsResponse;
  authConfig: AuthConfigResponse;
  socialLinks: SocialLinksResponse;
  providers: LinkedProvider[];
}

export type SourceName = keyof Replies;
type Answers = { [Name in SourceName]: Replies[Name] | Failed | null };

export interface Failed {
  error: string;
  /** The platform tells this only to accounts of another kind. */
  adminOnly?: boolean;
}

/** The operations of the platform client that read the sources. */
const READERS = {
  google: 'googleStatus',
  connections: 'listConnections',
  authConfig: 'authConfig',
  socialLinks: 'fetchSocialLinks',
  providers: 'fetchLinkedProviders',
} as const satisfies Record<SourceName, keyof NonNullable<Window['BexaroPlatform']>>;
const SOURCES = Object.keys(READERS) as SourceName[];

const nothingRead = () => ({
  fetchedAt: null,
  signedIn: null,
  signInError: null,
  role: null,
  google: null,
  connections: null,
  authConfig: null,
  socialLinks: null,
  providers: null,
});

export const live: IntegrationLiveState = nothingRead();
onAccountChange(() => {
  Object.assign(live, nothingRead());
  // Also where nobody looks at it now: half a token may stand in a field there.
  redrawCentre();
});

/** Requests are numbered. Of each source, only those from this one on still count. */
const countsFrom = { google: 0, connections: 0, authConfig: 0, socialLinks: 0, providers: 0 };
let asked = 0;

const newestReading = latest();
let reading: Promise<void> | undefined;

type Refreshed = { ok: true; signedIn: boolean | null } | { ok: false; error: 'NO_PLATFORM' };

/** Reads everything anew. Ends with the newest reading, so that nobody who waited draws from an older one. */
export async function refresh(): Promise<Refreshed> {
  if (!window.BexaroPlatform) return { ok: false, error: 'NO_PLATFORM' };
  reading = readAll();
  redrawCentre();
  for (let waited: unknown; reading && waited !== reading; ) {
    waited = reading;
    await waited;
  }
  reading = undefined;
  redrawCentre();
  return { ok: true, signedIn: live.signedIn };
}

export function isReading(): boolean {
  return reading !== undefined;
}

/** Reads one source anew. Where that fails, what was known stays. */
export async function readAnew<Name extends SourceName>(name: Name): Promise<Replies[Name]> {
  const keep = numberedRequest();
  const request = ask(name);
  if (!request) throw new Error(unavailable(READERS[name]));
  const reply = await request;
  keep(name, reply);
  return reply;
}

/** The error's own words, else its status. */
export function wordsOf(error: unknown): string {
  return failureText(error) || `HTTP ${isRecord(error) ? error.status : ''}`;
}

export function unavailable(operation: string): string {
  return `${operation} غير متاحة`;
}

async function readAll(): Promise<void> {
  const sameAccount = accountMark();
  const isNewest = newestReading();
  const keep = numberedRequest();
  // What was asked before may know nothing of the change that led here.
  for (const name of SOURCES) countsFrom[name] = asked;
  const session = await readSession();
  if (!isNewest() || !sameAccount()) return;
  Object.assign(live, session);
  await Promise.all(
    SOURCES.map(async (name) => {
      keep(name, isTold(name, session.signedIn) ? await answerOf(name) : null);
      redrawCentre();
    }),
  );
  if (isNewest() && sameAccount()) live.fetchedAt = nowIso();
}

async function readSession(): Promise<Pick<IntegrationLiveState, 'signedIn' | 'signInError' | 'role'>> {
  const { me } = window.BexaroPlatform ?? {};
  if (!me) return { signedIn: false, signInError: unavailable('me()'), role: null };
  try {
    const role = textOf((await me())?.user?.role) || null;
    return { signedIn: role !== null, signInError: null, role };
  } catch (error) {
    // Without an answer, the user may well be signed in.
    return { signedIn: isRefusedSignIn(error) ? false : null, signInError: wordsOf(error), role: null };
  }
}

/** Guests too are told how one can sign in; a platform that doesn't answer is asked no further. */
function isTold(name: SourceName, signedIn: boolean | null): boolean {
  return signedIn || (name === 'authConfig' && signedIn === false);
}

async function answerOf(name: SourceName): Promise<unknown> {
  try {
    return (await ask(name)) ?? null;
  } catch (error) {
    return name === 'connections' ? refusedCatalogue(error) : { error: wordsOf(error) };
  }
}

function refusedCatalogue(error: unknown): Failed {
  const words = failureText(error);
  const isForbidden = isRecord(error) && error.status === 403;
  return { error: words, adminOnly: isForbidden || words.includes('حسابات العملاء') };
}

/** Nothing where the platform client has no such operation. A reply without a body is an empty one. */
function ask<Name extends SourceName>(name: Name): Promise<Replies[Name]> | undefined {
  const request = window.BexaroPlatform?.[READERS[name]]?.() as Promise<Replies[Name] | null> | undefined;
  return request?.then((reply) => reply ?? ({} as Replies[Name]));
}

/** Gives how to keep an answer, which is dropped where a newer one counts or another account uses the app. */
function numberedRequest() {
  const sameAccount = accountMark();
  const number = ++asked;
  return (name: SourceName, answer: unknown) => {
    if (number < countsFrom[name] || !sameAccount()) return;
    countsFrom[name] = number;
    Object.assign(live, { [name]: answer });
  };
}
