import { render } from './learning-screen';
import { LESSONS, lessonById } from './lessons';
import { parseQuizJson, tutorPrompt } from './tutor';
import { go, openLesson, startQuiz } from './view';

/** Learning as other modules and tools reach it. */
export const education = { LESSONS, lessonById, render, openLesson, startQuiz, go, tutorPrompt, parseQuizJson };
window.BexaroEducation = education;
