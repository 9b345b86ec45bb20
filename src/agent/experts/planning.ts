import { t } from '../../shell/kit/language';
import { owned } from '../../store/owner';
import { cut, textOf } from '../../util/text';
import { nowIso } from '../../util/time';
import { expertsId } from './id';
import { EXPERTS, type ExpertProfile, expertById, SENSITIVE_ACTION, type StepTemplate } from './roster';
import type { ExpertRun, ExpertStep } from './run';
import { addRun, listRuns, logRun, saveRuns } from './runs';
import { signedAnew } from './waits';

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
  const fill = (text: string) => withTask(text, task).replaceAll('{prev}', () => summary);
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
  if (sensitiveTask && first) {
    steps.push(newStep(first.id, { ...CARRY_OUT, instruction: withTask(CARRY_OUT.instruction, task) }, true));
  }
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

/**
 * Where the user has signed other words than those of a step, they are the task from now on, also in every step still to
 * come: nothing of the old wording goes out again.
 */
export function takeSignedWording(run: ExpertRun, step: ExpertStep): void {
  const signed = signedAnew(step);
  if (!signed || signed === step.instruction) return;
  const before = taskIn(step, step.instruction);
  const task = taskIn(step, signed);
  run.title = cut(task, 200);
  step.instruction = signed;
  for (const later of run.steps.slice(run.steps.indexOf(step) + 1)) {
    const [begin] = aroundTask(later);
    const old = begin + before;
    if (later.instruction.startsWith(old)) later.instruction = begin + task + later.instruction.slice(old.length);
    // Worded by hand, it may speak of the old task all the same.
    else later.sensitive = true;
  }
}

/** What the platform reads for one step. */
export function buildPrompt({ title }: ExpertRun, step: ExpertStep): string {
  const { name, specialty, instructions } = profile(step.expertId);
  return [
    `[خبير: ${name} — ${specialty}]`,
    instructions,
    `المهمة: ${title}`,
    `الخطوة المطلوبة (نفّذ هذه الخطوة فقط): ${asked(step)}`,
    'رد بنتيجة هذه الخطوة فقط، بلا ادعاء تنفيذ خارجي.',
  ].join('\n');
}

/** The step that does what the others prepare says so also in the user's own words: or an answer would pass for the deed. */
function asked(step: ExpertStep): string {
  const { title, instruction } = step;
  const [begin] = aroundTask(step);
  return title === CARRY_OUT.title && !instruction.startsWith(begin) ? begin + instruction : instruction;
}

const research = expertById('research') as ExpertProfile;

/** The last step of a sensitive task: it does what the others only prepare. */
const CARRY_OUT: StepTemplate = {
  kind: 'execute',
  title: 'تنفيذ الطلب',
  instruction: 'نفّذ الطلب المطلوب فعلاً: {task} — نفّذ الفعل نفسه (لا تحليل ولا مسودة)، ورد بما تم فعلاً وما لم يتم.',
};

const TEMPLATES = [...EXPERTS.flatMap(({ steps }) => steps), CARRY_OUT];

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
  // What came before a change of the wording speaks of the old one.
  const signed = previous.steps.map(signedAnew).findLastIndex(Boolean);
  const steps = previous.steps.map(({ title, status, evidence }, place) => {
    const reply = evidence?.reply && place >= signed ? `: ${cut(evidence.reply, 200)}` : '';
    return `${title} [${status}]${reply}`;
  });
  return cut(
    `التشغيل السابق «${title}» بتاريخ ${createdAt}، حالته ${status}. خطواته: ${steps.join('؛ ') || 'بلا خطوات'}`,
    SUMMARY_LENGTH,
  );
}

function withTask(text: string, task: string): string {
  return text.replaceAll('{task}', () => task);
}

/** The task that a step's words speak of: all of them, where the user has written them anew. */
function taskIn(step: ExpertStep, words: string): string {
  const [begin, end] = aroundTask(step);
  const task = words.slice(words.startsWith(begin) ? begin.length : 0);
  return (task.endsWith(end) ? task.slice(0, task.length - end.length) : task).trim() || words;
}

/** What stands before and behind the task in a step's template. */
function aroundTask({ title }: ExpertStep): [begin: string, end: string] {
  const template = TEMPLATES.find((template) => template.title === title);
  const [begin = '', end = ''] = template?.instruction.split('{task}') ?? [];
  return [begin, end];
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
    otherApprovalIds: [],
    attempts: 0,
    approvedByUser: undefined,
    messageId: undefined,
  };
}
