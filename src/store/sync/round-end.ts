const listeners: (() => void)[] = [];

/** Runs after each sync round that went well, for what goes to the platform beside it. */
export function onSyncRound(listener: () => void): void {
  listeners.push(listener);
}

export function noteSyncRound(): void {
  for (const listener of listeners) listener();
}
