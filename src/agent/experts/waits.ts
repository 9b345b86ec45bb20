import { fileApprovalPaper } from '../../chat/approvals/file-paper';
import type { AssistantRequest, AssistantRequests } from '../../platform/endpoints/approvals';
import { t } from '../../shell/kit/language';
import type { ApprovalPaper } from '../../store/app-state';
import { decide } from '../../store/approval-papers';
import { state } from '../../store/live-state';
import { isOwn } from '../../store/owner';
import { wait } from '../../util/async';
import { recordsOf } from '../../util/record';
import { isRefusal } from '../../util/refusal';
import { asText, shortened, textOf } from '../../util/text';
import { failureText } from '../ask-platform';
import { type ExpertRun, type ExpertStep, requestsOf } from './run';
import { logRun, saveRuns } from './runs';

const POLL_MS = 1200;
/** How long a platform that does not answer is left alone at most. */
const LONGEST_POLL_MS = 20_000;
const PAPER_CHARS = 300;

/** Without a decision, `error` says why none came. */
type UserWord = { decided: true; approved: boolean } | { decided: false; error: string };
type PlatformWord =
  | { decided: true; approved: true; reply: string }
  | { decided: true; approved: false; hasFailed: boolean }
  | { decided: false; error: string };

const STOPPED = { decided: false, error: 'cancelled' } as const;

/** Whether the run's loop has to end: it was cancelled, or whoever began it uses the app no more. */
export function isStopped(run: ExpertRun): boolean {
  return run.cancelled === true || run.status === 'cancelled' || !isOwn(run);
}

/**
 * Every wait of a run: looks at once, and again and again until it finds something. A paused run looks at nothing, and
 * one that has to end finds nothing.
 */
async function watch<Found>(
  run: ExpertRun,
  everyMs: () => number,
  look: () => Found | undefined | Promise<Found | undefined>,
): Promise<Found | undefined> {
  while (!isStopped(run)) {
    const found = run.paused ? undefined : await look();
    if (found !== undefined) return found;
    await wait(run.paused ? POLL_MS : everyMs());
  }
  return undefined;
}

/** Gives whether the run goes on. */
export async function untilResumed(run: ExpertRun): Promise<boolean> {
  return (
    (await watch(
      run,
      () => POLL_MS,
      () => true,
    )) ?? false
  );
}

/** Waits for the user's word on a sensitive step. The paper of an earlier start may still lie on the desk, or be decided. */
export async function waitLocalApproval(run: ExpertRun, step: ExpertStep): Promise<UserWord> {
  if (!paperOf(step)) filePaper(run, step);
  // Looked up each time: a paper that is worded anew waits again.
  const decision = await watch(
    run,
    () => POLL_MS,
    () => {
      const status = paperOf(step)?.status;
      return status === 'approved' || status === 'rejected' ? status : undefined;
    },
  );
  return decision ? { decided: true, approved: decision === 'approved' } : STOPPED;
}

/** A cancelled run asks for nothing any more. */
export function dropPapers(run: ExpertRun): void {
  for (const paper of run.steps.map(paperOf)) {
    if (paper?.status === 'pending') decide(paper.id, 'rejected', t('expPaperDropped'));
  }
}

function filePaper(run: ExpertRun, step: ExpertStep): void {
  const paper = fileApprovalPaper({
    title: `${t('expPaperTitle')}: ${step.title}`,
    what: `${t('expPaperWhat')} — ${run.title} / ${beginOf(step.instruction)}`,
    why: t('expPaperWhy'),
    risk: t('expPaperRisk'),
  });
  step.decisionId = paper.id;
  logRun(run, `${t('expApprovalCreated')} — ${step.title}`);
  saveRuns();
}

/** Ends in dots where the paper leaves something out, which its form shows. */
function beginOf(instruction: string): string {
  return shortened(instruction, PAPER_CHARS);
}

/** What the user has signed in place of the step's own words, if they changed the paper. */
export function signedAnew(step: ExpertStep): string | undefined {
  const paper = paperOf(step);
  return paper?.status === 'approved' && paper.edited ? paper.what : undefined;
}

function paperOf({ decisionId }: ExpertStep): ApprovalPaper | undefined {
  return state.decisions.find(({ id }) => id === decisionId);
}

/** One wait for each step, whoever asks. */
const platformWaits = new Map<ExpertStep, Promise<PlatformWord>>();

/** Waits until all that the platform asked for a step is decided, and gets what the approved acts have brought. */
export function waitPlatformApproval(run: ExpertRun, step: ExpertStep): Promise<PlatformWord> {
  const waiting =
    platformWaits.get(step) ?? awaitPlatformWord(run, step).finally(() => void platformWaits.delete(step));
  platformWaits.set(step, waiting);
  return waiting;
}

async function awaitPlatformWord(run: ExpertRun, step: ExpertStep): Promise<PlatformWord> {
  let everyMs = 2 * POLL_MS;
  const look = async (): Promise<PlatformWord | undefined> => {
    const platform = window.BexaroPlatform;
    if (!platform) return { decided: false, error: 'platform-approvals-unavailable' };
    try {
      const lists = await platform.assistantRequests();
      const requests = requestsOf(step).map((id) => ({ id, status: statusOf(id, lists) }));
      if (requests.length === 0 || requests.some(({ status }) => !status)) {
        everyMs = 2 * POLL_MS;
        return undefined;
      }
      const done = requests.filter(({ status }) => status === 'approved' || status === 'executed');
      const hasFailed = requests.some(({ status }) => status === 'failed');
      if (done.length === 0) return { decided: true, approved: false, hasFailed };
      // What the approved acts have brought; they are not carried out again.
      const results = await Promise.all(done.map(({ id }) => platform.resumeAssistantRequest(id as number, null)));
      const told = results.map((result) => textOf(result?.reply));
      return { decided: true, approved: true, reply: [...told, hasFailed ? t('apprActFailed') : ''].join('\n') };
    } catch (error) {
      if (isRefusal(error)) return { decided: false, error: failureText(error) || 'approval-check-failed' };
      // No answer is no word yet.
      everyMs = Math.min(2 * everyMs, LONGEST_POLL_MS);
      return undefined;
    }
  };
  return (await watch(run, () => everyMs, look)) ?? STOPPED;
}

/** Nothing while the request waits. One that isn't listed may have been decided long ago, and waits too. */
function statusOf(request: string | number, lists: AssistantRequests | null): string | undefined {
  const isIt = ({ id }: AssistantRequest) => asText(id) === asText(request);
  if (recordsOf(lists?.requests).some(isIt)) return undefined;
  const decided = recordsOf(lists?.recent).find(isIt);
  return decided && (decided.status || 'decided');
}
