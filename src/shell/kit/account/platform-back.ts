import { listeners } from '../../../util/listeners';

const back = listeners();

/** Runs each time that the platform answers again after it could not be reached. */
export const onPlatformBack = back.add;

export const notePlatformBack = back.tell;
