/*
 * Records finished lessons, quiz results and study plans in the live state. Each recorder turns
 * loose input into a complete record, puts it into the education field after that has been
 * repaired, and saves. Input of the wrong type falls back to a default and does not throw.
 */
import { uid } from '../util/id';
import { pushFront } from '../util/list';
import { isNumber } from '../util/number';
import { type AnyRecord, isRecord } from '../util/record';
import { asText, cut } from '../util/text';
import { todayNum } from '../util/time';
import type { EducationState, LearningPlan, LearningResult, LessonProgress } from './app-state';
import { state } from './live-state';
import { save } from './persistence';
import { loadEducation } from './stored/education';

const RESULTS_KEPT = 100;
export const TEXT_LENGTH = 80;

/** Counts one more completion of a lesson, with its quiz's score when there was one. */
export function recordLessonComplete(lessonId: unknown, score?: unknown): LessonProgress {
  const education = wholeEducation();
  const id = asText(lessonId);
  // An id such as `constructor` would otherwise find what every object inherits and pass for
  // earlier progress.
  const known: unknown = Object.hasOwn(education.progress, id) ? education.progress[id] : undefined;
  const { bestScore, attempts }: AnyRecord = isRecord(known) ? known : {};
  const best = isNumber(bestScore) ? bestScore : null;
  // With a best of 3, a score of 2 leaves 3. A first score is compared with itself, so even a
  // negative one stands, and without any score the best remains null.
  const progress: LessonProgress = {
    completed: true,
    bestScore: isNumber(score) ? Math.max(score, best ?? score) : best,
    attempts: (isNumber(attempts) ? attempts : 0) + 1,
    updatedAt: todayNum(),
  };
  // Built from entries, in which every id is an ordinary name.
  education.progress = Object.fromEntries([...Object.entries(education.progress), [id, progress]]);
  save();
  return progress;
}

export function recordEducationResult(given: unknown): LearningResult {
  const { kind, lessonId, topic, score, total }: AnyRecord = isRecord(given) ? given : {};
  const result: LearningResult = {
    id: uid(),
    kind: asText(kind) || 'quiz',
    lessonId: asText(lessonId),
    topic: cut(asText(topic), TEXT_LENGTH),
    score: isNumber(score) ? score : 0,
    total: isNumber(total) ? total : 0,
    at: todayNum(),
  };
  // The cap applies to results alone; plans are added without one.
  pushFront(wholeEducation().results, result, RESULTS_KEPT);
  save();
  return result;
}

export function saveEducationPlan(given: unknown): LearningPlan {
  const { goal, level, lessonIds }: AnyRecord = isRecord(given) ? given : {};
  const plan: LearningPlan = {
    id: uid(),
    goal: cut(asText(goal), TEXT_LENGTH),
    level: asText(level) || 'beginner',
    lessonIds: Array.isArray(lessonIds) ? [...lessonIds] : [],
    createdAt: todayNum(),
    done: false,
  };
  pushFront(wholeEducation().plans, plan);
  save();
  return plan;
}

/** The state's learning records, put in order first: whoever sets the state may have left them broken. */
function wholeEducation(): EducationState {
  // The repaired records are assigned back before they are returned, so that what callers push
  // into them lands in the state that is saved.
  state.education = loadEducation(state.education);
  return state.education;
}
