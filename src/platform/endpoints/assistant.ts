import { post, read, remove } from '../request';
import { DEFAULT_TIMEOUT_MS } from '../transport';

/** The assistant itself: its memory of the conversation, what it can do, who made it, what it wears and browses. */
export const assistant = {
  getServerHistory: () => read<AssistantHistory>('/api/vorla/assistant/history', DEFAULT_TIMEOUT_MS),
  clearServerHistory: () => remove('/api/vorla/assistant/history', DEFAULT_TIMEOUT_MS),

  fetchGuide: () => read<UsageGuide>('/api/vorla/guide'),
  fetchAboutEngineer: () => read<{ bio: string }>('/api/vorla/about-engineer'),

  fetchAvatarOutfit: () => read<AvatarOutfitState>('/api/vorla/avatar-outfit'),
  /** Files the proposal for approval. */
  proposeAvatarOutfit: () => post<AvatarOutfitState>('/api/vorla/avatar-outfit/propose'),

  fetchBrowserStatus: () => read<BrowserStatus>('/api/vorla/browser-status'),
};

/** The latest events of the account's conversation with the assistant. */
export interface AssistantHistory {
  messages?: { role: 'user' | 'assistant'; text: string }[];
}

/** What people can ask for; a guest gets the general one. */
export interface UsageGuide {
  personalized: boolean;
  userName: string;
  /** The number of services. */
  total: number;
  sections: {
    area: string;
    services: { route: string; title: string; summary: string; example: string }[];
  }[];
}

/** The outfit of the day, a text only. */
export interface AvatarOutfitState {
  date: string;
  status: 'approved' | 'proposed' | 'unavailable';
  weather: { temperatureC: number; condition: string } | null;
  outfit: { label: string; reason: string } | null;
  approvalId?: number | null;
}

/** The browser in which the assistant works for the account. */
export interface BrowserStatus {
  ok: boolean;
  active: boolean;
  lastActivityAt: string;
  lastSessionName: string;
}
