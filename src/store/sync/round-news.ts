import { listeners } from '../../util/listeners';
import type { Conversation } from '../app-state';
import type { SyncChange } from './protocol';

/* What a sync round comes upon on its way, whoever started it. */

/** A page of what other devices changed has come in. */
export const pageMerged = listeners();

/** Another device put the open conversation into the trash or the archive. */
export const closedElsewhere = listeners<[Conversation]>();

/** These changes are too large for the platform, each by itself, and stay here. */
export const tooLarge = listeners<[SyncChange[]]>();
