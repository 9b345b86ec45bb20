import type { Withdraw } from '../toast';

interface Told {
  withdraw: Withdraw;
  /** The control that it is about. */
  of: unknown;
  key: unknown;
  /** Whether what got no answer turns out to have worked. */
  hasWorked: (() => boolean) | undefined;
}

/** The toast of the last failure. */
let last: Told | undefined;

/** Remembers what a toast says of a failure: it is taken back once the same control is tried again, or has worked after all. */
export function noteFailure(withdraw: Withdraw, of: unknown, key?: unknown, hasWorked?: () => boolean): void {
  last = { withdraw, of, key, hasWorked };
}

/** Else it would stand beside what has worked since, which may say nothing of itself. */
export function takeBackFailure(of: unknown, key?: unknown): void {
  if (last && ((last.of === of && last.key === key) || last.hasWorked?.())) last.withdraw();
}
