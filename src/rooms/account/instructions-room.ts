import { html } from 'lit-html';
import { INSTRUCTIONS_LENGTH } from '../../platform/assistant-chat';
import { t } from '../../shell/kit/language';
import { toastSaved } from '../../shell/kit/toast';
import { rooms } from '../../shell/rooms';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { isGuest } from '../../store/roles';
import { nowIso } from '../../util/time';
import { unlimitedText } from './unlimited-text';

const text = unlimitedText({
  id: 'instructionsText',
  label: 'instructionsRoom',
  quiet: true,
  placeholder: 'instructionsPh',
  type: 'long',
  hint: () => (isGuest() ? 'keptForSignIn' : 'instructionsHint'),
  stored: () => state.instructions,
  sentLength: INSTRUCTIONS_LENGTH,
  cutNote: 'instructionsCut',
});

/** What the assistant follows in every conversation. It stays on this device and goes along with each request. */
rooms.instructions.content = () => html`
  <div class="note note-box">
    ${(['instructionsAbout', 'instructionsWhyStored', 'instructionsWhat'] as const).map((note) => html`<p>${t(note)}</p>`)}
  </div>
  <form class="card form" @submit=${keep}>
    ${text.view()}
    <button id="instructionsSave" class="btn main wide">${t('save')}</button>
  </form>`;

/** Who left without saving finds what holds, unless it was the phone that ended the app. */
rooms.instructions.onOpen = text.forgetLeft;

function keep(event: Event): void {
  event.preventDefault();
  Object.assign(state, { instructions: text.text(), instructionsUpdatedAt: nowIso() });
  save();
  text.forget();
  toastSaved('saved');
}
