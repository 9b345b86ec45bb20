import { asText } from '../../util/text';
import { patch, post, read } from '../request';

/** What the assistant proposes by itself, and the tour of a first start. */
export const suggestions = {
  fetchProactive: () => read<ProactiveReply>('/api/vorla/proactive'),
  dismissProactive: (suggestionId: string) =>
    post('/api/vorla/proactive/dismiss', { suggestionId: asText(suggestionId) }),
  setProactiveEnabled: (enabled: boolean) => patch('/api/vorla/proactive/prefs', { enabled: Boolean(enabled) }),

  fetchTour: () => read<{ ok: boolean; seen: boolean }>('/api/vorla/tour'),
  markTourSeen: () => post('/api/vorla/tour/seen'),
};

export interface ProactiveReply {
  /** False when the user switched the suggestions off. */
  enabled: boolean;
  suggestions: ProactiveSuggestion[];
}

/** Each kind has fields of its own. */
export type ProactiveSuggestion = {
  id: string;
  action?: { type: 'chat' } | { type: 'open'; target: string };
} & (
  | { kind: 'profession-idea'; text: { ar: string; en: string } }
  | { kind: 'approvals-pending'; title: string }
  | { kind: 'automation-due'; title: string; time?: string }
  | { kind: 'memory-pending'; count: number }
);
