/*
 * Defines how a stored goal is mended. Most rows are plain cleaners, while `desc` also reads the
 * older-style `description` of the same record when it is empty itself, and `answers` builds a new
 * object instead of mending the given one.
 */
import { clamp } from '../../util/number';
import { isRecord } from '../../util/record';
import { cut, textOf } from '../../util/text';
import { defineRecord, type RecordOf } from './define';
import { choice, flag, limited, numOr, text } from './fields';

export const GOAL_CATEGORIES = [
  'health',
  'relationships',
  'finance',
  'work',
  'interests',
  'productivity',
  'other',
] as const;

/**
 * Must stand above `goal`, which reads it while the module loads; the function `answers` is
 * hoisted and may follow.
 */
const ANSWER_LENGTH = 500;

export const goal = defineRecord({
  title: text(120),
  desc: limited(500, (value, record) => text(500)(value || record.description)),
  category: choice('other', ...GOAL_CATEGORIES),
  answers: limited(ANSWER_LENGTH, answers),
  // '45.5' becomes 46, 150 becomes 100, and what is no number becomes 0.
  progress: (value) => clamp(Math.round(numOr(value, 0)), 0, 100),
  done: flag,
});
export type Goal = RecordOf<typeof goal>;

/** Only the questions that were answered have a key. */
function answers(value: unknown): { q1?: string; q2?: string } {
  const given = isRecord(value) ? value : {};
  const kept: { q1?: string; q2?: string } = {};
  for (const question of ['q1', 'q2'] as const) {
    const answer = textOf(given[question]).trim();
    if (answer) kept[question] = cut(answer, ANSWER_LENGTH);
  }
  return kept;
}
