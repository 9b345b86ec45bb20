import { html, nothing } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { STEP_MAX_CHARS } from '../../platform/chat-turn';
import { cardSection } from '../../shell/kit/card-section';
import { field, refuseAloud, tooLong } from '../../shell/kit/field';
import { signed } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { leftTyped } from '../../shell/kit/left-typed';
import { listed } from '../../shell/kit/row-texts';
import { deleteButton, listRow, rowList } from '../../shell/kit/rows';
import { toast } from '../../shell/kit/toast';
import { onAccountChange } from '../../store/account';
import { takeOut } from '../../util/list';
import { cut } from '../../util/text';
import { consentReady } from './consent';
import { showConsentCard } from './consent-card';
import { analyseTask, createRun, type ExpertPlan } from './planning';
import { expertById } from './roster';
import type { ExpertStep } from './run';
import { startRun } from './run-loop';
import { redrawExperts } from './runs';
import { stepRowEditor } from './step-editor';
import { showRun } from './view';

/** The words of a step stand around it. */
const TASK_LENGTH = STEP_MAX_CHARS - 150;

/** The plan that the user looks at, until it is begun or given up. */
let pending: { task: string; plan: ExpertPlan } | undefined;
onAccountChange(() => {
  pending = undefined;
});

/** The task stands in the form until it has begun. */
const written = leftTyped('expertTask');

export function newTaskCard() {
  return cardSection(
    { title: 'expNewTask' },
    html`<form id="expertTask" class="form" novalidate @submit=${analyse} @input=${written.note} ${ref(written.hold)}>
        ${field({ id: 'expertTaskText', name: 'task', label: t('expTaskPh'), type: 'long' })}
        <button class="btn main">${t('expAnalyse')}</button>
      </form>
      ${pending ? planEditor(pending.plan) : nothing}`,
  );
}

function analyse(event: SubmitEvent): void {
  event.preventDefault();
  showPlan(String(new FormData(event.currentTarget as HTMLFormElement).get('task')).trim());
}

function showPlan(task: string): void {
  const wrong = task.length < 3 ? 'expTaskEmpty' : tooLong(task, TASK_LENGTH);
  if (wrong) {
    refuseAloud('expertTaskText', wrong, redrawExperts);
    return;
  }
  pending = { task, plan: analyseTask(task) };
  redrawExperts();
}

function planEditor({ experts, steps, fallback }: ExpertPlan) {
  const names = listed(experts.map(({ id }) => expertName(id)));
  return html`<div id="expertPlan" class="stack">
    <h3>${t('expPlanTitle')}</h3>
    <p class="meta">${[t('expPlanHint'), fallback && t('expNoExpertMatch')].filter(Boolean).join(' — ')}</p>
    <p>${t('expExpertsChosen')}: ${names}</p>
    ${rowList(steps, (step, place) => [plannedStep(step, place, steps), stepRowEditor(step, redrawExperts)])}
    <div class="buttons">
      <button class="btn bare" @click=${giveUp}>${t('cancel')}</button>
      <button class="btn main" @click=${begin}>${t('expStart')}</button>
    </div>
  </div>`;
}

function plannedStep(step: ExpertStep, place: number, steps: ExpertStep[]) {
  const { title, expertId, instruction, sensitive } = step;
  const remove = () => {
    takeOut(steps, step);
    redrawExperts();
  };
  return listRow({
    title: [`${place + 1}. ${title}`, expertName(expertId)],
    details: [cut(instruction, 120), sensitive ? signed('warning', t('expSensitive')) : undefined],
    controls: deleteButton(title, remove),
  });
}

export function expertName(id: string): string {
  return expertById(id)?.name ?? id;
}

function giveUp(): void {
  pending = undefined;
  redrawExperts();
}

function begin(): void {
  if (!pending) return;
  const { task, plan } = pending;
  const typed = written.text('task').trim();
  // Who has corrected the task above means that one, and sees its plan first.
  if (typed && typed !== task) showPlan(typed);
  else if (plan.steps.length === 0) toast(t('expNoSteps'));
  else if (!consentReady()) showConsentCard();
  else {
    const { id } = createRun(task, plan);
    if (typed === task) written.drop();
    pending = undefined;
    showRun(id);
    void startRun(id);
  }
}
