/*
 * Lists the learning plans and asks for new ones in a dialog. A saved plan holds the ids of its
 * lessons, and its row compares them with the progress in the state to show how many are finished.
 * The module remembers the dialog it opened last, so that a refused form can be redrawn and a
 * change of account can close it.
 */
import { html } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { type Dialog, openDialog } from '../../shell/kit/dialog';
import { refuseAloud } from '../../shell/kit/field';
import { choiceField, drawFields, readFields, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { leftTyped } from '../../shell/kit/left-typed';
import { emptyNote, listRow, rowList } from '../../shell/kit/rows';
import { toastSaved } from '../../shell/kit/toast';
import { redrawScreen } from '../../shell/screens';
import { onAccountChange } from '../../store/account';
import type { LearningPlan } from '../../store/app-state';
import { saveEducationPlan, TEXT_LENGTH } from '../../store/learning';
import { state } from '../../store/live-state';
import { oneOf } from '../../util/text';
import { LEVELS, type Level } from './lesson';
import { LESSONS } from './lessons';
import { progressOf } from './progress';

export function plansSection() {
  const { plans } = state.education;
  return html`<section class="card">
    <h2 class="room-sec">${t('eduPlans')}</h2>
    ${plans.length ? rowList(plans, planRow) : emptyNote(t('eduNoPlans'))}
  </section>`;
}

function planRow({ goal, level, lessonIds, createdAt }: LearningPlan) {
  // Counted at every draw, so finishing a lesson changes no plan. With one of two lessons finished
  // the row reads `1/2`.
  const finished = lessonIds.filter((id) => progressOf(id)?.completed).length;
  const name = t(LEVELS[oneOf(level, Object.keys(LEVELS) as Level[], 'advanced')]);
  return listRow({
    title: goal,
    details: `${name} · ${finished}/${lessonIds.length} ${t('eduLessonsDone')} · ${createdAt}`,
  });
}

/**
 * The same object draws the form and reads it, so its keys name the values in `read.values` as
 * well as the ids `eduPlan-goal` and `eduPlan-level`.
 */
const fields = {
  goal: textField('eduPlanGoal', { required: true, maxLength: TEXT_LENGTH, placeholder: 'eduPlanGoalPh' }),
  level: choiceField('eduLevel', LEVELS),
};
let dialog: Dialog | undefined;
// Registered once, but it looks up `dialog` at the time of the change and so reaches the latest
// one. Left open, the form could save one account's goal into the plans of the next.
onAccountChange(() => dialog?.close());

const written = leftTyped('eduPlan');

/** Asks for a goal and a level. The plan then holds all lessons of that level. */
export function askForPlan(): void {
  const take = (event: SubmitEvent) => {
    event.preventDefault();
    const read = readFields(fields, event.currentTarget as HTMLFormElement);
    if ('refused' in read) {
      // The id has to be built in the same way as in `idOf` below, or it would not name the
      // refused field.
      refuseAloud(`eduPlan-${read.refused}`, read.wrong ?? 'required', () => dialog?.redraw());
      return;
    }
    const { goal, level } = read.values;
    // The ids are fixed at this moment, so a lesson added to the level later does not join plans
    // already saved.
    const lessonIds = LESSONS.filter((lesson) => lesson.level === level).map(({ id }) => id);
    saveEducationPlan({ goal, level, lessonIds });
    // Comes after the save and is not reached by a refused form, whose typed text is therefore not
    // dropped.
    written.drop();
    dialog?.close();
    toastSaved('eduPlanSaved');
    redrawScreen();
  };
  dialog = openDialog({
    title: t('eduNewPlan'),
    content: ({
      close,
    }) => html`<form class="form" novalidate @submit=${take} @input=${written.note} ${ref(written.hold)}>
      ${drawFields(fields, { idOf: (name) => `eduPlan-${name}` })}
      <div class="buttons modal-actions">
        <button type="button" class="btn bare" @click=${close}>${t('close')}</button>
        <button class="btn main primary">${t('eduSavePlan')}</button>
      </div>
    </form>`,
  });
}
