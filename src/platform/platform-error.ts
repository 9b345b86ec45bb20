import { isRecord } from '../util/record';
import { textOf } from '../util/text';

/** Why a platform call failed; the message may be shown as it stands. */
export class PlatformError extends Error {
  constructor(
    message: string,
    /** The status of a refused request; 0 when no answer came. */
    readonly status?: number,
    readonly timeout = false,
  ) {
    super(message);
  }
}

export function timedOut(message = 'BRIDGE_TIMEOUT'): PlatformError {
  return new PlatformError(message, 0, true);
}

export function statusOf(error: unknown): number | undefined {
  return error instanceof PlatformError ? error.status : undefined;
}

export function messageOf(error: unknown): string {
  return error instanceof Error ? error.message : String(error ?? '');
}

/** The platform's own word for a failure: the `error` of its reply. */
export function errorTextOf(data: unknown): string {
  return isRecord(data) ? textOf(data.error) : '';
}
