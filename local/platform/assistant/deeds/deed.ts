import type { Lang } from '../../../../src/store/app-state';
import type { Question } from '../question';
import type { Offer, Receipt, Texts, Told } from '../told';
import type { Hands } from './hands';
import type { Request } from './hearing/request';

/*
 * What the assistant does for people. It does only what it has understood whole: what is half clear it offers, since a
 * wrong record is far worse than a question.
 */

/** A row of the table of deeds. */
export interface Deed<Given extends object> {
  /** As receipts and language models call it. */
  name: string;
  /** What a language model is told of it. */
  about: string;
  /** What it takes, each described as in a JSON schema. */
  takes: { [Name in keyof Given]-?: Taken };
  /** The whole sentence that asks for it. Read again, it gives the same wish. */
  sentence: (given: Given) => Texts;
  /** Does it, and says so: always with the day and the hour. */
  carryOut: (asking: Asking, given: Given) => Promise<Told>;
  /** Of a deed that changes nothing there is nothing to take back. */
  takeBack?: (hands: Hands, receipt: Receipt) => Promise<unknown>;
  /**
   * What a guest gets, of whom the platform keeps nothing: "sign in, and I keep it" unless given. `wishes` is what the
   * conversation has asked for, this last.
   */
  forGuest?: (given: Given, wishes: Wish[]) => Told;
  /** It destroys something, and is left to people. */
  removes?: true;
}

export interface Taken {
  type: 'string' | 'number' | 'array';
  description: string;
  /** It may be left out. A `default` holds where nobody says another value. */
  optional?: true;
  default?: 'today' | number;
  enum?: string[];
  /** What a language model gives has to be a real one. A period is a month or a day. */
  format?: 'date' | 'time' | 'period';
  /** Each entry of a list holds these. */
  entry?: Record<string, Taken>;
}

/** With whom the assistant speaks while it does something. */
export interface Asking {
  hands: Hands;
  lang: Lang;
  /** What earlier answers of the conversation have done. */
  earlier: Receipt[];
  /** What this is to take the place of: it is still there, and no reason to leave this undone. */
  replaces: Receipt[];
}

/** A deed that somebody asks for. */
export interface Wish {
  deed: Deed<never>;
  given: object;
  /** What its button says, where that is less than the whole sentence. */
  label?: Texts;
  /** What it takes the place of. That goes after it is done: a correction loses nothing. */
  replaces?: Receipt[];
  /** What it takes back, of which there may be two of one name. */
  undoes?: Receipt;
}

export function wish<Given extends object>(deed: Deed<Given>, given: Given, label?: Texts): Wish {
  return { deed: deed as unknown as Deed<never>, given, label };
}

/** The button with which somebody asks for it. */
export function offerOf({ deed, given, label }: Wish): Offer {
  const sentence = deed.sentence(given as never);
  return { label: label ?? sentence, sentence };
}

/** What a sentence asks for. */
export interface Meaning {
  /** Each word of it is accounted for, and this is to be done. */
  wishes: Wish[];
  /** Only a part is clear, or something is missing: then the wishes are offered, and this is asked. */
  asks?: Texts;
  /** What it was made of: where something is asked, the next message may bring the rest. */
  requests?: Request[];
  /** What else the message asks for. */
  more?: Meaning[];
  /** What has waited for an answer, and waits no more. */
  settles?: Request[];
  /** An appointment that was told, which later messages may speak of. */
  told?: Request[];
  /** Gives an answer that changes nothing and needs no account. */
  tell?: (question: Question) => Told | Promise<Told>;
  /** What was done before and no longer holds. It goes after the wishes are done: a correction loses nothing. */
  takesBack?: Receipt[];
  /** A language model would do it better. */
  isForModel?: true;
  /** It may be meant otherwise. */
  isDoubtful?: true;
}

/** An answer that changes nothing. */
export function telling(result: Texts): Meaning {
  return { wishes: [], tell: () => ({ result }) };
}

/** What stands around a sentence. */
export interface Context {
  /** In Amman. */
  today: string;
  /** As HH:MM. */
  now: string;
  /** Prices are spoken of in piasters: "tomatoes 45 piasters, cucumbers 60". */
  isInPiasters?: boolean;
  /** The titles of the open tasks. */
  tasks: string[];
}
