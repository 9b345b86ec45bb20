import { listeners } from '../util/listeners';

/** The assistant has changed something on the account, and a reply says so: what this phone shows of it may be old. */
export const receiptsCame = listeners();
