/*
 * Decides what the education screen shows and draws it. The view module holds the current view,
 * lesson and quiz, and each draw reads them afresh, so a change there becomes visible with the
 * next draw. A view whose lesson or quiz cannot be found gives way to the list of lessons.
 */
import { render as draw, html } from 'lit-html';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { currentScreen, redrawScreen, screens } from '../../shell/screens';
import { lessonList } from './lesson-list';
import { lessonView } from './lesson-view';
import { lessonById } from './lessons';
import { quizView } from './quiz-view';
import { resultsView } from './results-view';
import { tutorView } from './tutor-view';
import { currentLessonId, currentQuiz, currentView, go, startAtList } from './view';

screens.education.onOpen = startAtList;
screens.education.content = () => html`<div id="educationBody" class="stack">${content()}</div>`;

/** Draws the current view into a place of the caller's, or again on the screen. */
export function render(host?: HTMLElement | null): void {
  // A given host is drawn into whatever screen is open. Without one, nothing happens unless the
  // education screen is the current one.
  if (host) draw(content(), host);
  else if (currentScreen === 'education') redrawScreen();
}

function content(): unknown {
  const view = viewNow();
  // `viewNow` gives undefined for the list and for a view that cannot be shown, so the list never
  // gets a button back to itself.
  return view ? [backToList(), view] : lessonList();
}

/** Any view but the list. */
function viewNow(): unknown {
  const lesson = lessonById(currentLessonId);
  if (currentView === 'lesson' && lesson) return lessonView(lesson);
  if (currentView === 'quiz' && currentQuiz?.questions.length) return quizView(currentQuiz);
  if (currentView === 'results') return resultsView();
  return currentView === 'tutor' ? tutorView() : undefined;
}

function backToList() {
  return html`<button class="quiet text-link" @click=${() => go('list')}>${icon('back', 'flip')}${t('eduBackToList')}</button>`;
}
