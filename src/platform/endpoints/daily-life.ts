import { asText } from '../../util/text';
import { given, path } from '../path';
import { read, slowPost } from '../request';
import type { Draft } from './records';

/** The days of the user: meals, habits to give up, the plan, and what came in from elsewhere. */
export const dailyLife = {
  /** Of a day written as YYYY-MM-DD. */
  fetchMeals: (day?: string) => read<DailyMeals>(path`/api/vorla/batch11a/meals${given({ day })}`),
  saveMeal: (meal: (Draft<DailyMeal> & { day: string }) | Removal) =>
    slowPost<{ meal?: DailyMeal }>('/api/vorla/batch11a/meals', meal),

  fetchHabits: () => read<{ habits: HabitPlan[] }>('/api/vorla/batch11a/habits'),
  saveHabit: (plan: Pick<HabitPlan, 'habit' | 'reasons' | 'steps'> | Removal) =>
    slowPost<{ habit?: HabitPlan }>('/api/vorla/batch11a/habits', plan),
  /** Counts a day without the habit. */
  checkinHabit: (id: number, checkin: { day: string }) =>
    slowPost<{ habit: HabitPlan }>(path`/api/vorla/batch11a/habits/${id || ''}/checkin`, checkin),

  fetchDayPlan: (day?: string) => read<{ plan: DayPlan | null }>(path`/api/vorla/batch11a/day-plan${given({ day })}`),
  saveDayPlan: (plan: DayPlan & { day: string }) => slowPost('/api/vorla/batch11a/day-plan', plan),
  /** What the linked sources have for the day. */
  gatherDayPlan: (day: string) =>
    slowPost<DayGatherResult>('/api/vorla/batch11a/day-plan/gather', { day: asText(day) }),

  fetchImports: () => read<{ imports: ImportCard[] }>('/api/vorla/batch11a/imports'),
  /** The card waits for the user's approval. */
  saveImport: (card: Omit<ImportCard, 'id' | 'status'>) =>
    slowPost<{ import: ImportCard }>('/api/vorla/batch11a/imports', card),
  setImportStatus: (id: number, action: 'approve' | 'reject') =>
    slowPost<{ import: ImportCard }>(path`/api/vorla/batch11a/imports/${id || ''}`, { action }),

  fetchSiteCopies: () => read<{ copies: SiteCopyRequest[] }>('/api/vorla/batch11a/site-copies'),
  saveSiteCopy: (request: Draft<SiteCopyRequest>) =>
    slowPost<{ copy: SiteCopyRequest }>('/api/vorla/batch11a/site-copies', request),

  fetchInbox: () => read<Inbox>('/api/vorla/batch11a/inbox'),
  /** Only noted: nothing happens in the mailbox. */
  saveInboxDecision: (decision: InboxDecision) =>
    slowPost<{ decision: InboxDecision }>('/api/vorla/batch11a/inbox/decisions', decision),
  saveMutedSender: (sender: Draft<MutedSender> | Removal) =>
    slowPost<{ muted?: MutedSender }>('/api/vorla/batch11a/inbox/muted', sender),
  previewInbox: () => slowPost<InboxPreviewResult>('/api/vorla/batch11a/inbox/preview'),
};

/** Deletes a record through the operation that saves it. */
export interface Removal {
  action: 'delete';
  id: number;
}

export interface DailyMeals {
  meals: DailyMeal[];
  totalCalories: number | null;
}

export interface DailyMeal {
  id: number;
  name: string;
  /** As the user entered them. */
  calories?: number;
  photoFileId?: string;
}

/** How the user means to give a habit up. */
export interface HabitPlan {
  id: number;
  habit: string;
  reasons: string[];
  steps: string[];
  /** The days without it. */
  checkinDays: number;
}

export interface DayPlan {
  items: string[];
}

export interface DayGatherResult {
  gmail: { connected: boolean; items: { title: string; meta: string; needsReply: boolean }[] };
  calendar: { connected: boolean; items: { title: string; when: string }[] };
  tasks: string[];
}

/** What another tool knows about the user. */
export interface ImportCard {
  id: number;
  /** The tool's name. */
  source: string;
  title: string;
  content: string;
  fileId?: string;
  status: 'pending' | 'approved' | 'rejected';
}

export interface SiteCopyRequest {
  id: number;
  url: string;
  title: string;
}

export interface Inbox {
  decisions: InboxDecision[];
  muted: MutedSender[];
}

export interface InboxDecision {
  sender: string;
  subject: string;
  decision: 'reply' | 'later' | 'archive' | 'mute';
}

export interface MutedSender {
  id: number;
  sender: string;
}

export interface InboxPreviewResult {
  /** Whether a mailbox is linked. */
  connected: boolean;
  items: {
    title: string;
    /** The sender, then " — " and what else is known. */
    meta: string;
    muted: boolean;
    needsReply: boolean;
  }[];
}
