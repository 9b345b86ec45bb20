import type { PlatformGoal } from '../platform/endpoints/goals';
import { policies } from '../shell/kit/account/account-rows';
import { collection } from '../shell/kit/account/collection';
import { onRedraw } from '../shell/redraw';
import { noteAudit } from '../store/audit';
import { state } from '../store/live-state';
import { type Goal, goal } from '../store/records/goals';
import { renderDockPanel } from './dock';

export const goals = collection({
  list: () => state.goals,
  normalize: goal,
  redraw: renderDockPanel,
  policy: policies.complete,
  notes: { created: 'goalSavedLocalOnly', changed: 'goalSyncFailed' },
  madeOf: ['title', 'desc', 'category', 'answers', 'progress', 'done'],
  sameBy: ['title', 'desc', 'category'],
  create: (record) => window.BexaroPlatform?.createGoalOnPlatform(record).then((reply) => reply?.goal),
  changes: {
    update: {
      whole: true,
      send: (serverId: number, { title, category, desc, answers, progress, done }: Goal) =>
        window.BexaroPlatform?.updateGoalOnPlatform(serverId, {
          title,
          category,
          description: desc,
          answers,
          progress,
          done,
        }),
    },
  },
  remove: (serverId) => window.BexaroPlatform?.deleteGoalOnPlatform(serverId),
  pull: () => window.BexaroPlatform?.fetchGoals().then((reply) => reply?.goals),
  fieldsOf: ({ title, description, category, answers, progress, done, createdAt }: PlatformGoal) => ({
    title,
    desc: description,
    category,
    answers,
    progress,
    done,
    createdAt,
  }),
});
onRedraw(goals.pullOnce);

export function changeGoal(record: Goal, fields: Partial<Goal>): void {
  if (fields.done && state.goalsTrack) noteAudit('إنجاز هدف', record.title);
  goals.change(record, fields, 'update');
}
