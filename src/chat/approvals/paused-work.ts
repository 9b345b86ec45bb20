import { t } from '../../shell/kit/language';
import { FAILURE_MS, toastAction } from '../../shell/kit/toast';

/** Gives the way on for paused work that asked for the user's word on a paper. Who keeps such work fills this in. */
export const pausedWork: { behind?: (paper: string | number) => (() => void) | undefined } = {};

/** After an approval: work that is paused doesn't go on by itself, and says so. */
export function offerToResume(paper: string | number): void {
  const resume = pausedWork.behind?.(paper);
  if (resume) toastAction(t('approvedPaused'), t('expResume'), resume, FAILURE_MS);
}
