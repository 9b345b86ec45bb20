/*
 * Drives the learning screen through its own markup, by taps and typed fields, and checks the text
 * on the page and the results in the state. The model is replaced by a `sendChat` whose promises
 * wait in `answers`, so a test decides when a reply comes and what happens before it. Page, state
 * and account start anew for each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { ModelChatResult } from '../../chat/model-component';
import { closeDialogs } from '../../shell/kit/dialog';
import { t } from '../../shell/kit/language';
import { showScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { noteAccountChange } from '../../store/account';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { showPage } from '../../testing/page';
import { education } from '.';

const { LESSONS, go, openLesson, parseQuizJson, startQuiz } = education;
const question = { q: '2 + 2', choices: ['3', '4'], answer: 1 };
const reply = (...questions: object[]) => JSON.stringify(questions);
/** Answers the tutor's requests, the oldest first. */
let answers: ((result: ModelChatResult) => void)[];

beforeEach(() => {
  closeDialogs();
  showPage();
  replaceState(blankState());
  // A reply still awaited from an earlier test then belongs to a former account, and the tutor
  // drops it.
  noteAccountChange();
  answers = [];
  // The promise stays open until `answer` settles it, which leaves time to look at the page while
  // the tutor is thinking.
  window.BexaroModel = { sendChat: () => new Promise((resolve) => answers.push(resolve)) };
  showScreen('education');
});

const body = () => document.querySelector('#educationBody')?.textContent ?? '';
const toastText = () => document.querySelector('#toast span')?.textContent;

/**
 * Looks for the translated label on the screen and in open dialogs. When no button matches,
 * nothing is tapped, and the expectation after it has to notice.
 */
function tap(label: TextKey): void {
  [...document.querySelectorAll<HTMLElement>('#educationBody button, .modal button')]
    .find((button) => button.textContent.trim() === t(label))
    ?.click();
}

/**
 * `choose(0, 2)` picks the value 0 in the first question and 2 in the second. Questions beyond the
 * arguments keep what they had.
 */
function choose(...answers: number[]): void {
  for (const [place, answer] of answers.entries()) {
    document.querySelector<HTMLElement>(`[name=q${place}][value="${answer}"]`)?.click();
  }
}

function ask(topic: string, how: TextKey): void {
  const field = document.querySelector<HTMLInputElement>('#eduTutorForm input');
  if (field) field.value = topic;
  tap(how);
}

async function answer(text: string): Promise<void> {
  answers.shift()?.({ text });
  // The timer runs after the pending promise callbacks, so the tutor has dealt with the reply
  // before the test goes on.
  await new Promise((resolve) => setTimeout(resolve));
}

test.each(LESSONS)('the lesson $id is whole, and as long as it says', ({ minutes, body, quiz }) => {
  const words = body.join(' ').split(' ').length;
  expect([body.length, quiz.length]).toEqual([4, 3]);
  // A lesson said to take 3 minutes must have more than 240 and fewer than 480 words.
  expect(Math.abs(words / 120 - minutes)).toBeLessThan(1);
  for (const { choices, answer } of quiz) expect(choices[answer]).toBeTruthy();
});

test('a quiz counts its score, keeps the best one, and takes no half answers', () => {
  const [lesson] = LESSONS;
  const right = lesson?.quiz.map((each) => each.answer) ?? [];
  startQuiz(lesson?.id);
  // One answer too few leaves the last question open, so the try must be refused and no result
  // stored.
  choose(...right.slice(1));
  tap('eduSubmitQuiz');
  expect(toastText()).toBe(t('eduAnswerAll'));
  expect(state.education.results).toEqual([]);
  choose(...right);
  tap('eduSubmitQuiz');
  expect(body()).toContain(t('eduPerfect'));
  // Moves the first answer to another of the values 0 to 2. Two of three are then right, and 4 >=
  // 3 earns the middle verdict.
  choose(((right[0] ?? 0) + 1) % 3);
  tap('eduSubmitQuiz');
  expect(body()).toContain(t('eduGood'));
  // The newest result stands first, though the perfect score came before it.
  expect(state.education.results.map(({ score }) => score)).toEqual([2, 3]);
  go('list');
  expect(body()).toContain(`${t('eduBestScore')} 3/3`);
  // A name that objects inherit must not pass for a lesson id.
  expect(openLesson('constructor')).toBe(false);
});

test('a plan needs a goal, and counts the finished lessons of its level', () => {
  tap('eduNewPlan');
  tap('eduSavePlan');
  expect(toastText()).toBe(t('required'));
  const goal = document.querySelector<HTMLInputElement>('.modal input');
  const level = document.querySelector<HTMLSelectElement>('.modal select');
  if (goal && level) [goal.value, level.value] = ['الحسابات', 'advanced'];
  tap('eduSavePlan');
  // The advanced level has two lessons, and `l-verify` is one of them, so finishing it turns 0/2
  // into 1/2.
  expect(body()).toContain('0/2');
  openLesson('l-verify');
  tap('eduMarkDone');
  go();
  expect(body()).toContain('1/2');
});

// Words around the array are allowed and six questions are cut to five, but one faulty question
// refuses the whole quiz. In the third case the match runs on to the bracket of `[end]`, and that
// text is no valid JSON.
test.each([
  [`Here: ${reply(question, question, question)} Good luck`, 3],
  [reply(...Array(6).fill(question)), 5],
  [`${reply(question)} [end]`, undefined],
  ['[]', undefined],
  ...[2, -1, '1', 0.5].map((answer): [string, undefined] => [reply(question, { ...question, answer }), undefined]),
  [reply({ ...question, choices: ['4'], answer: 0 }), undefined],
])('the reply %s is a quiz of %s', (text, count) => {
  expect(parseQuizJson(text)?.length).toBe(count);
});

test('the tutor shows what the model wrote as text, and says so when there is nothing', async () => {
  go('tutor');
  ask('الجمع', 'eduTutorAsk');
  expect(body()).toContain(t('eduTutorThinking'));
  await answer('<b>1 + 1</b>');
  // `textContent` holds the tags only if they were written out as text. Parsed as markup, they
  // would be missing here.
  expect(body()).toContain('<b>1 + 1</b>');
  ask('الجمع', 'eduTutorQuiz');
  await answer('لا أعلّم إلا الحساب');
  expect(body()).toContain(t('eduTutorQuizFailed'));
  expect(body()).toContain('لا أعلّم إلا الحساب');
  ask('الجمع', 'eduTutorAsk');
  await answer(' ');
  expect(body()).toContain(t('eduTutorUnavailable'));
  window.BexaroModel = {};
  ask('الجمع', 'eduTutorAsk');
  // Without `sendChat` there is no open promise for `answer` to settle, so the test waits for the
  // text itself.
  await vi.waitFor(() => expect(body()).toContain(t('eduTutorUnavailable')));
});

test('a late quiz opens itself, but takes no begun one away and shows nothing to the next account', async () => {
  const askForQuiz = () => {
    go('tutor');
    ask('الجمع', 'eduTutorQuiz');
  };
  askForQuiz();
  // Leaving the tutor does not cancel the request. No begun quiz is in the way on the results
  // view, so the late one opens.
  go('results');
  await answer(reply(question));
  expect(body()).toContain('2 + 2');
  askForQuiz();
  startQuiz('l-verify');
  // One choice is enough to mark the lesson's quiz as begun, and the late quiz must then stay
  // away.
  choose(0);
  await answer(reply(question));
  expect(body()).not.toContain('2 + 2');
  askForQuiz();
  noteAccountChange();
  await answer(reply(question));
  expect(body()).not.toContain('2 + 2');
});
