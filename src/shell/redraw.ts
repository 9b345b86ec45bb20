import { listeners } from '../util/listeners';

const steps = listeners();

/** Adds a step to the full redraw, after those that are there already. */
export const onRedraw = steps.add;

/** Draws everything that is shown again, after a change of language or account or of what several places show. */
export const renderAll = steps.tell;
