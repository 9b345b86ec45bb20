import { APP_VERSION } from '../store';
import { path } from './path';
import { read, remove } from './request';
import { DEFAULT_TIMEOUT_MS } from './transport';

/**
 * The platform's plain operations, one request each. Each row resolves with the reply, or null when it is empty:
 *
 *     fetchGoals: () => read<{ goals: Goal[] }>('/api/vorla/goals'),
 *     updateGoal: (id: number, patch: GoalPatch) => jsonApi(path`/api/vorla/goals/${id}`, 'PATCH', patch),
 */
export const endpoints = {
  getLatestAppVersion: () =>
    read<LatestVersionInfo>(path`/api/vorla/app/latest-version${{ current: APP_VERSION }}`, DEFAULT_TIMEOUT_MS),

  getServerHistory: () => read<AssistantHistory>('/api/vorla/assistant/history', DEFAULT_TIMEOUT_MS),
  clearServerHistory: () => remove('/api/vorla/assistant/history', DEFAULT_TIMEOUT_MS),
};

export interface LatestVersionInfo {
  /** False when the platform has no usable answer. */
  ok?: boolean;
  updateAvailable?: boolean;
  force?: boolean;
  latest?: string;
  apkReady?: boolean;
  /** An absolute address, or a path on the platform. */
  apkUrl?: string;
}

/** The latest events of the account's conversation with the assistant. */
export interface AssistantHistory {
  messages?: { role: 'user' | 'assistant'; text: string }[];
}
