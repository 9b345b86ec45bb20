import type { TextKey } from '../../shell/strings';

export type Level = 'beginner' | 'intermediate' | 'advanced';

export interface QuizQuestion {
  q: string;
  choices: string[];
  /** The place of the right choice, from 0. */
  answer: number;
}

/** Written for the app, in Arabic alone. */
export interface Lesson {
  id: string;
  level: Level;
  /** How long it takes to read: some 120 words a minute. */
  minutes: number;
  title: string;
  body: string[];
  quiz: QuizQuestion[];
}

export const LEVELS: Record<Level, TextKey> = {
  beginner: 'eduBeginner',
  intermediate: 'eduIntermediate',
  advanced: 'eduAdvanced',
};
