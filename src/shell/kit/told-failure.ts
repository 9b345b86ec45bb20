import type { Withdraw } from './toast';

/** The toast of the last failure, and the control that it is about. */
let last: { withdraw: Withdraw; of: unknown; key: unknown } | undefined;

/** Remembers what a toast says of a failure: it is taken back once the same control is tried again. */
export function noteFailure(withdraw: Withdraw, of: unknown, key?: unknown): void {
  last = { withdraw, of, key };
}

/** Else it would stand beside what has worked since, which may say nothing of itself. */
export function takeBackFailure(of: unknown, key?: unknown): void {
  if (last && last.of === of && last.key === key) last.withdraw();
}
