import { randomUUID } from 'node:crypto';
import type {
  HabitSuggestion,
  IdentityAccessStatus,
  IdentityCard,
  MemoryCard,
  MemoryDuplicateGroup,
  MemoryDuplicates,
  MemorySettings,
  MemorySettingsReply,
} from '../../../src/platform/endpoints/memory';
import { textOf } from '../../../src/util/text';
import { type Asked, type Feature, get, post, put, remove } from '../feature';
import { flag, needed, oneOf, readChanges, readFields, trimmed } from '../fields';
import { single } from '../records';
import type { SharedRow } from '../sync/shared-records';
import { automations } from './automations';

const GROUPS = ['personal', 'work', 'contact', 'preferences', 'other'] as const;
const GROUP_LABELS = { personal: 'شخصي', work: 'عمل', contact: 'تواصل', preferences: 'تفضيلات', other: 'أخرى' };
const CARDS_TO_WARN = 180;
const DAYS_OF_A_HABIT = 3;

const settings = single<MemorySettings>('memory-settings', () => ({ autoCollect: true }));
const dismissed = single('dismissed-duplicates', () => ({ keys: [] as string[] }));
const accesses = single('identity-access', () => ({ memory: null as string | null, soul: null as string | null }));

/** What the account remembers of its user; its devices share the cards as well. */
export const memoryFeatures: Feature[] = [
  get<{ items: MemoryCard[] }>('/api/memory/items', ({ shared }) => ({ items: shared.all('memory').map(toClient) })),
  post<{ item: MemoryCard }>('/api/memory/items', (asked) => ({ item: remember(asked, 'approved') })),
  post<{ item: MemoryCard }>('/api/memory/items/intro', (asked) => ({ item: remember(asked, 'pending') })),
  remove('/api/memory/items/:id', ({ shared, param }) =>
    shared.remove('memory', shared.get('memory', param('id')).names),
  ),

  get<MemorySettingsReply>('/api/memory/settings', ({ my }) => ({ settings: my(settings) })),
  put<MemorySettingsReply>('/api/memory/settings', ({ my, body }) => ({
    settings: Object.assign(my(settings), readChanges(body, { autoCollect: flag })),
  })),

  get<MemoryDuplicates>('/api/memory/duplicates', ({ shared, my }) => {
    const cards = shared.all('memory').map(toClient);
    const groups = duplicatesAmong(cards).filter(({ key }) => !my(dismissed).keys.includes(key));
    return { groups, nearLimit: cards.length >= CARDS_TO_WARN };
  }),
  post('/api/memory/duplicates/dismiss', ({ my, body }) => {
    const { key } = readFields(body, { key: needed(trimmed(2000)) });
    my(dismissed).keys = [...new Set([...my(dismissed).keys, key])];
    return {};
  }),
  get<{ suggestions: HabitSuggestion[] }>('/api/memory/habit-suggestions', (asked) => ({
    suggestions: habitsOf(asked),
  })),

  get<IdentityAccessStatus>('/api/vorla/identity-access', ({ my, shared }) => {
    const lastModifiedAt =
      shared
        .all('memory')
        .map(({ updatedAt }) => updatedAt)
        .sort()
        .at(-1) ?? null;
    const { memory, soul } = my(accesses);
    return { memory: { lastAccessAt: memory, lastModifiedAt }, soul: { lastAccessAt: soul, lastModifiedAt: null } };
  }),
  post('/api/vorla/identity-access/log', ({ my, body }) => {
    const { kind } = readFields(body, { kind: needed(oneOf<IdentityCard, undefined>(['memory', 'soul'], undefined)) });
    my(accesses)[kind] = new Date().toISOString();
    return {};
  }),
];

function remember({ shared, body }: Asked, approval: MemoryCard['approval']): MemoryCard {
  const fields = readFields(body, { text: needed(trimmed(2000)), category: trimmed(60) });
  return toClient(shared.write('memory', [randomUUID()], { ...fields, approval }));
}

function toClient({ id, data }: SharedRow): MemoryCard {
  const group = oneOf(GROUPS, 'other')(data.category, 'category');
  const approval = data.approval === 'pending' ? 'pending' : 'approved';
  return { id, text: textOf(data.text), group, approval };
}

/** Cards that say the same, however it is spaced and capitalised. */
function duplicatesAmong(cards: MemoryCard[]): MemoryDuplicateGroup[] {
  const groups = new Map<string, MemoryCard[]>();
  for (const card of cards) {
    const key = card.text.toLowerCase().replace(/\s+/g, ' ').trim();
    groups.set(key, [...(groups.get(key) ?? []), card]);
  }
  return [...groups]
    .filter(([, same]) => same.length > 1)
    .map(([key, same]) => ({
      key,
      sample: same[0]?.text ?? '',
      categoryLabel: GROUP_LABELS[same[0]?.group ?? 'other'],
      count: same.length,
      ids: same.map(({ id }) => id),
    }));
}

/** What runs every day, and what was done on several days under the same title. */
function habitsOf({ mine, shared }: Asked): HabitSuggestion[] {
  const daily = mine(automations)
    .all()
    .filter(({ kind, note }) => kind === 'recurring' && note)
    .map(({ note, time, runs }) => ({ title: note, source: 'automation' as const, time, days: runs.length }));
  const days = new Map<string, Set<string>>();
  for (const { data } of shared.all('task')) {
    const title = textOf(data.title).trim();
    if (title && data.done) days.set(title, new Set([...(days.get(title) ?? []), textOf(data.doneAt)]));
  }
  const repeated = [...days].filter(([, on]) => on.size >= DAYS_OF_A_HABIT);
  return [...daily, ...repeated.map(([title, on]) => ({ title, source: 'tasks' as const, days: on.size }))];
}
