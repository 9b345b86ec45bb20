/*
 * Draws the tasks screen and turns its taps into changes of the task collection. Opening the
 * screen starts pulls of the tasks and of the achievements, while the content is drawn from what
 * is held at that moment. Finishing a task goes through a form that asks for evidence; reopening
 * it takes effect at once.
 */
import { html } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { arrangedRows } from '../shell/kit/arranged-rows';
import type { Left } from '../shell/kit/arrangement';
import { confirmDelete } from '../shell/kit/dialogs';
import { dateField, longField, textField } from '../shell/kit/form-fields';
import { signed } from '../shell/kit/icon';
import { currentLang, t } from '../shell/kit/language';
import { ownSentence } from '../shell/kit/mixed-text';
import { recordForm } from '../shell/kit/record-form';
import { emptyList } from '../shell/kit/remote-view';
import { dashed, facts } from '../shell/kit/row-texts';
import { deleteButton, listRow, rowButton } from '../shell/kit/rows';
import { redrawScreen, screens } from '../shell/screens';
import type { Task } from '../store/app-state';
import { displayDate, utcDay } from '../util/time';
import { achievements, achievementsText } from './achievements';
import { addTask, changeTask, removeTask, tasks } from './tasks';

/**
 * A done task is over from the next UTC day on: done on 2027-01-03, it is not over that day but is
 * on 2027-01-04. Days compare as text because year, month and day stand in that order. A missing
 * day counts as empty text, which sorts before any day.
 */
const rows = arrangedRows<Task>(redrawScreen, {
  isOver: ({ done, doneAt }) => done && (doneAt ?? '') < utcDay(),
  isRead: tasks.isKnown,
});

screens.tasks.onOpen = () => {
  tasks.pullOnce();
  // The account's own count stands above the list, which must say the same.
  void tasks.pull();
  void achievements.load();
};
screens.tasks.content = () => html`
    <div id="tasksList" class="stack">
      <div id="tasksAboutNote" class="note note-box"><p>${t('tasksAbout')}</p><p>${t('tasksWhy')}</p></div>
      <p id="tasksAchievements" role="status">${achievementsText()}</p>
      ${rows.view(tasks.records(), drawChanged, emptyList(tasks, t('tasksEmpty')))}
    </div>
    <button id="newTaskBtn" class="btn main wide" @click=${taskForm}>${t('newTask')}</button>`;

/** A tap on one of a thousand draws that one alone. */
function drawChanged(task: Task, left?: Left) {
  // `guard` compares each value by identity. A task can be changed in place, as `sendChange` does
  // with `doneAt`, so its JSON text is compared instead of the object. The language is listed
  // because the labels depend on it.
  return guard([JSON.stringify(task), currentLang(), left], () => taskRow(task, left));
}

function taskRow(task: Task, left?: Left) {
  const { title, date, note, done, evidence } = task;
  const about = facts(displayDate(date), note);
  const proof = evidence ? `${t('taskEvidenceLabel')}: ${evidence}` : t('taskNoEvidence');
  return listRow({
    title: done ? dashed(title, signed('done', t('taskDone'))) : title,
    details: done ? [about, ownSentence(proof)] : about,
    controls: [
      rowButton(t(done ? 'taskUndone' : 'taskDone'), () => (done ? reopen(task) : askForEvidence(task)), {
        of: title,
      }),
      deleteButton(title, async () => {
        if (!(await confirmDelete())) return;
        // Comes after the confirmation, so a cancelled deletion leaves the row alone, and before
        // the removal, which redraws at once.
        rows.mayLeave(task, 'deleted');
        removeTask(task);
      }),
    ],
    left,
  });
}

function reopen(task: Task): void {
  // The evidence goes too, so finishing the task again starts without the old proof.
  changeTask(task, { done: false, doneAt: null, evidence: '' });
}

function askForEvidence(task: Task): void {
  const fields = { tkEvidence: longField('taskEvidenceLabel', { placeholder: 'taskEvidencePh' }) };
  // The day is taken when the form is submitted, not when it opens. Empty evidence is accepted
  // here, and the row then says that there is none.
  const close = ({ tkEvidence }: { tkEvidence: string }) =>
    changeTask(task, { done: true, doneAt: utcDay(), evidence: tkEvidence });
  recordForm('taskEvidenceTitle', fields, close, { about: task.id });
}

function taskForm(): void {
  const fields = {
    tkTitle: textField('newTask', { required: true, placeholder: 'taskTitlePh' }),
    tkDate: dateField('apptDate'),
    tkNote: textField('apptNotePh'),
  };
  recordForm('newTask', fields, ({ tkTitle, tkDate, tkNote }) =>
    addTask({ title: tkTitle, date: tkDate, note: tkNote }),
  );
}
