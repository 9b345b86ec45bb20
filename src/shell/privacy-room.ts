import { rooms } from './rooms';
import { wipeCard } from './wipe-gate/wipe-card';

/** The privacy room; so far it holds the full wipe. */
rooms.privacy.content = wipeCard;
