import { isRecord } from '../util/record';
import { textOf } from '../util/text';

/** What a refusal for want of a session means to the user. */
export const SESSION_ENDED = 'انتهت الجلسة، سجّل الدخول من جديد';

/** Why a platform call failed; the message may be shown as it stands. */
export class PlatformError extends Error {
  readonly timeout: boolean;
  /** Names a refusal that was made on the device already. */
  readonly code?: string;
  /** With status 401: the session may still be alive, since its renewal got no real answer. */
  sessionUnknown?: true;

  constructor(
    message: string,
    /** The status of a refused request; 0 when no answer came. */
    readonly status?: number,
    { timeout = false, code }: { timeout?: boolean; code?: string } = {},
  ) {
    super(message);
    this.timeout = timeout;
    this.code = code;
  }
}

export function timedOut(message = 'BRIDGE_TIMEOUT'): PlatformError {
  return new PlatformError(message, 0, { timeout: true });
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
