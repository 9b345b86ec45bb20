import type { Lang } from '../../../src/store/app-state';
import type { ActiveSkill } from '../features/skills';
import type { Reply } from './answer';
import type { Hands } from './deeds/hands';

/** What somebody has said, with what came along. */
export interface Said {
  role: 'user' | 'assistant';
  content: string;
  /** The beginning of the message that this one answers. */
  quoted?: string;
  files?: SentFile[];
  /** When it was said, in milliseconds. */
  at?: number;
  /** What an answer carried besides its text. */
  reply?: Reply;
}

export interface SentFile {
  name: string;
  mime: string;
  /** Where its bytes lie. */
  path: string;
}

/** What the assistant may know of who asks. */
export interface KnownOfUser {
  /** What the user has told the assistant to keep to. */
  instructions: string;
  /** In which the user wants to be answered in Arabic. */
  dialect?: string;
  profession?: string;
  name?: string;
  businessName?: string;
  workHours?: string;
  /** What is remembered of the user, oldest first. */
  cards?: string[];
  /** What the user has taken over from other tools. */
  imports?: string;
  /** The open tasks, in the order in which they are due. */
  tasks?: string[];
}

export interface Question extends KnownOfUser, Pick<Said, 'quoted' | 'files'> {
  command: string;
  lang: Lang;
  /** The conversation so far, oldest first. */
  history: Said[];
  /** With these the assistant acts for the account that asks. Guests and experts have none. */
  hands?: Hands;
  /** Whether a guest asks, of whom the platform keeps nothing. */
  isGuest?: boolean;
  /** Whether the answer is read aloud in a call. */
  isSpoken?: boolean;
  /** Whether the command is a task, which is carried out and not talked about. */
  isTask?: boolean;
  /** Whether the command is a step of an expert. */
  expertRun?: boolean;
  /** Whether a deed may be asked for, where words alone would pass for it. */
  isToBeDone?: boolean;
  /** What the assistant may run for the user. */
  skills?: ActiveSkill[];
}
