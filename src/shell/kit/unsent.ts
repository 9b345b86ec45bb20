interface Road {
  /** Something of who uses the app now still has to reach the account. */
  isDue: () => boolean;
  send: () => Promise<unknown>;
}

/** Every list that sends its changes by itself enters here. */
export const roads: Road[] = [];

/** Brings out whatever is due, before a sign-out empties the device. What hangs on another record goes after it. */
export async function sendUnsent(): Promise<void> {
  let before = Number.POSITIVE_INFINITY;
  for (let due = dueRoads(); due.length > 0 && due.length < before; due = dueRoads()) {
    before = due.length;
    await Promise.allSettled(due.map(({ send }) => send()));
  }
}

function dueRoads(): Road[] {
  return roads.filter(({ isDue }) => isDue());
}
