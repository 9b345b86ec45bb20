import { listeners } from '../util/listeners';

const change = listeners();

/** Runs when what waits for the user has changed: a request came or was decided, or quiet mode switched. */
export const onWaitingChange = change.add;

export const noteWaitingChange = change.tell;
