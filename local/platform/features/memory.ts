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
import { oneSpelling } from '../../../src/util/spelling';
import { textOf } from '../../../src/util/text';
import { ammanDay } from '../../../src/util/time';
import { type Asked, type Feature, get, post, put, remove } from '../feature';
import { flag, needed, oneOf, readChanges, readFields, trimmed } from '../fields';
import { forReader, languageOf } from '../language-of';
import { single } from '../records';
import type { SharedData, SharedRow } from '../sync/shared-records';
import { type Approval, acts, approvals, askApproval, close } from './approvals';
import { automations } from './automations';
import { factIn } from './memory-facts';
import { professionOf } from './profile';

const GROUPS = ['personal', 'work', 'contact', 'preferences', 'other'] as const;
const GROUP_LABELS = {
  personal: { ar: 'شخصي', en: 'Personal' },
  work: { ar: 'عمل', en: 'Work' },
  contact: { ar: 'تواصل', en: 'Contact' },
  preferences: { ar: 'تفضيلات', en: 'Preferences' },
  other: { ar: 'أخرى', en: 'Other' },
};
/** What else the app calls the kinds of cards. */
const GROUPS_OF_CATEGORIES = new Map([
  ['tasks', 'work'],
  ['style', 'preferences'],
] as const) as Map<string, (typeof GROUPS)[number]>;
const CARDS_TO_WARN = 180;
const DAYS_OF_A_HABIT = 3;

const settings = single<MemorySettings>('memory-settings', () => ({ autoCollect: true }));
const dismissed = single('dismissed-duplicates', () => ({ keys: [] as string[] }));
const accesses = single('identity-access', () => ({ memory: null as string | null, soul: null as string | null }));

/** What the account remembers of its user; its devices share the cards as well. */
export const memoryFeatures: Feature[] = [
  get<{ items: MemoryCard[] }>('/api/memory/items', (asked) => ({
    // The newest first, and before them what waits for the user's word.
    items: [...cardsOf(asked), ...waitingAnswers(asked).map(waitingCard)].reverse(),
  })),
  post<{ item: MemoryCard }>('/api/memory/items', (asked) => ({
    item: toClient(asked, add(asked.shared, given(asked.body))),
  })),
  post('/api/memory/items/intro', async (asked) => {
    const { text, category } = given(asked.body);
    const request = {
      action: 'memory.save',
      title: forReader(asked, { ar: 'حفظ جوابك في الذاكرة', en: 'Save your answer in the memory' }),
      summary: text,
      subject: { category },
    } as const;
    return { item: waitingCard(await askApproval(asked, request)) };
  }),
  remove('/api/memory/items/:id', (asked) => {
    const { shared, param } = asked;
    const waiting = waitingAnswers(asked).find(({ id }) => String(id) === param('id'));
    if (waiting) close(waiting, 'cancelled');
    else shared.erase('memory', shared.get('memory', param('id')).names);
    return {};
  }),

  get<MemorySettingsReply>('/api/memory/settings', ({ my }) => ({ settings: my(settings) })),
  put<MemorySettingsReply>('/api/memory/settings', ({ my, body }) => ({
    settings: Object.assign(my(settings), readChanges(body, { autoCollect: flag })),
  })),

  get<MemoryDuplicates>('/api/memory/duplicates', (asked) => {
    const cards = cardsOf(asked);
    const groups = duplicatesAmong(asked, cards).filter(({ key }) => !asked.my(dismissed).keys.includes(key));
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

/** The answers to the introduction's questions become cards when the user says yes. */
acts['memory.save'] = async ({ shared }, { summary, subject }) => {
  add(shared, { text: summary, category: textOf(subject.category) });
  return { ar: `حُفظ في ذاكرتك: ${summary}`, en: `Saved in your memory: ${summary}` }[languageOf(summary)];
};

export function waitingAnswers({ mine }: Pick<Asked, 'mine'>): Approval[] {
  return mine(approvals)
    .all()
    .filter(({ action, status }) => action === 'memory.save' && status === 'pending');
}

/** What the assistant goes by when it answers. */
export function rememberedCards({ shared }: Pick<Asked, 'shared'>): string[] {
  return shared.all('memory').map(({ data }) => `• ${textOf(data.text)}`);
}

/** Keeps what a message tells of its writer, unless they don't want that. */
export function collectFact(asked: Pick<Asked, 'my' | 'mine' | 'shared'>, message: string): void {
  const fact = asked.my(settings).autoCollect ? factIn(message) : undefined;
  const isKnown = fact && asked.shared.all('memory').some(({ data }) => sameWords(data.text) === sameWords(fact.text));
  if (!fact || isKnown) return;
  add(asked.shared, { ...fact, origin: 'auto', profession: professionOf(asked), sourceRef: ammanDay() });
}

function given(body: unknown) {
  return readFields(body, { text: needed(trimmed(2000)), category: trimmed(60) });
}

function add(shared: Asked['shared'], data: SharedData): SharedRow {
  return shared.write('memory', [randomUUID()], data);
}

function cardsOf(asked: Asked): MemoryCard[] {
  return asked.shared.all('memory').map((row) => toClient(asked, row));
}

function toClient(asked: Asked, { id, data }: SharedRow): MemoryCard {
  const { text, category, origin, profession, sourceRef } = data;
  return {
    id,
    text: textOf(text),
    group: groupOf(category),
    approval: 'approved',
    ...(origin === 'auto' && {
      origin,
      originLabel: forReader(asked, { ar: 'من المحادثة', en: 'From the chat' }),
      profession: textOf(profession),
      sourceRef: textOf(sourceRef),
    }),
  };
}

function waitingCard({ id, summary, subject, status }: Approval): MemoryCard {
  const approval = status === 'pending' ? 'pending' : 'approved';
  return { id, text: summary, group: groupOf(subject.category), approval };
}

function groupOf(category: unknown): (typeof GROUPS)[number] {
  return GROUPS_OF_CATEGORIES.get(textOf(category)) ?? oneOf(GROUPS, 'other')(category, 'category');
}

function sameWords(text: unknown): string {
  return oneSpelling(textOf(text)).replace(/\s+/g, ' ');
}

/** Cards that say the same, however it is spaced and spelled. */
function duplicatesAmong(asked: Asked, cards: MemoryCard[]): MemoryDuplicateGroup[] {
  const groups = new Map<string, MemoryCard[]>();
  for (const card of cards) {
    const key = sameWords(card.text);
    groups.set(key, [...(groups.get(key) ?? []), card]);
  }
  return [...groups]
    .filter(([, same]) => same.length > 1)
    .map(([key, same]) => ({
      key,
      sample: same[0]?.text ?? '',
      categoryLabel: forReader(asked, GROUP_LABELS[same[0]?.group ?? 'other']),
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
  const habits = [...daily, ...repeated.map(([title, on]) => ({ title, source: 'tasks' as const, days: on.size }))];
  const cards = shared.all('memory').map(({ data }) => textOf(data.text));
  return habits.filter(({ title }) => !cards.some((text) => text.endsWith(`: ${title}`)));
}
