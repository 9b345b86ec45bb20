/*
 * Asks the model for a lesson or a quiz on a typed topic. `submit` reads the form, `ask` waits for
 * the reply, and the outcome is either kept in `output` and drawn below the form or opened as a
 * quiz. Since much can happen during the wait, marks taken before it tell whether the request is
 * still the newest, the account the same and the view still shown.
 */
import { html, nothing } from 'lit-html';
import { refuseAloud } from '../../shell/kit/field';
import { choiceField, drawFields, readFields, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { mixedLines } from '../../shell/kit/mixed-text';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { accountMark } from '../../store/account';
import { latest } from '../../util/async';
import { textOf } from '../../util/text';
import { LEVELS, type QuizQuestion } from './lesson';
import { parseQuizJson, tutorPrompt } from './tutor';
import { currentQuiz, currentView, showQuiz, viewMark } from './view';

const fields = {
  topic: textField('eduTutorTopic', { required: true, placeholder: 'eduTutorTopicPh' }),
  level: choiceField('eduLevel', LEVELS),
};

/**
 * The variants are told apart by their keys, and the last one is a quiz that waits for a tap.
 */
type Output = { note: TextKey; reply?: string } | { lesson: string } | { topic: string; questions: QuizQuestion[] };

/**
 * Kept between draws and not cleared when the view is left. `isOfThisView` decides whether it may
 * still be seen.
 */
let output: Output | undefined;
/** Holds while the view for which there is an output is still shown. */
let isOfThisView = viewMark();
const request = latest();

/** A short lesson or a quiz about any topic, from the model and from nowhere else. */
export function tutorView() {
  return html`
    <h2 class="room-sec">${t('askTutor')}</h2>
    <p class="meta sub">${t('eduAiNote')}</p>
    <form id="eduTutorForm" class="card form" novalidate @submit=${submit}>
      ${drawFields(fields, { idOf: (name) => `eduTutor-${name}` })}
      <div class="buttons start btn-row">
        <button class="btn main primary">${t('eduTutorAsk')}</button>
        <button class="btn" value="quiz">${t('eduTutorQuiz')}</button>
      </div>
      <div class="tutor-output" aria-live="polite">${output && isOfThisView() ? outputView(output) : nothing}</div>
    </form>`;
}

function outputView(shown: Output) {
  if ('note' in shown) {
    return html`<p>${t(shown.note)}</p>${shown.reply ? html`<div>${mixedLines(shown.reply)}</div>` : nothing}`;
  }
  if ('lesson' in shown) return html`<p class="meta">${t('eduAiNote')}</p><div>${mixedLines(shown.lesson)}</div>`;
  const start = () => showQuiz('', shown.topic, shown.questions);
  // The output sits inside the form, so without `type="button"` this tap would submit it and ask
  // the model again.
  return html`<button type="button" class="btn" @click=${start}>${t('eduStartQuiz')}</button>`;
}

function submit(event: SubmitEvent): void {
  event.preventDefault();
  const form = event.currentTarget as HTMLFormElement;
  const read = readFields(fields, form);
  if ('refused' in read) {
    refuseAloud(`eduTutor-${read.refused}`, read.wrong ?? 'required', redrawScreen);
    return;
  }
  const { topic, level } = read.values;
  // Reads the form again when the reply is there. An emptied topic is refused and counts as
  // retyped, but a change of level alone does not.
  const isRetyped = () => {
    const now = readFields(fields, form);
    return 'refused' in now || now.values.topic !== topic;
  };
  // The button that sent the form carries the choice. Any submit without the value `quiz` asks for
  // a lesson.
  const asQuiz = event.submitter?.getAttribute('value') === 'quiz';
  void ask({ topic, prompt: tutorPrompt(topic, level, asQuiz), asQuiz, isRetyped });
}

interface Question {
  topic: string;
  prompt: string;
  asQuiz: boolean;
  /** Whether the next topic is being written already. */
  isRetyped: () => boolean;
}

async function ask({ topic, prompt, asQuiz, isRetyped }: Question): Promise<void> {
  // All three marks have to be taken before the wait, because each compares a later moment with
  // this one.
  const isNewest = request();
  const sameAccount = accountMark();
  const isSameView = viewMark();
  const show = (next: Output) => {
    // Once this view is left, its output is dropped and the screen is not redrawn, so whatever is
    // open by then stays undisturbed.
    if (!isSameView()) return;
    output = next;
    isOfThisView = isSameView;
    redrawScreen();
  };
  show({ note: 'eduTutorThinking' });
  const reply = await replyTo(prompt);
  // A newer request or another account makes the reply void: it is neither shown nor opened.
  if (!isNewest() || !sameAccount()) return;
  const questions = asQuiz ? parseQuizJson(reply) : null;
  // The empty reply is tested first, because it yields no questions either and would pass for a
  // broken quiz. Good questions wait behind a button while the next topic is being typed.
  // Otherwise the quiz opens at once, even from another view, unless a begun quiz is on the
  // screen.
  if (!reply) show({ note: 'eduTutorUnavailable' });
  else if (!asQuiz) show({ lesson: reply });
  // Words in place of questions say why. A broken quiz says nothing to anybody.
  else if (!questions) show({ note: 'eduTutorQuizFailed', ...(!/[[{]/.test(reply) && { reply }) });
  else if (isSameView() && isRetyped()) show({ topic, questions });
  else if (currentView !== 'quiz' || !currentQuiz?.isBegun) showQuiz('', topic, questions);
}

/** Empty when the model gives no answer, for whatever reason. */
async function replyTo(prompt: string): Promise<string> {
  try {
    // A missing model or `sendChat` leaves undefined here, which is no promise and gives the empty
    // text. The `await` has to stay inside the `try`, or a rejected promise would end `ask` with
    // the thinking note still shown.
    const reply: unknown = window.BexaroModel?.sendChat?.([{ role: 'user', content: prompt }], {});
    return reply instanceof Promise ? textOf((await reply)?.text).trim() : '';
  } catch {
    return '';
  }
}
