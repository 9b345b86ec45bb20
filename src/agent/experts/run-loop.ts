import { askingWork } from '../../chat/approvals/asking-work';
import { safeErrMsg } from '../../shell/kit/failure-text';
import { t } from '../../shell/kit/language';
import { noteEnded } from '../note-ended';
import { takeSignedWording } from './planning';
import { type ExpertRun, type ExpertStep, isPartRefused, isSigned, requestsOf, type StepEvidence } from './run';
import { endCancelled, getRun, isWorking, listRuns, logRun, saveRuns } from './runs';
import { askAnew, excerptOf, executeStep } from './steps';
import { dropPapers, isStopped, untilResumed, waitLocalApproval, waitPlatformApproval } from './waits';
import { withdrawRequests } from './withdrawals';

/** The runs whose steps are being taken here and now; each has one loop. */
const active = new Set<ExpertRun>();

/**
 * Begins a run, or goes on with one that was paused. Gives the run once its loop has ended, false when it has one
 * already, and null when there is no such run.
 */
export async function startRun(id: string): Promise<ExpertRun | false | null> {
  const run = getRun(id);
  if (!run || isOver(run)) return run;
  run.paused = false;
  saveRuns();
  return runLoop(run);
}

/** A loop at work ends at its next look; what it has sent may still be carried out. */
export function cancelRun(id: string): boolean {
  const run = getRun(id);
  if (!run) return false;
  Object.assign(run, { cancelled: true, paused: false });
  if (!active.has(run)) endCancelled(run);
  dropPapers(run);
  withdrawRequests(run);
  logRun(run, t('expCancelledNote'));
  saveRuns();
  return true;
}

// Whoever approves a paper at the desk finds its wording in the run at once, and sees whether that stands still.
askingWork.wayOn = (paper) => {
  const asks = (step: ExpertStep) =>
    [step.decisionId, ...requestsOf(step)].some((own) => String(own) === String(paper));
  const run = listRuns().find((run) => isWorking(run) && run.steps.some(asks));
  if (!run) return undefined;
  for (const step of run.steps.filter(asks)) takeSignedWording(run, step);
  saveRuns();
  return run.paused ? () => void startRun(run.id) : undefined;
};
askingWork.wording = (paper) =>
  listRuns()
    .flatMap(({ steps }) => steps)
    .find(({ decisionId }) => decisionId === paper)?.instruction;

/** Takes a failed step again, and then those after it. */
export async function retryStep(runId: string, stepId: string): Promise<ExpertRun | false | null> {
  const run = getRun(runId);
  const step = run?.steps.find(({ id }) => id === stepId);
  if (step?.status !== 'failed') return run;
  markStep(step, 'pending', { result: null, evidence: null, error: null });
  saveRuns();
  return run?.status === 'failed' ? runLoop(run) : run;
}

async function runLoop(run: ExpertRun): Promise<ExpertRun | false> {
  if (active.has(run)) return false;
  active.add(run);
  Object.assign(run, { cancelled: undefined, paused: false });
  turnTo(run, 'running', t('expRunStarted'));
  try {
    await takeSteps(run);
  } finally {
    active.delete(run);
    saveRuns();
  }
  return run;
}

async function takeSteps(run: ExpertRun): Promise<void> {
  for (const step of run.steps) {
    if (step.status === 'done' || step.status === 'skipped') continue;
    if (await takeStep(run, step)) continue;
    if (run.cancelled) endCancelled(run);
    else if (run.status === 'failed') noteEnded('experts', t('expRunFailed'), run.title);
    return;
  }
  const outcome = t(isPartRefused(run) ? 'expApprovalRejected' : 'expRunCompleted');
  turnTo(run, 'completed', outcome);
  noteEnded('experts', isSigned(run) ? outcome : t('expRunWritten'), run.title);
}

/** Takes a step to its end. Gives whether the run goes on with the next one. */
async function takeStep(run: ExpertRun, step: ExpertStep): Promise<boolean> {
  if (!(await untilResumed(run))) return false;
  if (step.sensitive && !step.approvedByUser) {
    const word = await askUser(run, step);
    if (word !== 'approved') return word === 'rejected';
    return takeStep(run, step);
  }
  // An earlier try may have got as far as the platform's approval; then nothing is sent again.
  if (step.platformApprovalId === null) {
    markStep(step, 'running');
    turnTo(run, 'running', `${t('expStepStarted')} — ${step.title}`);
    const outcome = await executeStep(run, step);
    if (isStopped(run)) {
      // The platform may ask only now for a task that was cancelled meanwhile.
      if (run.cancelled) withdrawRequests(run);
      return false;
    }
    if (outcome.ok) return finish(run, step, outcome.evidence);
    if (!outcome.needsPlatformApproval) {
      return fail(run, step, outcome.error, `${t('expRunFailed')} — ${step.title}: ${safeErrMsg(outcome.error)}`);
    }
  }
  return awaitPlatform(run, step);
}

async function askUser(run: ExpertRun, step: ExpertStep): Promise<'approved' | 'rejected' | undefined> {
  markStep(step, 'waiting-approval');
  turnTo(run, 'waiting_approval', `${t('expWaitingLocal')} — ${step.title}`);
  const word = await waitLocalApproval(run, step);
  if (isStopped(run) || !word.decided) return undefined;
  if (word.approved) {
    takeSignedWording(run, step);
    step.approvedByUser = true;
    turnTo(run, 'running');
    return 'approved';
  }
  markStep(step, 'skipped', { error: t('expApprovalRejected') });
  turnTo(run, 'running', `${t('expApprovalRejected')} — ${step.title}`);
  return 'rejected';
}

async function awaitPlatform(run: ExpertRun, step: ExpertStep): Promise<boolean> {
  markStep(step, 'waiting-approval');
  turnTo(run, 'waiting_approval', `${t('expPlatformApproval')} — ${step.title}`);
  const word = await waitPlatformApproval(run, step);
  if (isStopped(run)) return false;
  const failed = `${t('expRunFailed')} — ${step.title}`;
  if (!word.decided) return fail(run, step, word.error, failed);
  const reply = word.approved ? excerptOf(word.reply) : '';
  if (reply) return finish(run, step, { reply, source: 'platform-resume', model: null });
  // What was carried out is not asked for again, however little is known of it.
  if (word.approved) return fail(run, step, 'الاستئناف ردّ بلا نص — الخطوة لم تُحسَب منجزة');
  askAnew(step);
  return fail(run, step, t(word.hasFailed ? 'apprActFailed' : 'expPlatformRejected'), failed);
}

function finish(run: ExpertRun, step: ExpertStep, evidence: StepEvidence): true {
  markStep(step, 'done', { evidence });
  turnTo(run, 'running', `${t('expStepDone')} — ${step.title}`);
  return true;
}

function fail(run: ExpertRun, step: ExpertStep, error: string, note?: string): false {
  markStep(step, 'failed', { error });
  turnTo(run, 'failed', note);
  return false;
}

function markStep(step: ExpertStep, status: ExpertStep['status'], change: Partial<ExpertStep> = {}): void {
  Object.assign(step, { status }, change);
}

function turnTo(run: ExpertRun, status: ExpertRun['status'], note?: string): void {
  run.status = status;
  if (note) logRun(run, note);
  saveRuns();
}

function isOver({ status }: ExpertRun): boolean {
  return status === 'completed' || status === 'failed' || status === 'cancelled';
}
