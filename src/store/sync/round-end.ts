import { listeners } from '../../util/listeners';

const round = listeners();

/** Runs after each sync round that went well, for what goes to the platform beside it. */
export const onSyncRound = round.add;

export const noteSyncRound = round.tell;
