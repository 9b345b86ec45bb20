let latest: Promise<unknown> = Promise.resolve();

/**
 * Runs what opens, renews or ends the session, one after another: the late answer to an older request would bring its
 * cookie back, or take the new one away.
 */
export function changeSession<Result>(change: () => Promise<Result>): Promise<Result> {
  const result = latest.then(change);
  latest = result.catch(() => undefined);
  return result;
}

/** Resolves once the session is no longer changing, and the app knows whose it is. */
export async function sessionSettled(): Promise<void> {
  for (let seen: unknown; seen !== latest; ) {
    seen = latest;
    await seen;
  }
}
