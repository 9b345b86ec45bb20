import type { api } from '../../platform/request';
import { isRecord } from '../../util/record';

/** What the skills need of the platform client. */
export interface Client {
  api: typeof api;
}

/** The client that a caller brought, if it can send anything. */
export function clientOf(platform: unknown): Client | undefined {
  return isRecord(platform) && typeof platform.api === 'function' ? (platform as unknown as Client) : undefined;
}
