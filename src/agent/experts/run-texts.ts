import { html } from 'lit-html';
import { label } from '../../shell/kit/label';
import { t } from '../../shell/kit/language';
import type { TextKey } from '../../shell/strings';
import type { ExpertRun, ExpertStep } from './run';

const RUN_STATUSES: Record<ExpertRun['status'], TextKey> = {
  pending: 'expStatusPending',
  planning: 'expStatusPlanning',
  running: 'expStatusRunning',
  waiting_approval: 'expStatusWaiting',
  completed: 'expStatusCompleted',
  failed: 'expStatusFailed',
  cancelled: 'expStatusCancelled',
};

const STEP_STATUSES: Record<ExpertStep['status'], TextKey> = {
  pending: 'expStepPending',
  running: 'expStepRunning',
  'waiting-approval': 'expStepWaiting',
  done: 'expStepDone',
  failed: 'expStepFailed',
  skipped: 'expStepSkipped',
};

export function statusText(status: string): string {
  return label(RUN_STATUSES, status);
}

export function stepStatusText({ status }: ExpertStep): string {
  return t(STEP_STATUSES[status]);
}

/** A run that was cancelled counts as such, although its loop may still wait for an answer. */
export function shownStatus({ status, cancelled }: ExpertRun): ExpertRun['status'] {
  return cancelled ? 'cancelled' : status;
}

export function statusBadge(run: ExpertRun, note = '') {
  const status = shownStatus(run);
  const look = { completed: 'good', failed: 'warn', cancelled: 'warn' }[status as string] ?? 'muted';
  return html`<span class="status ${look}">${statusText(status)}${note}</span>`;
}

/** Behind the status of a run that waits for the user to go on. */
export function pausedNote(run: ExpertRun): string {
  return run.paused && shownStatus(run) === 'running' ? ` — ${t('expPaused')}` : '';
}

export function stepsDone({ steps }: ExpertRun): string {
  return `${steps.filter(({ status }) => status === 'done').length}/${steps.length}`;
}
