import { turnLanguage } from '../../chat/turn-language';
import { uuid } from '../../util/id';
import { recordsOf } from '../../util/record';
import { cut } from '../../util/text';
import { askPlatform, failureText } from '../ask-platform';
import { sendOwedConsent } from './consent';
import { buildPrompt } from './planning';
import { type ExpertRun, type ExpertStep, isRequestId, type StepEvidence } from './run';
import { saveRuns } from './runs';
import { isStopped } from './waits';

const EVIDENCE_CHARS = 600;

type StepOutcome =
  | { ok: true; evidence: StepEvidence }
  | { ok: false; needsPlatformApproval: true; approvalId: string | number | null; reply: string }
  | { ok: false; needsPlatformApproval?: never; error: string };

/** Sends one step to the platform. Only an answer in words, after which nothing awaits approval, is a result. */
export async function executeStep(run: ExpertRun, step: ExpertStep): Promise<StepOutcome> {
  try {
    // The platform must know first what the experts may see.
    await sendOwedConsent();
  } catch (error) {
    return { ok: false, error: failureText(error) || 'تعذّر النداء' };
  }
  if (isStopped(run)) return { ok: false, error: 'cancelled' };

  step.attempts++;
  step.messageId ??= uuid();
  saveRuns();
  const options = {
    expertRun: true,
    messageId: step.messageId,
    // What stands around the task is Arabic.
    lang: turnLanguage(run.title),
  };
  const answer = await askPlatform(buildPrompt(run, step), options, () => !isStopped(run));
  if ('failure' in answer) {
    if (answer.isOver) askAnew(step);
    return { ok: false, error: answer.isOver ? 'المنصة ردّت بلا نص — الخطوة لم تُحسَب منجزة' : answer.failure };
  }
  const { reply, requests, source = null, model = null } = answer.reply;
  const asked = recordsOf(requests);
  if (asked.length) {
    const [approvalId = null, ...otherApprovalIds] = asked.map(({ id }) => id).filter(isRequestId);
    Object.assign(step, { platformApprovalId: approvalId, otherApprovalIds });
    return { ok: false, needsPlatformApproval: true, approvalId, reply };
  }
  return { ok: true, evidence: { reply: excerptOf(reply), source, model } };
}

/** What is kept of a reply as the proof that a step was done. */
export function excerptOf(reply: string): string {
  return cut(reply.trim(), EVIDENCE_CHARS);
}

/** The platform is through with this request, so the next try is a new one. */
export function askAnew(step: ExpertStep): void {
  step.messageId = undefined;
  step.platformApprovalId = null;
}
