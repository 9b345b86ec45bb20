import type { Kind } from '../hearing/examples';
import type { Likely } from '../hearing/hear';
import type { Word } from '../reading/words';
import { isNamed, isNameless, type State } from './state';

/** What people speak of together. The first of each makes a record, the others go on with it. */
export const FAMILIES: Kind[][] = [
  ['remind', 'event', 'reminders', 'day'],
  ['shop.add', 'shop.bought', 'shop.remove', 'shop.list'],
  ['spend', 'spent'],
  ['bill.add', 'bill.paid', 'bills'],
  ['task.add', 'task.done', 'tasks'],
  ['remember', 'recall', 'known'],
  ['price.note', 'price.ask'],
];
/** How many times likelier each kind is where nothing was said before, behind a question, and where something is named. */
const NOTHING: Likely = { change: 0.03, more: 0.03, pick: 0.01, yes: 0.003, no: 0.03, undo: 0.1, only: 0.01 };
export const ASKED: Likely = { yes: 5, no: 4, change: 1.5, more: 1, pick: 1, undo: 1, only: 0.3 };
const NAMED: Likely = { change: 2, more: 0.4, pick: 2, yes: 0.5, no: 0.5, undo: 2.5, only: 3.5, none: 0.3 };
const TALK: Likely = { change: 1, more: 2, pick: 0.3, yes: 1, no: 1, undo: 1, only: 0.3, none: 1.5 };

/** "What was it for?" is mostly answered with its name. */
const NAMELESS: Likely = { change: 8, none: 0.1 };

/** Where a message stands in a conversation says much of what it is. */
export function likelyIn(state: State, words: Word[]): Likely {
  const { topics, asked, proposed, last } = state;
  if (!topics.length && !last && !proposed.length) return NOTHING;
  const isSpokenOf = topics.some(({ request }) => isNamed(request, words));
  const about = FAMILIES.find((family) => last && family.includes(last.kind)) ?? [];
  const likely: Likely = { ...TALK };
  for (const kinds of FAMILIES)
    for (const [place, kind] of kinds.entries()) {
      const goesOn = kinds === about ? (place ? 3 : 1.5) : place ? 0.7 : 0.6;
      likely[kind] = goesOn * (isSpokenOf ? (place ? 1.5 : 0.3) : 1);
    }
  const factors = [
    asked.length || proposed.length ? ASKED : {},
    isSpokenOf ? NAMED : {},
    isNameless(state) && words.length < 5 ? NAMELESS : {},
  ];
  for (const factor of factors)
    for (const [kind, times] of Object.entries(factor) as [Kind, number][]) likely[kind] = (likely[kind] ?? 1) * times;
  return likely;
}
