import { asText } from '../../util/text';
import { path } from '../path';
import { patch, post, read, remove } from '../request';
import type { BilingualText, Draft } from './records';

/** What the platform has for the user's profession: requests, ideas, a study, and a hairdresser's formulas. */
export const profession = {
  fetchProfessionActions: () => read<{ prompts: ProfessionPrompt[] }>('/api/vorla/profession-actions'),

  fetchProfessionStudy: () => read<ProfessionStudy>('/api/vorla/profession-study'),
  saveProfessionStudy: (draft: { notes: string; items: string[] }) => patch('/api/vorla/profession-study', draft),
  setStudyProgress: (itemId: string, done: boolean) =>
    post<StudyProgress & { ok: boolean }>('/api/vorla/profession-study/progress', {
      itemId: asText(itemId),
      done: Boolean(done),
    }),
  reviewProfessionStudy: () => post('/api/vorla/profession-study/review'),

  fetchProfessionIdeas: () => read<{ ideas: ProfessionIdea[] }>('/api/vorla/profession-ideas'),
  dismissProfessionIdea: (ideaId: string) => post('/api/vorla/profession-ideas/dismiss', { ideaId: asText(ideaId) }),
  fetchSmallBusinessIdeas: () => read<{ ideas: ProfessionIdea[] }>('/api/vorla/small-business-ideas'),
  dismissSmallBusinessIdea: (ideaId: string) =>
    post('/api/vorla/small-business-ideas/dismiss', { ideaId: asText(ideaId) }),

  fetchHairColors: () => read<{ colors: HairColor[] }>('/api/vorla/hair-tools/colors'),
  saveHairColor: (color: Draft<HairColor>) => post('/api/vorla/hair-tools/colors', color),
  deleteHairColor: (id: number) => remove(path`/api/vorla/hair-tools/colors/${id || ''}`),
  fetchDyeMixes: () => read<{ mixes: DyeMix[] }>('/api/vorla/hair-tools/mixes'),
  saveDyeMix: (mix: Draft<DyeMix>) => post('/api/vorla/hair-tools/mixes', mix),
  deleteDyeMix: (id: number) => remove(path`/api/vorla/hair-tools/mixes/${id || ''}`),
};

/** A request to the assistant that suits the profession. */
export type ProfessionPrompt = BilingualText;
export type ProfessionIdea = BilingualText;

export interface ProfessionStudy {
  ok: boolean;
  /** A profession of the platform's catalogue needs no draft. */
  status: 'draft' | 'reviewed' | 'catalog';
  items: BilingualText[];
  /** What the user wrote about the draft. */
  notes: string;
  /** The profession's key in the catalogue. */
  matched: string | null;
  /** The profession as the account has it. */
  profession: string;
  progress: StudyProgress;
}

export interface StudyProgress {
  /** The ids of the items that are done. */
  done: string[];
  doneCount: number;
  total: number;
}

export interface HairColor {
  id: number;
  name: string;
  /** The shade as the user wrote it. */
  hex: string;
  note: string;
}

export interface DyeMix {
  id: number;
  name: string;
  formula: string;
  note: string;
}
