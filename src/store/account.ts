import { listeners } from '../util/listeners';

/**
 * Accounts change while requests run. Whoever asks takes a mark first, and lets the reply act only while the mark
 * still holds.
 */
type StillHolds = () => boolean;

const change = listeners();
const handOver = listeners<[from: string | undefined, to: string]>();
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

/**
 * Runs when one account has followed another, with the e-mails of both; empty for a guest. Without the first, everything
 * was taken from the device.
 */
export const onHandOver = handOver.add;

/** Tells by their e-mails who has followed whom. Without them, everything was taken from the device. */
export function noteAccountChange(from?: string, to = ''): void {
  account++;
  noteSessionChange();
  change.tell();
  handOver.tell(from, to);
}

export function noteSessionChange(): void {
  session++;
}
