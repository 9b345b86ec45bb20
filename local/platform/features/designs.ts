import type { SavedDesign } from '../../../src/platform/endpoints/designs';
import { listing, removing } from '../collection';
import { table } from '../records';

const designs = { table: table<SavedDesign>('designs'), path: '/api/vorla/designs', list: 'designs' };

/** Designs are drawn in a studio that the local platform doesn't have, so there are none to begin with. */
export const designFeatures = [listing(designs), removing(designs)];
