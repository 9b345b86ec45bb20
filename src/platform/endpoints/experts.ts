import { asText } from '../../util/text';
import { path } from '../path';
import { patch, post, read, readList, remove } from '../request';

/** What the experts do, the tasks that they are given, and what they may know of the user. */
export const experts = {
  fetchExpertsNow: () => read<ExpertsNow>('/api/vorla/experts-now'),
  fetchExpertsProgress: () => read<{ rows: ExpertProgress[] }>('/api/vorla/experts-progress'),
  fetchExpertCards: () => readList<ExpertCard>('/api/vorla/expert-cards', 'cards'),

  fetchExpertAppointments: () => read<{ appointments: ExpertAppointment[] }>('/api/vorla/expert-appointments'),
  createExpertAppointment: (expertId: string, task: string) =>
    post<{ appointment: ExpertAppointment }>('/api/vorla/expert-appointments', {
      expertId: asText(expertId),
      task: asText(task),
    }),
  cancelExpertAppointment: (id: number) => remove(path`/api/vorla/expert-appointments/${id || ''}`),

  fetchExpertConsent: () => read<ExpertConsent>('/api/vorla/expert-consent'),
  saveExpertConsent: (granted: boolean) =>
    patch<ExpertConsent>('/api/vorla/expert-consent', { granted: Boolean(granted) }),
};

export interface ExpertsNow {
  pendingApprovals: WaitingWork[];
  pendingSkillBuilds: WaitingWork[];
  dueAutomations: { actionLabel?: string; action: string; time: string }[];
}

export interface WaitingWork {
  id: number;
  title?: string;
  action: string;
}

export interface ExpertProgress {
  expertType: 'skill-build' | 'automation' | 'approvals';
  task: string;
  status: 'pending' | 'executing' | 'due';
  /** In percent. */
  progress: number;
  /** How much access the work needs. */
  level: number;
}

/** An appointment as the home screen shows it, with the approval that it hangs on. */
export interface ExpertCard {
  id: number;
  expertName: string;
  task: string;
  status: 'thinking' | 'working' | 'done' | 'failed';
  /** While it is pending, the user can still decide. */
  approvalStatus: string;
  approvalId: number;
  approvalTitle?: string;
  approvalSummary?: string;
  decidedAt?: string;
  executedAt?: string;
  error?: string;
  result?: unknown;
}

export interface ExpertAppointment {
  id: number;
  expertId: string;
  expertName: string;
  task: string;
  status: 'pending' | 'approved' | 'rejected' | 'expired' | 'cancelled' | 'failed';
  approvalId: number;
}

/** Whether the experts may use personal data; null until the user has decided. */
export interface ExpertConsent {
  granted: boolean | null;
}
