import { t } from '../shell/kit/language';
import type { TextKey } from '../shell/strings';
import { GOAL_CATEGORIES, type Goal, goal as normalize } from '../store/records/goals';
import { oneOf } from '../util/text';

/** What each category is called, and what is asked to clear a goal up: first what it is, then what is in its way. */
const categories: Record<Goal['category'], [label: TextKey, target: TextKey, blocker: TextKey]> = {
  health: ['goalCatHealth', 'goalQHealth1', 'goalQHealth2'],
  relationships: ['goalCatRelations', 'goalQRelations1', 'goalQRelations2'],
  finance: ['goalCatFinance', 'goalQFinance1', 'goalQFinance2'],
  work: ['goalCatWork', 'goalQWork1', 'goalQWork2'],
  interests: ['goalCatInterests', 'goalQInterests1', 'goalQInterests2'],
  productivity: ['goalCatProductivity', 'goalQProductivity1', 'goalQProductivity2'],
  other: ['goalCatOther', 'goalQOther1', 'goalQOther2'],
};

export function goalCatKey(category: unknown): TextKey {
  return categories[oneOf(category, GOAL_CATEGORIES, 'other')][0];
}

export function questionsFor(category: unknown): [target: TextKey, blocker: TextKey] {
  const [, ...questions] = categories[oneOf(category, GOAL_CATEGORIES, 'other')];
  return questions;
}

/** Where a goal stands, and whose turn it is. */
export function goalStatusLine(goal: unknown): string {
  const { done, answers } = normalize(goal);
  if (done) return t('goalStatusDone');
  // The placeholder has a name of its own in each language.
  if (answers.q2) return t('goalStatusBlocker').replace(/\{.+?\}/, () => answers.q2 ?? '');
  return t(answers.q1 ? 'goalStatusReady' : 'goalStatusWaiting');
}

/** The goals' tables, as other modules read them. */
export const published = {
  categories: () => [...GOAL_CATEGORIES],
  questionsFor,
  statusLine: goalStatusLine,
  normalize,
};
window.BexaroGoals = published;
