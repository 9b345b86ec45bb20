/*
 * Checks that lesson progress survives a reload and odd ids, and that results and plans are stored
 * newest first even when the education field was broken.
 */
import { beforeEach, expect, test } from 'vitest';
import { recordEducationResult, recordLessonComplete, saveEducationPlan } from './learning';
import { replaceState, state } from './live-state';
import { blankState, migrate } from './state-fields';

beforeEach(() => replaceState(blankState()));

test.each(['lesson-1', '__proto__', 'constructor'])('the best score of lesson %s outlives worse ones', (id) => {
  // The best score goes from null to 0, then 3, and stays there for 2 and for the text. These five
  // calls and the one after the reload make six attempts.
  for (const score of [undefined, 0, 3, 2, 'five']) recordLessonComplete(id, score);
  replaceState(migrate(JSON.parse(JSON.stringify(state))));
  expect(recordLessonComplete(id)).toMatchObject({ completed: true, bestScore: 3, attempts: 6 });
  expect(Object.keys(state.education.progress)).toEqual([id]);
});

test('results and plans come newest first, also into a broken field', () => {
  Object.assign(state, { education: ['broken'] });
  // This makes 101 results, so the one with score 0 drops out.
  for (let score = 0; score <= 100; score++) recordEducationResult({ score, topic: 'ت'.repeat(100) });
  expect(state.education.results).toHaveLength(100);
  expect(state.education.results[0]).toMatchObject({ kind: 'quiz', score: 100, total: 0, topic: 'ت'.repeat(80) });
  const lessonIds = ['a'];
  const plan = saveEducationPlan({ goal: 'الإنجليزية', lessonIds });
  // A change to the caller's list must not reach the stored plan.
  lessonIds.push('b');
  expect(state.education.plans).toEqual([plan]);
  expect(plan).toMatchObject({ level: 'beginner', lessonIds: ['a'], done: false });
});
