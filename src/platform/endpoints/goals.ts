/*
 * Reads, creates, changes and deletes goals on the platform, translating the device's field names
 * when a goal is created.
 */
import type { Goal } from '../../store/records/goals';
import { asText } from '../../util/text';
import { path } from '../path';
import { patch, post, read, remove } from '../request';
import type { OnPlatform } from './records';

/** The user's goals. */
export const goals = {
  fetchGoals: () => read<{ goals: PlatformGoal[] }>('/api/vorla/goals'),
  // The text comes from `desc`, and from `description` only when `desc` is empty. A progress of
  // 'abc' or undefined is sent as 0, and `done` needs a real true.
  createGoalOnPlatform: (goal: Partial<Goal> & { description?: string }) =>
    post<{ goal: PlatformGoal }>('/api/vorla/goals', {
      title: asText(goal?.title),
      category: asText(goal?.category) || 'other',
      description: asText(goal?.desc || goal?.description),
      answers: goal?.answers || {},
      progress: Number(goal?.progress) || 0,
      done: goal?.done === true,
    }),
  // The changes are sent as they stand, so they must already say `description`, not `desc`.
  updateGoalOnPlatform: (serverId: number, changes: Partial<Omit<PlatformGoal, 'id' | 'createdAt'>>) =>
    patch(path`/api/vorla/goals/${serverId}`, changes),
  deleteGoalOnPlatform: (serverId: number) => remove(path`/api/vorla/goals/${serverId}`),
};

/** What the device calls `desc` has its full name here. */
export type PlatformGoal = Omit<OnPlatform<Goal>, 'desc'> & { description: string };
