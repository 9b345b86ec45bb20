/*
 * Offers prompts, ideas, a study list and hair tools according to the account's profession. The
 * study has three sources: the catalogue, the user's own items, and a general draft. Requests
 * reach the stored study through draftOf, which starts it anew when the profession has changed,
 * and studyOf turns it into the reply. Dismissed ideas are kept in one list for both kinds of
 * ideas.
 */
import { randomUUID } from 'node:crypto';
import type {
  DyeMix,
  HairColor,
  ProfessionIdea,
  ProfessionPrompt,
  ProfessionStudy,
  StudyProgress,
} from '../../../src/platform/endpoints/profession';
import type { BilingualText } from '../../../src/platform/endpoints/records';
import { adding, removing } from '../collection';
import { type Asked, type Feature, get, patch, post } from '../feature';
import { flag, needed, readFields, texts, trimmed, written } from '../fields';
import { single, type Table, table } from '../records';
import { Refusal } from '../refusal';
import { draftStudy, knownProfession, SMALL_BUSINESS_IDEAS } from './profession-catalogue';
import { professionOf } from './profile';

interface Study {
  /** The profession that the draft is about: another one begins anew. */
  profession: string;
  /**
   * Null until the user saves a list, and studyOf then falls back to the general draft; an empty
   * list is a choice and stays empty.
   */
  items: BilingualText[] | null;
  notes: string;
  reviewed: boolean;
  done: string[];
}

/**
 * The done array is shared by every study that starts from here, so it must be replaced and never
 * pushed into.
 */
const noStudy = { items: null, notes: '', reviewed: false, done: [] };
const study = single<Study>('profession-study', () => ({ profession: '', ...noStudy }));
const dismissed = single('dismissed-ideas', () => ({ ids: [] as string[] }));

const NEWEST = 5;

const colors = {
  table: table<HairColor>('hair-colors'),
  path: '/api/vorla/hair-tools/colors',
  list: 'colors',
  item: 'color',
  fields: { name: needed(written), hex: written, note: written },
};
const mixes = {
  table: table<DyeMix>('dye-mixes'),
  path: '/api/vorla/hair-tools/mixes',
  list: 'mixes',
  item: 'mix',
  fields: { name: needed(written), formula: written, note: written },
};

/** What the platform has for the account's profession. */
export const professionFeatures: Feature[] = [
  get<{ prompts: ProfessionPrompt[] }>('/api/vorla/profession-actions', (asked) => ({
    prompts: knownProfession(professionOf(asked))?.prompts ?? [],
  })),
  get<{ ideas: ProfessionIdea[] }>('/api/vorla/profession-ideas', (asked) => ({
    ideas: openIdeas(asked, knownProfession(professionOf(asked))?.ideas ?? []),
  })),
  post('/api/vorla/profession-ideas/dismiss', dismissIdea),
  get<{ ideas: ProfessionIdea[] }>('/api/vorla/small-business-ideas', (asked) => ({
    ideas: professionOf(asked) ? openIdeas(asked, SMALL_BUSINESS_IDEAS) : [],
  })),
  post('/api/vorla/small-business-ideas/dismiss', dismissIdea),

  get<ProfessionStudy>('/api/vorla/profession-study', studyOf),
  patch<ProfessionStudy>('/api/vorla/profession-study', (asked) => {
    const { items, notes } = readFields(asked.body, { items: texts(50, 200), notes: trimmed(500) });
    // Read before the draft is overwritten, because the ids of unchanged items come from the old
    // list.
    const known = studyOf(asked).items;
    // Repeated texts collapse into one item, since two with the same text would take the same id.
    Object.assign(draftOf(asked), {
      notes,
      items: [...new Set(items)].map((text) => sameItem(known, text) ?? newItem(text)),
    });
    return studyOf(asked);
  }),
  post<ProfessionStudy>('/api/vorla/profession-study/review', (asked) => {
    draftOf(asked).reviewed = true;
    return studyOf(asked);
  }),
  post<StudyProgress>('/api/vorla/profession-study/progress', (asked) => {
    const { itemId, done } = readFields(asked.body, { itemId: needed(trimmed(60)), done: flag });
    // Only ids on the current list can be ticked, whichever source that list comes from.
    if (!studyOf(asked).items.some(({ id }) => id === itemId))
      throw new Refusal(404, 'لا بند بهذا الاسم', 'There is no such item');
    const draft = draftOf(asked);
    // The id is taken out before it is added, so ticking twice leaves it once. With a and b done,
    // ticking a gives b, a; unticking a gives just b.
    draft.done = [...draft.done.filter((id) => id !== itemId), ...(done ? [itemId] : [])];
    return studyOf(asked).progress;
  }),

  ...[findable(colors), adding(colors), removing(colors)],
  ...[findable(mixes), adding(mixes), removing(mixes)],
];

/** The newest few come first, as the app shows them; among the others one looks for a name. */
function findable<Row extends { name: string }>(kind: { table: Table<Row>; path: string; list: string }): Feature {
  // splice cuts everything after the first five out of newestFirst and returns it. Of eight rows,
  // the five newest keep their order and the other three follow by name in Arabic collation.
  return get(kind.path, ({ mine }) => {
    const newestFirst = mine(kind.table).all().reverse();
    const others = newestFirst.splice(NEWEST);
    return { [kind.list]: [...newestFirst, ...others.sort((one, other) => one.name.localeCompare(other.name, 'ar'))] };
  });
}

/**
 * The catalogue wins over the user's items, and those over the general draft. In the same way a
 * catalogued profession reports 'catalog' even if its draft was reviewed.
 */
function studyOf(asked: Asked): Omit<ProfessionStudy, 'ok'> {
  const { profession, items: written, notes, reviewed, done } = draftOf(asked);
  const known = knownProfession(profession);
  const items = known?.study ?? written ?? draftStudy(profession);
  // Ticks of items no longer on the list are left out of the reply, so doneCount can't exceed what
  // is shown: with a and b ticked and b gone, it is 1.
  const stillThere = done.filter((id) => items.some((item) => item.id === id));
  return {
    profession,
    matched: known?.key ?? null,
    status: known ? 'catalog' : reviewed ? 'reviewed' : 'draft',
    items,
    notes,
    progress: { done: stillThere, doneCount: stillThere.length, total: items.length },
  };
}

/** An item whose text is unchanged stays the same, and so does its tick. */
function sameItem(items: BilingualText[], text: string): BilingualText | undefined {
  // Either language matches, so an item sent back in the language the reader saw keeps its id.
  return items.find(({ ar, en }) => ar === text || en === text);
}

/**
 * The user writes one text, which stands for both languages.
 */
function newItem(text: string): BilingualText {
  return { id: randomUUID(), ar: text, en: text };
}

/**
 * A change of profession wipes items, notes, review and ticks in the stored record itself, even
 * when the request only reads; going back to the former profession doesn't restore them.
 */
function draftOf(asked: Asked): Study {
  const profession = professionOf(asked);
  const kept = asked.my(study);
  return kept.profession === profession ? kept : Object.assign(kept, { profession, ...noStudy });
}

/**
 * The order of the ideas is kept, and dismissed ones are matched by id alone, so ids must differ
 * between the lists of ideas.
 */
export function openIdeas({ my }: Asked, ideas: ProfessionIdea[]): ProfessionIdea[] {
  return ideas.filter(({ id }) => !my(dismissed).ids.includes(id));
}

function dismissIdea(asked: Asked): object {
  hideIdea(asked, readFields(asked.body, { ideaId: needed(trimmed(60)) }).ideaId);
  return {};
}

/** It stays away from wherever the app shows ideas. */
export function hideIdea({ my }: Asked, id: string): void {
  // The set keeps each id once, so dismissing an idea again changes nothing.
  my(dismissed).ids = [...new Set([...my(dismissed).ids, id])];
}
