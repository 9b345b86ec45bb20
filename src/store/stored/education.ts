import { type AnyRecord, isRecord, recordsOf } from '../../util/record';
import { textsOf } from '../../util/text';
import type { EducationState } from '../app-state';
import { withTexts } from './lists';

/** What a stored value still holds of the learning records; the rest is empty. */
export function loadEducation(value: unknown): EducationState {
  const { plans, results, progress }: AnyRecord = isRecord(value) ? value : {};
  const education = {
    plans: recordsOf(plans).map((plan) =>
      Object.assign(withTexts('goal', 'level', 'createdAt')(plan), { lessonIds: textsOf(plan.lessonIds) }),
    ),
    results: recordsOf(results),
    progress: isRecord(progress) ? progress : {},
  };
  return education as unknown as EducationState;
}
