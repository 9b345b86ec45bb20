import { accountMark } from '../../../store/account';
import { onPlatformBack } from './platform-back';
import { type Came, triedAgain } from './tried-again';

interface Unsent {
  /** Something of who uses the app now still has to reach the account. */
  isDue: () => boolean;
  send: () => Promise<unknown>;
}

const all: Unsent[] = [];

/**
 * Whatever the device keeps until the account has it enters here. It goes out when the platform is back, before a
 * sign-out and, as long as no answer comes, by itself. Gives what the outcome of each try is told to.
 */
export function sentAgain(unsent: Unsent): (came: Came) => void {
  const { isDue, send } = unsent;
  const sendDue = () => void (isDue() && send());
  const settle = triedAgain(sendDue);
  onPlatformBack(sendDue);
  all.push(unsent);
  // An answer to one of several ends no wait for the others.
  return (came) => {
    if (came === false || !isDue()) settle(came);
  };
}

/** Brings out whatever is due, before a sign-out empties the device. What hangs on another record goes after it. */
export async function sendUnsent(): Promise<void> {
  const sameAccount = accountMark();
  let before = Number.POSITIVE_INFINITY;
  for (let due = allDue(); sameAccount() && due.length > 0 && due.length < before; due = allDue()) {
    before = due.length;
    await Promise.allSettled(due.map(({ send }) => send()));
  }
}

function allDue(): Unsent[] {
  return all.filter(({ isDue }) => isDue());
}
