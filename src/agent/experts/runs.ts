import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { currentScreen, redrawScreen } from '../../shell/screens';
import { onAccountChange } from '../../store/account';
import { deviceList, inField } from '../../store/device-list';
import { nowIso } from '../../util/time';
import { noteEnded } from '../note-ended';
import { type ExpertRun, type ExpertStep, expertRun } from './run';
import { withdrawRequests } from './withdrawals';

const LOG_LENGTH = 200;

const runs = deviceList('bexaro.vorla.experts.v1', expertRun, inField('runs'));

/** The user's runs, the newest first. */
export function listRuns(): ExpertRun[] {
  return runs.own();
}

export function getRun(id: string): ExpertRun | null {
  return listRuns().find((run) => run.id === id) ?? null;
}

export function addRun(run: ExpertRun): void {
  runs.replace((all) => [run, ...all]);
}

/** A run that works, paused or not, has to be cancelled first. */
export function deleteRun(id: string): boolean {
  const run = getRun(id);
  if (!run || isWorking(run)) return false;
  if (run.steps.some(isUnanswered)) toast(t('expCancelledNote'));
  withdrawRequests(run);
  runs.replace((all) => all.filter((other) => other !== run));
  redrawExperts();
  return true;
}

/** Nobody knows what the platform made of the step's request. */
function isUnanswered({ status, messageId, platformApprovalId }: ExpertStep): boolean {
  return status === 'failed' && messageId !== undefined && platformApprovalId === null;
}

export function pauseRun(id: string): boolean {
  const run = getRun(id);
  if (!run) return false;
  pause(run, t('expPaused'));
  saveRuns();
  return true;
}

export function isWorking({ status }: ExpertRun): boolean {
  return status === 'running' || status === 'waiting_approval';
}

export function endCancelled(run: ExpertRun): void {
  run.status = 'cancelled';
  for (const step of run.steps) {
    if (step.status === 'running' || step.status === 'waiting-approval') step.status = 'skipped';
  }
}

/** Follows every change of a run: what is on the screen is what is stored. */
export function saveRuns(): void {
  runs.save();
  redrawExperts();
}

export function logRun(run: ExpertRun, msg: string): void {
  run.log = [...run.log, { at: nowIso(), msg }].slice(-LOG_LENGTH);
}

export function redrawExperts(): void {
  if (currentScreen === 'experts') redrawScreen();
}

/** Runs that were at work when the app ended wait for the user. */
export function pauseBrokenOffRuns(): void {
  const working = runs.all().filter(isWorking);
  for (const run of working) if (run.cancelled) endCancelled(run);
  const goingOn = listRuns().find((run) => isWorking(run) && !run.paused);
  if (goingOn) noteEnded('experts', t('expReloadPaused'), goingOn.title);
  pauseAll(working.filter(isWorking), t('expReloadPaused'));
}

// What one person has begun never goes on in the name of the next.
onAccountChange(() => {
  const goingOn = runs.all().filter((run) => isWorking(run) && !run.paused);
  pauseAll(goingOn, t('expPaused'));
});

function pauseAll(working: ExpertRun[], why: string): void {
  for (const run of working) pause(run, why);
  if (working.length) runs.save();
}

function pause(run: ExpertRun, why: string): void {
  run.paused = true;
  logRun(run, why);
}
