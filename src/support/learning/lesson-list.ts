/*
 * Builds the start view of learning: buttons to the other views, a card of lessons for each level,
 * and the plans. Each row joins the fixed text of a lesson with the progress in the state, read
 * anew at every draw. Taps lead on through `go` and `openLesson`.
 */
import { html, nothing } from 'lit-html';
import { signed } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { listRow, rowList } from '../../shell/kit/rows';
import { LEVELS, type Lesson, type Level } from './lesson';
import { LESSONS } from './lessons';
import { askForPlan, plansSection } from './plans';
import { progressOf } from './progress';
import { go, openLesson } from './view';

export function lessonList() {
  return html`
    <p class="meta sub note-box">${t('eduSub')}</p>
    <p class="meta sub">${t('eduAuthoredNote')}</p>
    <div class="buttons start btn-row">
      <button class="btn main primary" @click=${() => go('tutor')}>${t('askTutor')}</button>
      <button class="btn" @click=${() => go('results')}>${t('eduResults')}</button>
      <button class="btn" @click=${askForPlan}>${t('eduNewPlan')}</button>
    </div>
    ${(Object.keys(LEVELS) as Level[]).map(
      (level) => html`<section class="card">
        <h2 class="room-sec">${t(LEVELS[level])}</h2>
        ${rowList(
          LESSONS.filter((lesson) => lesson.level === level),
          lessonRow,
        )}
      </section>`,
    )}
    ${plansSection()}`;
}

function lessonRow({ id, title, minutes, quiz }: Lesson) {
  // A lesson never touched has no progress, and the empty object then leaves both fields
  // undefined.
  const { completed, bestScore } = progressOf(id) ?? {};
  const length = t('eduMinutes', { n: minutes });
  // The score is tested for being a number, not for being truthy, so a best score of 0 still shows
  // as `0/3`, while a lesson finished without a quiz shows its length alone.
  return listRow({
    title: html`<span lang="ar" dir="rtl">${title}</span>${completed ? html` — ${signed('done', t('taskDone'))}` : nothing}`,
    details: typeof bestScore === 'number' ? `${length} · ${t('eduBestScore')} ${bestScore}/${quiz.length}` : length,
    onTap: () => openLesson(id),
  });
}
