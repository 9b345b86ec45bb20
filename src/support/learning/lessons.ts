import type { Lesson } from './lesson';
import { clearRequests } from './lessons/clear-requests';
import { myPlan } from './lessons/my-plan';
import { organizeDay } from './lessons/organize-day';
import { selfLearning } from './lessons/self-learning';
import { useBexaro } from './lessons/use-bexaro';
import { verify } from './lessons/verify';

/** Progress and plans keep the ids of the lessons, so these stay as they are. */
export const LESSONS: Lesson[] = [useBexaro, clearRequests, organizeDay, selfLearning, myPlan, verify];

export function lessonById(id: unknown): Lesson | null {
  return LESSONS.find((lesson) => lesson.id === id) ?? null;
}
