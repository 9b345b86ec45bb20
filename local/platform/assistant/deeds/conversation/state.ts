import type { Receipt } from '../../told';
import type { Meaning } from '../deed';
import type { Kind } from '../hearing/examples';
import type { Request } from '../hearing/request';
import { meantBy, stemsOf } from '../reading/names';
import type { Said } from '../reading/when';
import { type Word, wordsOf } from '../reading/words';

/** Something that was spoken of: it waits for an answer, or was done. */
export interface Topic {
  request: Request;
  /** Of what was done, and can be taken back or changed. */
  receipt?: Receipt;
  /** What it is to take the place of, where that is still open. */
  replaces?: Receipt[];
}

/** What a conversation is about when the next message comes. All that was asked, offered and done is known from here. */
export interface State {
  /** The newest comes last. */
  topics: Topic[];
  /** What the last answer has asked about, with what it offered. */
  asked: Meaning[];
  /** Sentences that somebody else has offered: the help, a language model. */
  proposed: string[];
  /** What the last answer that did anything has done. */
  done: Receipt[];
  /** Named before in the same message: "tomorrow at 4 call dad, and at 5 call mum". */
  day?: string;
  /** What was asked for last, also where that was only a question. */
  last?: Request;
}

export const NOTHING_YET: State = { topics: [], asked: [], proposed: [], done: [] };

/** The same after one more message and its answer. */
export function goneOn(before: State, meanings: Meaning[], done: Receipt[], proposed: string[]): State {
  const settled = new Set(meanings.flatMap(({ settles = [] }) => settles));
  const gone = new Set(meanings.flatMap(replacedBy));
  const asked = meanings.filter(({ asks }) => asks);
  const open = asked.flatMap(({ requests = [], takesBack }) =>
    requests.map((request) => ({ request, replaces: takesBack })),
  );
  const takenBack = before.topics.findLast(({ receipt }) => receipt && gone.has(receipt.id));
  const isLeft = ({ request, receipt }: Topic) => !settled.has(request) && !(receipt && gone.has(receipt.id));
  return {
    topics: [
      ...before.topics.filter(isLeft),
      ...meanings.flatMap(({ told = [] }) => told.map((request) => ({ request }))),
      ...open,
      ...done.flatMap(topicOf),
    ],
    asked,
    proposed,
    done: done.length ? done : before.done.filter(({ id }) => !gone.has(id)),
    last: meanings.at(-1)?.requests?.at(-1) ?? takenBack?.request ?? before.last,
  };
}

function replacedBy({ takesBack = [], wishes, asks }: Meaning): Receipt['id'][] {
  return asks ? [] : [...takesBack, ...wishes.flatMap(({ replaces = [] }) => replaces)].map(({ id }) => id);
}

const BLANK = { what: '', items: [], when: { days: [], times: [] }, isClear: true, words: [] };

/** What was done, as if it were asked for once more. */
export function topicOf(receipt: Receipt): Topic[] {
  const given = receipt.given as Record<string, never>;
  const { what, day, time, items, amount, title, name, due, price, text } = given;
  const at = (day?: string, time?: string): Said => ({ days: day ? [day] : [], times: time ? [time] : [] });
  const requests: Record<string, Partial<Request> & { kind: Kind }> = {
    remind_once: { kind: 'remind', what, when: at(day, time) },
    remind_daily: { kind: 'remind', what, when: { ...at(undefined, time), rhythm: 'daily' } },
    shopping_add: { kind: 'shop.add', items },
    expense_add: { kind: 'spend', what, amount, when: at(day) },
    bill_add: { kind: 'bill.add', what: name, amount, when: at(due) },
    bill_paid: { kind: 'bill.paid', what: name, amount },
    task_add: { kind: 'task.add', what: title, when: at(day) },
    task_done: { kind: 'task.done', what: title },
    price_note: { kind: 'price.note', what: name, amount: price },
    remember: { kind: 'remember', what: text },
  };
  const request = requests[receipt.deed];
  return request ? [{ request: { ...BLANK, ...request }, receipt }] : [];
}

/** Those of which the words say the name, or a part of it: «والرخصة خليها الاربعا», "the garage is done". */
export function namedBy(words: Word[], topics: Topic[]): Topic[] {
  return meantBy(words, topics, ({ request }) => nameOf(request));
}

/** Whether any word speaks of it. */
export function isNamed(request: Request, words: Word[]): boolean {
  const stems = stemsOf(wordsOf(nameOf(request)));
  return stemsOf(words).some((stem) => stems.includes(stem));
}

function nameOf({ what, items }: Request): string {
  return [what, ...items.map(({ name }) => name)].join(' ');
}

/** What waits for an answer. An appointment stays known, whether somebody wants a reminder or not. */
export function openIn({ asked }: State): Request[] {
  return asked.flatMap(({ requests = [] }) => requests).filter(({ kind }) => kind !== 'event');
}

/** What was asked for has no name yet, so that any words may be it. */
export function isNameless(state: State): boolean {
  return openIn(state).some(({ what, items, kind }) => !what && !items.length && kind !== 'none');
}

/** What was offered, when somebody takes it: each wish with what it takes the place of. */
export function taking(offered: Meaning[], settles: Request[] = []): Meaning {
  const wishes = offered.flatMap(({ wishes, takesBack: replaces }) =>
    wishes.map((one) => (replaces ? { ...one, replaces } : one)),
  );
  const takesBack = wishes.flatMap(({ undoes }) => undoes ?? []);
  return { wishes: wishes.filter(({ undoes }) => !undoes), ...(takesBack.length && { takesBack }), settles };
}
