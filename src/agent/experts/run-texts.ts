import { html } from 'lit-html';
import { label } from '../../shell/kit/label';
import { t } from '../../shell/kit/language';
import type { TextKey } from '../../shell/strings';
import { type ExpertRun, type ExpertStep, isPartRefused } from './run';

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

/** A paused run does not look for the user's word, which may have been given long ago. */
export function stepStatusText({ status }: ExpertStep, { paused }: ExpertRun): string {
  return t(paused && status === 'waiting-approval' ? 'expPaused' : STEP_STATUSES[status]);
}

/** A run that was cancelled counts as such, although its loop may still wait for an answer. */
export function shownStatus({ status, cancelled }: ExpertRun): ExpertRun['status'] {
  return cancelled ? 'cancelled' : status;
}

export function statusBadge(run: ExpertRun) {
  const status = shownStatus(run);
  if (status === 'completed' && isPartRefused(run)) return html`<span class="status warn">${t('rejected')}</span>`;
  const look = { completed: 'good', failed: 'warn', cancelled: 'warn' }[status as string] ?? 'muted';
  return html`<span class="status ${look}">${run.paused ? pausedText(status) : statusText(status)}</span>`;
}

function pausedText(status: ExpertRun['status']): string {
  if (status === 'waiting_approval') return t('expPaused');
  return status === 'running' ? `${statusText(status)} — ${t('expPaused')}` : statusText(status);
}

export function stepsDone({ steps }: ExpertRun): string {
  return `${steps.filter(({ status }) => status === 'done').length}/${steps.length}`;
}
