import { noteSessionChange, sessionMark } from '../store/account';
import { canUseApp, isGuest } from '../store/roles';
import { isRefusal, isRefusedSignIn } from '../util/refusal';
import { textOf } from '../util/text';
import { forgetStart } from './browser-sign-in';
import { statusOf } from './platform-error';
import { jsonApi, read } from './request';
import { changeSession } from './session-changes';
import { forgetSignOut, settleSignOut } from './sign-out';

export interface MeResponse {
  user?: Partial<AccountProfile> & {
    id?: number | string;
    email?: string;
    /** In the platform's words. Only who has one is signed in. */
    role?: string;
    /** The dialect of written replies, once the account has chosen one. */
    dialect?: string;
    /** The account's workspaces, as a list or its JSON text. */
    workspaces?: unknown;
    /** Whether a wipe of the device asks for its owner. */
    wipeProtection?: boolean;
  };
  /** The assistant's language model, as the platform is set up. */
  ai?: {
    configured?: boolean;
    model?: string;
    provider?: string;
    missingKeys?: { gemini?: string[]; provider?: string[] };
  };
}

/** What the user told about themselves; null where it was never said, or taken back. */
export interface AccountProfile {
  name: string;
  /** The first of the professions. */
  profession: string;
  professions: string[];
  /** As YYYY-MM-DD. */
  birthDate: string | null;
  isStudent: boolean | null;
  workHours: string | null;
}

export interface SignedInUser {
  role: string;
  name: string;
  email: string;
}

export type SessionCheckResult =
  ({ signedIn: true; unknown: false } & SignedInUser) | { signedIn: false; unknown: boolean };

let askedNow: Promise<MeResponse | null> | undefined;

/**
 * Who is signed in. A session whose sign-out the platform has not heard of ends first; where the platform refuses that,
 * nobody is signed in here all the same. Those who ask at the same moment share the answer.
 */
export function me(): Promise<MeResponse | null> {
  if (!askedNow) {
    askedNow = settleSignOut().then(whoIsThere, (error: unknown) => {
      if (isRefusal(error)) return null;
      throw error;
    });
    queueMicrotask(() => {
      askedNow = undefined;
    });
  }
  return askedNow;
}

/** As `me`, for the session that has just been opened. */
export function whoIsThere(): Promise<MeResponse | null> {
  return read('/api/auth/me');
}

/** Nobody has told yet whose session the host app holds. */
let ownerUnknown = false;

/** Asks the platform for a new session, in the place of the one before. */
export async function openSession<Reply>(path: string, proof: object, timeoutMs?: number): Promise<Reply | null> {
  const before = ownerUnknown;
  ownerUnknown = true;
  const reply = await jsonApi<Reply>(path, 'POST', proof, timeoutMs).catch((error: unknown) => {
    // Without a clear refusal the session may have been opened, and only the answer was lost.
    if (isRefusedSignIn(error)) ownerUnknown = before;
    throw error;
  });
  forgetSignOut();
  noteSessionChange();
  return reply;
}

/** Learns whose the session is, where a sign-in ended without a word on that. */
export async function knowOwner(ask = me): Promise<SignedInUser | undefined> {
  return ownerUnknown ? readSession(ask) : undefined;
}

/** Asks the platform who is signed in, if anybody, and tells the app. */
export async function readSession(ask = me): Promise<SignedInUser | undefined> {
  const sameSession = sessionMark();
  const user = (await ask())?.user;
  if (!user?.role) return undefined;
  const signedIn = { role: user.role, name: textOf(user.name), email: textOf(user.email) };
  // After a sign-in or a sign-out, an answer from before says nothing about who uses the app now.
  if (sameSession()) pushRole(signedIn);
  return signedIn;
}

/** Makes the app's own copy of the session follow the platform's. */
export function pushRole({ role, name, email }: SignedInUser): void {
  // What they began in the browser before would put another account in the place of this one.
  if (ownerUnknown || isGuest()) forgetStart();
  ownerUnknown = false;
  try {
    window.BexaroBridge?.setRole(role, name, email);
  } catch (fault) {
    console.error(fault);
  }
  if (!canUseApp(role)) leaveSession();
}

/** A guest's requests must not go out in the name of such an account. */
function leaveSession(): void {
  const sameSession = sessionMark();
  changeSession(async () => sameSession() && jsonApi('/api/auth/logout', 'POST', {})).catch(console.error);
}

export async function checkSessionSignedIn(): Promise<SessionCheckResult> {
  try {
    const user = await readSession();
    return user ? { signedIn: true, unknown: false, ...user } : { signedIn: false, unknown: false };
  } catch (error) {
    return { signedIn: false, unknown: statusOf(error) !== 401 };
  }
}
