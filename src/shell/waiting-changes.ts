const listeners: (() => void)[] = [];

/** Runs when what waits for the user has changed: a request was decided, or quiet mode switched. */
export function onWaitingChange(listener: () => void): void {
  listeners.push(listener);
}

export function noteWaitingChange(): void {
  for (const listener of listeners) listener();
}
