import { showFromTop } from '../../shell/kit/page';
import { currentScreen, redrawScreen } from '../../shell/screens';
import { onAccountChange } from '../../store/account';
import type { QuizQuestion } from './lesson';
import { lessonById } from './lessons';

export interface Quiz {
  /** Empty for a quiz of the tutor's. */
  lessonId: string;
  topic: string;
  questions: QuizQuestion[];
  /** The score of each try, the first one first. */
  scores: number[];
  /** Whether somebody has chosen an answer. */
  isBegun: boolean;
}

/** What the learning screen shows; any unknown name means the list. */
export let currentView = 'list';
export let currentLessonId = '';
export let currentQuiz: Quiz | undefined;

let openings = 0;

/** Holds until another view is opened, or the same one anew. */
export function viewMark(): () => boolean {
  const asked = openings;
  return () => asked === openings;
}

export function startAtList(): void {
  openings++;
  currentView = 'list';
}

/** Shows a view from its top. */
export function go(view = 'list'): void {
  openings++;
  currentView = view;
  if (currentScreen !== 'education') return;
  redrawScreen();
  showFromTop(document.getElementById('educationBody'));
}

export function openLesson(id: unknown): boolean {
  const lesson = lessonById(id);
  if (!lesson) return false;
  currentLessonId = lesson.id;
  go('lesson');
  return true;
}

export function startQuiz(lessonId: unknown): boolean {
  const lesson = lessonById(lessonId);
  if (!lesson) return false;
  showQuiz(lesson.id, lesson.title, lesson.quiz);
  return true;
}

export function showQuiz(lessonId: string, topic: string, questions: QuizQuestion[]): void {
  currentQuiz = { lessonId, topic, questions, scores: [], isBegun: false };
  go('quiz');
}

onAccountChange(() => {
  currentView = 'list';
  currentQuiz = undefined;
});
