import { path } from '../path';
import { patch, post, read, remove } from '../request';

/** The user's tasks, and how well they get on with them. */
export const tasks = {
  fetchUserTasks: () => read<{ tasks: UserTask[] }>('/api/vorla/user-tasks'),
  /** The task's identity makes it one with the copy that the sync sends. */
  saveUserTask: (task: Pick<UserTask, 'title' | 'date' | 'note'> & { clientId?: string }) =>
    post<{ task: UserTask }>('/api/vorla/user-tasks', task),
  /** What is done counts for today, unless its own day is named. */
  updateUserTask: (serverId: number, changes: Partial<Omit<UserTask, 'id' | 'clientId' | 'createdAt'>>) =>
    patch<{ task: UserTask }>(path`/api/vorla/user-tasks/${serverId}`, changes),
  deleteUserTask: (serverId: number) => remove(path`/api/vorla/user-tasks/${serverId}`),
  fetchTaskAchievements: () => read<TaskAchievements>('/api/vorla/user-tasks/achievements'),
};

export interface UserTask {
  id: number;
  /** The identity by which the account's devices know the task. */
  clientId?: string;
  title: string;
  /** As YYYY-MM-DD, or empty. */
  date: string;
  note: string;
  done: boolean;
  /** The day on which it was done, as YYYY-MM-DD. */
  doneAt: string | null;
  /** What the user wrote when it was done. */
  evidence: string;
  createdAt: string;
}

export interface TaskAchievements {
  total: number;
  done: number;
  doneToday: number;
  /** The days in a row, up to now, on which a task was done. */
  streakDays: number;
}
