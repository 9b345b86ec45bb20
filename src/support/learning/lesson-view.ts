/*
 * Shows one lesson with buttons to take its quiz or to mark it as finished. The labels follow the
 * language of the page, while title and body are marked as Arabic and run right to left.
 */
import { html } from 'lit-html';
import { t } from '../../shell/kit/language';
import { toastSaved } from '../../shell/kit/toast';
import { recordLessonComplete } from '../../store/learning';
import { LEVELS, type Lesson } from './lesson';
import { startQuiz } from './view';

export function lessonView({ id, level, minutes, title, body }: Lesson) {
  // Passes no score, unlike a graded quiz, which finishes the lesson with one.
  const finish = () => {
    recordLessonComplete(id);
    toastSaved('eduLessonDone');
  };
  return html`
    <article class="card lesson">
      <h2 class="room-sec" lang="ar" dir="rtl">${title}</h2>
      <p class="meta sub">${t(LEVELS[level])} · ${t('eduMinutes', { n: minutes })} · ${t('eduAuthoredNote')}</p>
      ${body.map((paragraph) => html`<p lang="ar" dir="rtl">${paragraph}</p>`)}
    </article>
    <div class="buttons start btn-row">
      <button class="btn main primary" @click=${() => startQuiz(id)}>${t('eduStartQuiz')}</button>
      <button class="btn" @click=${finish}>${t('eduMarkDone')}</button>
    </div>`;
}
