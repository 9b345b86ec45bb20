import { vi } from 'vitest';

/** Somebody puts the phone away, or takes it up again. */
export function putAway(isAway: boolean): void {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isAway);
  document.dispatchEvent(new Event('visibilitychange'));
}
