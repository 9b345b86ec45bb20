import { isNumber } from '../../util/number';
import { oneOf } from '../../util/text';
import { path } from '../path';
import { read } from '../request';

/** What the assistant has done, and the day that it sums up. */
export const activity = {
  fetchActivityLog,
  fetchActivityLogItem: async (id: string) =>
    (await read<{ item?: ActivityLogDetail }>(path`/api/vorla/activity-log/${id}`))?.item ?? null,
  fetchWorkLog: () => read<WorkLogReport>('/api/vorla/work-log'),
  fetchMorningSummary: () => read<MorningSummary>('/api/vorla/morning-summary'),
};

/** The offset is that of the device's clock, in minutes east of UTC: it decides which day is today. */
async function fetchActivityLog(filter: ActivityLogFilter, tzOffsetMin?: number): Promise<ActivityLog> {
  const offset = Math.round(Number(tzOffsetMin));
  const query = {
    filter: oneOf(filter, ['today', 'yesterday', 'twoDays'], 'all'),
    limit: 100,
    tzOffset: isNumber(offset) ? offset : undefined,
  };
  const reply = await read<ActivityLog>(path`/api/vorla/activity-log${query}`);
  return Array.isArray(reply?.items) ? reply : { ...reply, items: [], total: 0 };
}

export type ActivityLogFilter = 'today' | 'yesterday' | 'twoDays' | 'all';

export interface ActivityLog {
  items: ActivityLogItem[];
  total: number;
}

export interface ActivityLogItem {
  id: string;
  title: string;
  description?: string;
  /** Any other one means partly done. */
  status: 'done' | 'failed' | 'pending' | 'running' | 'partial';
  /** An operation of the platform itself, or a task from the conversation. */
  source: 'platform' | 'chat';
  /** A time without a zone is UTC. */
  createdAt: string;
  durationMs?: number;
}

/** The commands that a task ran, by the agent that ran them. */
export interface ActivityLogDetail {
  groups: {
    /** "MAIN", "SUBAGENT" or another, which then has a label. */
    key: string;
    label?: string;
    commands: { ok: boolean; label: string; detail?: string; duration?: string; durationMs: number }[];
  }[];
}

export interface WorkLogReport {
  /** The days with which each task's own is compared. */
  today: string;
  yesterday: string;
  groups: { key: 'skill-build' | 'approvals' | 'automation'; tasks: WorkLogTask[] }[];
}

export interface WorkLogTask {
  title: string;
  status: 'pending' | 'running' | 'done' | 'failed' | 'rejected' | 'expired';
  day: string;
  /** In UTC, as YYYY-MM-DD HH:MM:SS; so are the times of the steps. */
  createdAt: string;
  time?: string;
  steps: {
    name: 'requested' | 'decided' | 'executed' | 'due' | 'lastRun';
    at?: string;
    ok?: boolean;
    detail?: string;
  }[];
}

export interface MorningSummary {
  date: string;
  sections: Partial<Record<'received' | 'answered' | 'talkedWith' | 'todo', MorningSection>>;
}

export interface MorningSection {
  /** False when the platform knows nothing about it. */
  hasData: boolean;
  count: number;
  items: { text?: string; title?: string; time?: string; action?: string }[];
}
