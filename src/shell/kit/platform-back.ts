const listeners: (() => void)[] = [];

/** Runs each time that the platform answers again after it could not be reached. */
export function onPlatformBack(listener: () => void): void {
  listeners.push(listener);
}

export function notePlatformBack(): void {
  for (const listener of listeners) listener();
}
