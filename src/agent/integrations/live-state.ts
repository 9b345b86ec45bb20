import type {
  AuthConfigResponse,
  ConnectionsResponse,
  GoogleStatusResponse,
  LinkedProvider,
  SocialLinksResponse,
} from '../../platform/endpoints/connections';
import { comesBack } from '../../shell/kit/account/opening-reads';
import { type RemoteSource, remoteSource } from '../../shell/kit/account/remote-source';
import { cameOf } from '../../shell/kit/account/tried-again';
import { accountMark, onAccountChange } from '../../store/account';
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

type Session = Pick<IntegrationLiveState, 'signedIn' | 'signInError' | 'role'>;

/** As the newest refresh finds it. What one may read depends on it. */
let session: Promise<Session> = Promise.resolve({ signedIn: null, signInError: null, role: null });
const known = remoteSource(() => session, redrawCentre);

/** What came last from each source. A failure comes in place of what was known before. */
const sources: { [Name in SourceName]: RemoteSource<{ answer: Answers[Name] }> } = {
  google: source('google'),
  connections: source('connections'),
  authConfig: source('authConfig'),
  socialLinks: source('socialLinks'),
  providers: source('providers'),
};

function source<Name extends SourceName>(name: Name) {
  return remoteSource(async () => {
    const isBack = comesBack();
    const { signedIn } = await session;
    return { answer: isTold(name, signedIn) ? await answerOf(name, isBack) : null };
  }, redrawCentre);
}

let fetchedAt: string | null = null;
onAccountChange(() => {
  fetchedAt = null;
  // Also where nobody looks at it now: half a token may stand in a field there.
  redrawCentre();
});

export const live: IntegrationLiveState = {
  get fetchedAt() {
    return fetchedAt;
  },
  get signedIn() {
    return known.reply?.signedIn ?? null;
  },
  get signInError() {
    return known.reply?.signInError ?? null;
  },
  get role() {
    return known.reply?.role ?? null;
  },
  get google() {
    return sources.google.reply?.answer ?? null;
  },
  get connections() {
    return sources.connections.reply?.answer ?? null;
  },
  get authConfig() {
    return sources.authConfig.reply?.answer ?? null;
  },
  get socialLinks() {
    return sources.socialLinks.reply?.answer ?? null;
  },
  get providers() {
    return sources.providers.reply?.answer ?? null;
  },
};

const all = [known, ...Object.values(sources)];

type Refreshed = { ok: true; signedIn: boolean | null } | { ok: false; error: 'NO_PLATFORM' };

/** Reads everything anew. */
export async function refresh(): Promise<Refreshed> {
  if (!window.BexaroPlatform) return { ok: false, error: 'NO_PLATFORM' };
  const sameAccount = accountMark();
  session = readSession();
  const reading = Promise.all(all.map((one) => one.load()));
  redrawCentre();
  await reading;
  if (sameAccount()) fetchedAt = nowIso();
  redrawCentre();
  return { ok: true, signedIn: live.signedIn };
}

export function isReading(): boolean {
  return all.some(({ isLoading }) => isLoading);
}

/** Reads one source anew. Where that fails, what was known stays. */
export async function readAnew<Name extends SourceName>(name: Name): Promise<Replies[Name]> {
  const sameAccount = accountMark();
  const asked = sources[name];
  const { reply: before } = asked;
  const request = ask(name);
  if (!request) throw new Error(unavailable(READERS[name]));
  const reply = await request;
  // What was asked for since knows more.
  if (sameAccount() && !asked.isLoading && asked.reply === before) asked.take({ answer: reply });
  return reply;
}

/** The error's own words, else its status. */
export function wordsOf(error: unknown): string {
  return failureText(error) || `HTTP ${isRecord(error) ? error.status : ''}`;
}

export function unavailable(operation: string): string {
  return `${operation} غير متاحة`;
}

async function readSession(): Promise<Session> {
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

async function answerOf<Name extends SourceName>(name: Name, isBack: boolean): Promise<Answers[Name]> {
  try {
    return (await ask(name)) ?? null;
  } catch (error) {
    // Who comes back before the network reads what was known until the second try.
    if (isBack && cameOf(error) === false) throw error;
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
