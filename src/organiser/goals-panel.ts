import { html } from 'lit-html';
import { arrangedRows, isOlder } from '../shell/kit/arranged-rows';
import { arrangement, type Left } from '../shell/kit/arrangement';
import { confirmDelete } from '../shell/kit/dialogs';
import { choiceField, textField } from '../shell/kit/form-fields';
import { icon, signed } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { mixedText, ownSentence } from '../shell/kit/mixed-text';
import { recordForm } from '../shell/kit/record-form';
import { emptyList } from '../shell/kit/remote-view';
import { dashed } from '../shell/kit/row-texts';
import { deleteButton, iconButton, listRow, rowButton } from '../shell/kit/rows';
import { toggleRow } from '../shell/kit/setting-row';
import { toastSaved } from '../shell/kit/toast';
import { openRoom } from '../shell/rooms';
import type { TextKey } from '../shell/strings';
import { state } from '../store/live-state';
import { GOAL_CATEGORIES, type Goal, goal } from '../store/records/goals';
import { clamp } from '../util/number';
import { panels, renderDockPanel } from './dock';
import { goalCatKey, goalStatusLine, questionsFor } from './goal-clarity';
import { changeGoal, goals } from './goals';

const STEP = 10;
const isRead = goals.isKnown;
/** What is reached comes after the rest. */
const order = arrangement<Goal>({ isOver: ({ done }) => done, isRead });
const rows = arrangedRows<Goal>(renderDockPanel, { isOver: isOlder, isRead });

panels.goals.onOpen = goals.pullOnce;
panels.goals.content = () => html`
    ${toggleRow('goalsTrack', state.goalsTrack ? 'goalsTrackOn' : 'goalsTrackOff', () => state.goalsTrack, track)}
    ${rows.view(order.halves(goals.records()).flat(), goalRow, emptyList(goals, t('goalsEmpty')))}
    <button class="btn wide" @click=${() => openRoom('worklog')}>${t('worklogRoom')}</button>
    <button class="btn main wide" @click=${goalForm}>${t('newGoal')}</button>`;

function track(on: boolean): void {
  state.goalsTrack = on;
  renderDockPanel();
}

function goalRow(goal: Goal, left?: Left) {
  const { title, desc, category, progress, done } = goal;
  const move = (by: number) => changeGoal(goal, { progress: clamp(progress + by, 0, 100) });
  return listRow({
    title: done ? dashed(title, signed('done', t('goalDone'))) : title,
    details: [
      html`${t(goalCatKey(category))} ${mixedText(desc)}`,
      ownSentence(goalStatusLine(goal)),
      `${t('goalProgress')}: ${progress}%`,
    ],
    look: 'goal-row',
    start: html`<button
      class="tap"
      role="checkbox"
      aria-checked=${String(done)}
      aria-label="${t('goalDone')}: ${title}"
      @click=${() => changeGoal(goal, { done: !done })}
    >${icon(done ? 'select' : 'open')}</button>`,
    controls: [
      rowButton(t('goalRefine'), () => goalChatSheet(goal), { of: title }),
      iconButton('less', `${t('goalProgress')} −${STEP}: ${title}`, () => move(-STEP), { marks: { quick: '' } }),
      iconButton('add', `${t('goalProgress')} +${STEP}: ${title}`, () => move(STEP), { marks: { quick: '' } }),
      deleteButton(title, async () => {
        if (!(await confirmDelete())) return;
        rows.mayLeave(goal, 'deleted');
        goals.remove(goal);
      }),
    ],
    left,
  });
}

function goalForm(): void {
  const categories = Object.fromEntries(GOAL_CATEGORIES.map((category) => [category, goalCatKey(category)]));
  const fields = {
    glTitle: textField('goalTitlePh', { required: true, maxLength: goal.limits.title }),
    glCat: choiceField('goalCategory', categories as Record<Goal['category'], TextKey>),
    glDesc: textField('goalDescPh', { maxLength: goal.limits.desc }),
  };
  recordForm('newGoal', fields, ({ glTitle, glCat, glDesc }) =>
    goals.add({ title: glTitle, category: glCat, desc: glDesc }),
  );
}

/** Asks what clears a goal up. The answers stay with the goal; nothing goes into the conversation. */
function goalChatSheet(entry: Goal): void {
  const [target, blocker] = questionsFor(entry.category);
  const { q1 = '', q2 = '' } = entry.answers;
  const note = html`<p><b>${mixedText(entry.title)}</b></p><p class="meta">${t('goalChatHint')}</p>`;
  const save = ({ gqA1, gqA2 }: { gqA1: string; gqA2: string }) => {
    // What was not changed here may have been answered on another phone meanwhile.
    const changed = { ...(gqA1 !== q1 && { q1: gqA1 }), ...(gqA2 !== q2 && { q2: gqA2 }) };
    changeGoal(entry, { answers: { ...entry.answers, ...changed } });
    toastSaved('goalAnswersSaved');
  };
  const answer = { placeholder: 'goalAnswerPh', maxLength: goal.limits.answers } as const;
  const fields = { gqA1: textField(target, answer), gqA2: textField(blocker, answer) };
  recordForm('goalChatTitle', fields, save, { start: { gqA1: q1, gqA2: q2 }, note, about: entry.id });
}
