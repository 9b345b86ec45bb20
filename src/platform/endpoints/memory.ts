import { asText } from '../../util/text';
import { path } from '../path';
import { jsonApi, post, read, remove } from '../request';

/** What the account remembers of its user, and who looked at it. */
export const memory = {
  fetchMemoryItems: () => read<{ items: MemoryCard[] }>('/api/memory/items?status=all'),
  saveMemoryItem: (text: string, category?: string) =>
    post('/api/memory/items', { text: asText(text), category: asText(category) || 'tasks' }),
  /** Waits for the user's approval. */
  addIntroMemoryItem: (text: string, category?: string) =>
    post('/api/memory/items/intro', { text: asText(text), category: asText(category) || 'preferences' }),
  deleteMemoryItem: (id: number) => remove(path`/api/memory/items/${id}`),

  fetchMemorySettings: () => read<MemorySettingsReply>('/api/memory/settings'),
  saveMemorySettings: (changes: Partial<MemorySettings>) =>
    jsonApi<MemorySettingsReply>('/api/memory/settings', 'PUT', changes ?? {}),

  fetchMemoryDuplicates: () => read<MemoryDuplicates>('/api/memory/duplicates'),
  dismissMemoryDuplicates: (key: string) => post('/api/memory/duplicates/dismiss', { key: asText(key) }),
  fetchHabitSuggestions: () => read<{ suggestions: HabitSuggestion[] }>('/api/memory/habit-suggestions'),

  fetchIdentityAccess: () => read<IdentityAccessStatus>('/api/vorla/identity-access'),
  logIdentityAccess: (kind: IdentityCard) => post('/api/vorla/identity-access/log', { kind: asText(kind) }),
};

export interface MemoryCard {
  id: number;
  text: string;
  group?: 'personal' | 'work' | 'contact' | 'preferences' | 'other';
  /** A card that was collected from the conversation says "auto". */
  origin?: string;
  originLabel?: string;
  /** The user's profession when the card was collected. */
  profession?: string;
  approval?: 'pending' | 'approved';
  /** Where the card came from, as a short text. */
  sourceRef?: string;
}

export interface MemorySettings {
  /** Whether cards are collected from the conversation. */
  autoCollect: boolean;
}

export interface MemorySettingsReply {
  settings: MemorySettings;
}

export interface MemoryDuplicates {
  groups: MemoryDuplicateGroup[];
  /** The account's memory is nearly full. */
  nearLimit: boolean;
}

export interface MemoryDuplicateGroup {
  key: string;
  /** The text that is there more than once. */
  sample: string;
  categoryLabel: string;
  count: number;
  /** Of the cards; a merge keeps the first. */
  ids: number[];
}

/** Something that the user does again and again. */
export interface HabitSuggestion {
  title: string;
  source: 'automation' | 'tasks';
  time?: string;
  /** On how many days it was done. */
  days: number;
}

/** The two cards that tell who the assistant is to its user. */
export type IdentityCard = 'memory' | 'soul';

export interface IdentityAccessStatus extends Record<IdentityCard, CardAccess> {
  ok: boolean;
}

interface CardAccess {
  lastAccessAt: string | null;
  lastModifiedAt: string | null;
}
