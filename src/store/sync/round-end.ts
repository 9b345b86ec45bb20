import { listeners } from '../../util/listeners';

const round = listeners<[isFirst?: boolean]>();

/**
 * Runs after each sync round that went well, for what goes to the platform beside it. After the first, all that the account
 * holds is here.
 */
export const onSyncRound = round.add;

export const noteSyncRound = round.tell;
