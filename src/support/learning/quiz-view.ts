/*
 * Draws a quiz as a form and grades it on submit. Each complete try adds its score to the quiz
 * object itself, so a redraw shows all tries so far below the questions. Quizzes of lessons and of
 * the tutor share this path, and only those with a lesson id also change the progress of a lesson.
 */
import { html, nothing } from 'lit-html';
import { anewFor } from '../../shell/kit/anew-for';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { outOf } from '../../shell/kit/row-texts';
import { toast, toastSaved } from '../../shell/kit/toast';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { recordEducationResult, recordLessonComplete } from '../../store/learning';
import { asText } from '../../util/text';
import type { QuizQuestion } from './lesson';
import type { Quiz } from './view';

/** The questions of a lesson or of the tutor. It stays after a try, for the next one. */
export function quizView(quiz: Quiz) {
  const { lessonId, topic, questions, scores } = quiz;
  // Any change of a choice bubbles up to the form and sets the mark. The tutor reads it before it
  // opens a late quiz in place of this one.
  const begin = () => {
    quiz.isBegun = true;
  };
  const submit = (event: SubmitEvent) => {
    event.preventDefault();
    grade(quiz, new FormData(event.currentTarget as HTMLFormElement));
  };
  // The questions of a lesson are marked as Arabic. A quiz without a lesson id gets neither `lang`
  // nor `dir`, as its language is not known.
  const view = html`<form class="stack quiz" @change=${begin} @submit=${submit}>
    <h2 class="room-sec">${t('eduQuizTitle')}: ${mixedText(topic)}</h2>
    <div class="stack" lang=${lessonId ? 'ar' : nothing} dir=${lessonId ? 'rtl' : nothing}>
      ${questions.map(questionView)}
    </div>
    <button class="btn main primary block wide">${t('eduSubmitQuiz')}</button>
    <div class="stack" role="status">${scores.map((score) => outcome(score, questions.length))}</div>
  </form>`;
  // Another quiz begins with nothing chosen.
  return anewFor(quiz, view);
}

/**
 * The name `q0`, `q1` and so on groups the buttons of a question, and `grade` reads the choice
 * under it. Values count from 0 like `answer`, though the shown number starts at 1. The choices
 * pass through `asText` because those of the tutor are checked in number, not in type.
 */
function questionView({ q, choices }: QuizQuestion, place: number) {
  return html`<fieldset class="card field checks">
    <legend><b>${place + 1}. ${mixedText(q)}</b></legend>
    ${choices.map(
      (choice, value) => html`<label>
        <input type="radio" name=${`q${place}`} value=${value}> <span>${mixedText(asText(choice))}</span>
      </label>`,
    )}
  </fieldset>`;
}

function outcome(score: number, total: number) {
  return html`<section class="card">
    <h3>${t('eduQuizResult')}</h3>
    <p><b>${outOf(score, total)}</b> — ${t(verdict(score, total))}</p>
  </section>`;
}

function verdict(score: number, total: number): TextKey {
  if (score === total) return 'eduPerfect';
  // Half is enough: 2 of 4 gives 4 >= 4, while 1 of 3 gives 2 >= 3 and asks for another try.
  return 2 * score >= total ? 'eduGood' : 'eduRetry';
}

function grade(quiz: Quiz, chosen: FormData): void {
  const { lessonId, topic, questions, scores } = quiz;
  const answers = questions.map((_, place) => chosen.get(`q${place}`));
  // `FormData.get` gives null for a question with nothing chosen, and a single one stops the try
  // before anything is recorded.
  if (answers.includes(null)) {
    toast(t('eduAnswerAll'));
    return;
  }
  // Form values are strings, so '1' has to become 1 before the strict comparison.
  const score = questions.filter(({ answer }, place) => Number(answers[place]) === answer).length;
  recordEducationResult({ kind: 'quiz', lessonId, topic, score, total: questions.length });
  // Any complete try finishes the lesson, even with a score of 0.
  if (lessonId) recordLessonComplete(lessonId, score);
  // Must come before the redraw, which puts the outcome on the page for the scroll below to find
  // as the last child.
  scores.push(score);
  toastSaved('eduResultSaved');
  redrawScreen();
  document.querySelector('.quiz [role=status] > :last-child')?.scrollIntoView({ block: 'center' });
}
