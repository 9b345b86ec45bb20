import { defineBareRecord, type RecordOf } from '../../store/records/define';
import { amount, choice, filledOr, flag, listOf, optionalText, text } from '../../store/records/fields';
import { isNumber } from '../../util/number';
import { isRecord } from '../../util/record';
import { asText, isFilled, textOf } from '../../util/text';
import { nowIso } from '../../util/time';
import { expertsId } from './id';

const whole = text(Number.POSITIVE_INFINITY);
const onlyTrue = (value: unknown) => value === true || undefined;

const expertStep = defineBareRecord({
  id: filledOr(expertsId),
  expertId: whole,
  title: whole,
  instruction: whole,
  kind: choice('analyse', 'design', 'verify', 'draft', 'execute'),
  /** Waits for the user's word before it goes out. */
  sensitive: flag,
  status: choice('pending', 'running', 'waiting-approval', 'done', 'failed', 'skipped'),
  result: () => null,
  /** What the platform answered. */
  evidence: (value): StepEvidence | null =>
    isRecord(value)
      ? { reply: textOf(value.reply), source: optionalText()(value.source), model: optionalText()(value.model) }
      : null,
  error: optionalText(),
  /** The paper on the approvals desk. */
  decisionId: optionalText(),
  platformApprovalId: (value): string | number | null => (isRequestId(value) ? value : null),
  /** What the platform asked for with the same reply. */
  otherApprovalIds: (value): (string | number)[] => (Array.isArray(value) ? value.filter(isRequestId) : []),
  attempts: amount,
  approvedByUser: onlyTrue,
  /** Names the step's request, which the platform carries out once, however often it is sent. */
  messageId: (value) => (isFilled(value) ? value : undefined),
});

/** One task that the experts carry out, step by step. */
export const expertRun = defineBareRecord({
  id: filledOr(expertsId),
  title: text(200),
  createdAt: filledOr(nowIso),
  status: choice('pending', 'planning', 'running', 'waiting_approval', 'completed', 'failed', 'cancelled'),
  /** A mark on a run that works, which then waits for the user. */
  paused: flag,
  /** Asks the run's loop to end. */
  cancelled: onlyTrue,
  experts: (value): string[] => (Array.isArray(value) ? value.map(asText) : []),
  steps: listOf(expertStep),
  log: listOf(defineBareRecord({ at: whole, msg: whole })),
  /** No expert matched the task. */
  fallback: flag,
});

export interface StepEvidence {
  reply: string;
  source: string | null;
  model: string | null;
}

export type ExpertRun = RecordOf<typeof expertRun>;
export type ExpertStep = ExpertRun['steps'][number];

export function isRequestId(value: unknown): value is string | number {
  return isFilled(value) || isNumber(value);
}

/** What the user did not allow was not done, although the run has come to its end. */
export function isPartRefused({ steps }: ExpertRun): boolean {
  return steps.some(({ status }) => status === 'skipped');
}

/** Whether the user had to sign for any of it. What nobody signs was only written, and no errand was run. */
export function isSigned({ steps }: ExpertRun): boolean {
  return steps.some((step) => step.sensitive || requestsOf(step).length > 0);
}

/** All that the platform has asked for before it carries a step out. */
export function requestsOf({ platformApprovalId, otherApprovalIds }: ExpertStep): (string | number)[] {
  return platformApprovalId === null ? [] : [platformApprovalId, ...otherApprovalIds];
}
