import { t } from '../../shell/kit/language';
import { FAILURE_MS, toastAction } from '../../shell/kit/toast';

/**
 * Work that asked for the user's word on a paper. Who keeps such work fills this in, and carries out only what was signed:
 * the user may have changed the words before.
 */
export const askingWork: {
  /** What it would do, whole and in its own words. The paper may tell only how they begin. */
  wording?: (paper: string) => string | undefined;
  /** The way on after an approval, where the work is paused. */
  wayOn?: (paper: string | number) => (() => void) | undefined;
} = {};

/** After an approval: work that is paused doesn't go on by itself, and says so. */
export function offerToResume(paper: string | number): void {
  const resume = askingWork.wayOn?.(paper);
  if (resume) toastAction(t('approvedPaused'), t('expResume'), resume, FAILURE_MS);
}
