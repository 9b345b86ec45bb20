/*
 * Looks up progress by own keys alone, so `constructor` gives undefined.
 */
import { state } from '../../store/live-state';

export function progressOf(lessonId: string) {
  const { progress } = state.education;
  return Object.hasOwn(progress, lessonId) ? progress[lessonId] : undefined;
}
