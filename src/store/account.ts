import { listeners } from '../util/listeners';

/**
 * Accounts change while requests run. Whoever asks takes a mark first, and lets the reply act only while the mark
 * still holds.
 */
type StillHolds = () => boolean;

const change = listeners();
const nextPerson = listeners();
let account = 0;
let session = 0;

/** Holds while the same account, or the same guest, uses the app. */
export function accountMark(): StillHolds {
  const asked = account;
  return () => asked === account;
}

/**
 * Holds until the next sign-in or sign-out, also of the same account: what an older session was told means nothing
 * then.
 */
export function sessionMark(): StillHolds {
  const asked = session;
  return () => asked === session;
}

/** Runs at every change of account, to drop what is kept in memory for the one before. */
export const onAccountChange = change.add;

/** The same for what somebody has typed and not sent: a guest who signs in goes on with it. */
export const onNextPerson = nextPerson.add;

export function noteAccountChange(isGuestsSignIn = false): void {
  account++;
  noteSessionChange();
  change.tell();
  if (!isGuestsSignIn) nextPerson.tell();
}

export function noteSessionChange(): void {
  session++;
}
