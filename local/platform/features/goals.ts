import type { PlatformGoal } from '../../../src/platform/endpoints/goals';
import { goal } from '../../../src/store/records/goals';
import { collection } from '../collection';
import { deviceFields } from '../device-fields';
import { needed, trimmed } from '../fields';
import { table } from '../records';

export const goalFeatures = collection({
  table: table<PlatformGoal>('goals'),
  path: '/api/vorla/goals',
  list: 'goals',
  item: 'goal',
  newestFirst: true,
  fields: { ...deviceFields(goal, 'desc'), title: needed(trimmed(120)), description: trimmed(500) },
});
