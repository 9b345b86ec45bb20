/*
 * Draws a card whose content follows from `step`: the opening, one question by its index, or a
 * closing note. Buttons move `step` through `goTo`, which also redraws, while a saved answer moves
 * it only once the platform has taken it. `begin` resets the course on loading and on an account
 * change, and reads from the stored time whether the card stays hidden.
 */
import { html, nothing } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { act } from '../../shell/kit/account/act';
import { anewFor } from '../../shell/kit/anew-for';
import { busy } from '../../shell/kit/busy';
import { cardSection } from '../../shell/kit/card-section';
import { field, refuseAloud, tooLong } from '../../shell/kit/field';
import { t } from '../../shell/kit/language';
import { leftTyped } from '../../shell/kit/left-typed';
import { emptyNote, rowButton } from '../../shell/kit/rows';
import { redrawScreen } from '../../shell/screens';
import { onAccountChange } from '../../store/account';
import { storedText, storeText } from '../../store/own-texts';
import { isGuest } from '../../store/roles';
import { DAY_MS, nowIso } from '../../util/time';
import { rememberOnce } from './memory/account-memory';

const INTRO_SNOOZE_LS = 'bexaro.vorla.introSnooze.v1';
/**
 * Counted from the tap on "later"; after exactly seven days the card is back.
 */
const SNOOZE_MS = 7 * DAY_MS;
const ANSWER_LENGTH = 180;

/**
 * The order matters: an entry's index is its `step`, its key while saving and part of its field's
 * id.
 */
const INTRO_QUESTIONS = [
  { text: 'introQWork', category: 'work', written: leftTyped('introQWork') },
  { text: 'introQHelp', category: 'preferences', written: leftTyped('introQHelp') },
  { text: 'introQAddress', category: 'style', written: leftTyped('introQAddress') },
] as const;

/** The question that stands there, by its number. */
let step: 'start' | 'snoozed' | number = 'start';
/**
 * Kept apart from the step "snoozed": after putting off, the note stays visible, and the card
 * vanishes only when `begin` next reads the stored time.
 */
let isSnoozed = false;
const saving = busy(redrawScreen);
onAccountChange(begin);

/** Three questions that begin only when the user wants them to. Each answer waits for a yes at the approvals desk. */
export const introduction = {
  load: begin,
  view: () =>
    isSnoozed ? nothing : cardSection({ title: 'introTitle' }, html`<div id="intro" class="stack">${content()}</div>`),
};

function begin(): void {
  step = 'start';
  // A stored text that is no date parses to NaN, and the comparison is then false, so the card is
  // shown.
  isSnoozed = Date.now() - Date.parse(storedText(INTRO_SNOOZE_LS)) < SNOOZE_MS;
}

function content() {
  if (isGuest()) return emptyNote(t('introGuest'));
  if (step === 'start') return opening();
  if (step === 'snoozed') return emptyNote(t('introSnoozed'));
  // After the third question `step` is 3, the lookup gives undefined and the closing note appears.
  const question = INTRO_QUESTIONS[step];
  return question ? anewFor(step, questionForm(question, step)) : emptyNote(t('introDone'));
}

function opening() {
  const putOff = () => {
    storeText(INTRO_SNOOZE_LS, nowIso());
    goTo('snoozed');
  };
  return html`<p class="meta">${t('introSub')}</p>
    <div class="buttons">
      ${rowButton(t('introLater'), putOff)}
      ${rowButton(t('introStart'), () => goTo(0), { look: 'main' })}
    </div>`;
}

function questionForm({ text, category, written }: (typeof INTRO_QUESTIONS)[number], place: number) {
  const id = `introAnswer${place}`;
  const answer = () => {
    const typed = (document.getElementById(id) as HTMLInputElement).value.trim();
    // The length is measured after trimming, and an answer of blanks alone is refused as missing.
    const wrong = typed ? tooLong(typed, ANSWER_LENGTH) : 'required';
    if (wrong) {
      refuseAloud(id, wrong, redrawScreen);
      return;
    }
    // Keyed by question, so a save still running does not mark the next question's button as busy.
    const saved = act(saving, {
      key: place,
      send: () => rememberOnce(typed, () => window.BexaroPlatform?.addIntroMemoryItem(typed, category)),
      done: 'introSavedPending',
      failed: 'introSaveFailed',
      after() {
        // The platform has the answer now, so the kept draft must go, even if the user has moved
        // on.
        written.drop();
        // Whoever skipped the question meanwhile is at another one.
        if (step === place) goTo(place + 1);
      },
    });
    written.leavesWith(saved);
  };
  // Enter in the field submits the form, and without `preventDefault` the browser would load the
  // page anew.
  const submit = (event: Event) => {
    event.preventDefault();
    answer();
  };
  return html`<form class="form" @submit=${submit} @input=${written.note} ${ref(written.hold)}>
    ${field({ id, name: 'answer', label: t(text), placeholder: t('introAnswerPh') })}
    <div class="buttons">
      ${rowButton(t('introSkip'), () => goTo(place + 1))}
      ${rowButton(t('introSaveAnswer'), answer, { look: 'main', running: saving.isRunning(place) })}
    </div>
  </form>`;
}

function goTo(next: typeof step): void {
  // Set before the redraw, which reads it to choose what to draw.
  step = next;
  redrawScreen();
}
