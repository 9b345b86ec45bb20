import type { MeResponse } from '../../platform/session';

export type AccountUser = NonNullable<MeResponse['user']>;

/**
 * A value that the account shares with its devices. The field is called as the account is asked, and gives what becomes
 * of the answer: the account's value is taken over, unless it changed here meanwhile, and what the account lacks is
 * sent. A failure to send leads to another try when the platform is back.
 */
export type AccountField = () => (user: AccountUser) => unknown;
