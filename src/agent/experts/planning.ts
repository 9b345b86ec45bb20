import { t } from '../../shell/kit/language';
import { owned } from '../../store/owner';
import { cut, textOf } from '../../util/text';
import { nowIso } from '../../util/time';
import { expertsId } from './id';
import { EXPERTS, type ExpertProfile, expertById, SENSITIVE_ACTION, type StepTemplate } from './roster';
import type { ExpertRun, ExpertStep } from './run';
import { addRun, listRuns, logRun, saveRuns } from './runs';

const MAX_STEPS = 6;
const MAX_EXPERTS = 3;
const SUMMARY_LENGTH = 1200;

/** What the experts would do for a task; the user may change its steps before a run is made of it. */
export interface ExpertPlan {
  experts: Choice[];
  steps: ExpertStep[];
  /** No expert matched the task. */
  fallback: boolean;
  sensitiveTask: boolean;
}

interface Choice {
  id: string;
  /** How many of the expert's keywords the task holds. */
  score: number;
  hits: string[];
}

/** Chooses the experts for a task by their keywords, and lays out their steps. */
export function analyseTask(taskText: unknown): ExpertPlan {
  const task = textOf(taskText).trim();
  const matching = choicesFor(task).slice(0, MAX_EXPERTS);
  const fallback = matching.length === 0;
  const experts = fallback ? [{ id: research.id, score: 0, hits: [] }] : matching;
  const sensitiveTask = SENSITIVE_ACTION.test(task);

  const summary = prevRunSummary();
  const fill = (text: string) => text.replaceAll('{task}', () => task).replaceAll('{prev}', () => summary);
  const steps = experts
    .flatMap(({ id }) => profile(id).steps.map((template) => ({ id, template })))
    .slice(0, sensitiveTask ? MAX_STEPS - 1 : MAX_STEPS)
    .map(({ id, template }) =>
      newStep(
        id,
        { ...template, instruction: fill(template.instruction) },
        sensitiveTask && template.kind === 'execute',
      ),
    );
  const [first] = experts;
  if (sensitiveTask && first) steps.push(newStep(first.id, carryOut(task), true));
  return { experts, steps, fallback, sensitiveTask };
}

/** Makes a run of a plan, with whatever the user has changed in its steps. */
export function createRun(taskText: unknown, { experts, steps, fallback }: ExpertPlan): ExpertRun {
  const run: ExpertRun = owned({
    id: expertsId(),
    title: cut(textOf(taskText).trim(), 200),
    createdAt: nowIso(),
    status: 'planning',
    paused: false,
    cancelled: undefined,
    experts: experts.map(({ id }) => id),
    steps,
    log: [],
    fallback,
  });
  logRun(run, `${t('expPlanCreated')} — ${experts.length} ${t('expExpertsCount')}`);
  addRun(run);
  saveRuns();
  return run;
}

/** What the platform reads for one step. */
export function buildPrompt({ title }: ExpertRun, { expertId, instruction }: ExpertStep): string {
  const { name, specialty, instructions } = profile(expertId);
  return [
    `[خبير: ${name} — ${specialty}]`,
    instructions,
    `المهمة: ${title}`,
    `الخطوة المطلوبة (نفّذ هذه الخطوة فقط): ${instruction}`,
    'رد بنتيجة هذه الخطوة فقط، بلا ادعاء تنفيذ خارجي.',
  ].join('\n');
}

const research = expertById('research') as ExpertProfile;

function profile(id: string): ExpertProfile {
  return expertById(id) ?? research;
}

/** The experts whose keywords occur in the task, the best match first. */
function choicesFor(task: string): Choice[] {
  const text = task.toLowerCase();
  return EXPERTS.map(({ id, keywords }) => {
    const hits = keywords.filter((keyword) => text.includes(keyword.toLowerCase()));
    return { id, score: hits.length, hits };
  })
    .filter(({ score }) => score > 0)
    .sort((one, other) => other.score - one.score);
}

/** What the logic expert compares with. */
function prevRunSummary(): string {
  const previous = listRuns().find(({ status }) => status === 'completed');
  if (!previous) return 'لا يوجد تشغيل سابق مسجّل للمقارنة — هذه أول مقارنة.';
  const { title, createdAt, status } = previous;
  const steps = previous.steps.map(({ title, status, evidence }) => {
    const reply = evidence?.reply ? `: ${cut(evidence.reply, 200)}` : '';
    return `${title} [${status}]${reply}`;
  });
  return cut(
    `التشغيل السابق «${title}» بتاريخ ${createdAt}، حالته ${status}. خطواته: ${steps.join('؛ ') || 'بلا خطوات'}`,
    SUMMARY_LENGTH,
  );
}

function carryOut(task: string): StepTemplate {
  const instruction = `نفّذ الطلب المطلوب فعلاً: ${task} — نفّذ الفعل نفسه (لا تحليل ولا مسودة)، ورد بما تم فعلاً وما لم يتم.`;
  return { kind: 'execute', title: 'تنفيذ الطلب', instruction };
}

function newStep(expertId: string, { kind, title, instruction }: StepTemplate, sensitive: boolean): ExpertStep {
  return {
    id: expertsId(),
    expertId,
    title,
    instruction,
    kind,
    sensitive,
    status: 'pending',
    result: null,
    evidence: null,
    error: null,
    decisionId: null,
    platformApprovalId: null,
    attempts: 0,
    approvedByUser: undefined,
    messageId: undefined,
  };
}
