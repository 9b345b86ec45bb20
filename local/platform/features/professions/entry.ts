import type { BilingualText } from '../../../../src/platform/endpoints/records';
import type { Prepared } from '../../assistant/offered/prepared';

/** What the platform knows about a profession. */
export interface Profession {
  key: string;
  /** How people write it. */
  names: string[];
  /** Requests to the assistant. */
  prompts: BilingualText[];
  ideas: BilingualText[];
  /** What is worth learning. */
  study: BilingualText[];
}

/** What the assistant answers to each entry. It never leaves the platform with the entry. */
export const catalogueAnswers: (Omit<BilingualText, 'id'> & { answer: Prepared })[] = [];

/** The page proposes what stands here, so each entry has its answer beside it. */
export function entry(id: string, ar: string, en: string, answer: Prepared): BilingualText {
  catalogueAnswers.push({ ar, en, answer });
  return { id, ar, en };
}
