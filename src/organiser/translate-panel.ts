/*
 * Fills the translate panel of the dock and hands its text over to the chat as a request in
 * Arabic. Typed and dictated text gather in one textarea that outlives each rendering; the button
 * wraps that text into a request, sends it and switches the dock to the chat. The status line is
 * plain module state, so a new message shows only after another rendering, which `tell` takes care
 * of.
 */
import { html } from 'lit-html';
import { sendMessage } from '../chat/turn';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { activeConversation } from '../store/conversations';
import { keepTyped } from '../store/kept-typed';
import { dictationPlace } from '../voice/dictation-place';
import { withMicConsent } from '../voice/mic-consent';
import { panels, renderDockPanel, setDock } from './dock';

/** The request names them in Arabic, whatever the language of the page. */
const TRANSLATE_LANGS = {
  en: 'الإنجليزية',
  ar: 'العربية',
  fr: 'الفرنسية',
  es: 'الإسبانية',
  de: 'الألمانية',
  tr: 'التركية',
  it: 'الإيطالية',
  pt: 'البرتغالية',
  ru: 'الروسية',
  ur: 'الأردية',
  hi: 'الهندية',
  zh: 'الصينية',
};

/** It stays while the panel is closed: what is typed and said there waits until it is translated. */
const source = Object.assign(document.createElement('textarea'), { id: 'translateInput', dir: 'auto' });
const leavesWith = keepTyped(
  'translate',
  () => source.value || undefined,
  (left = '') => {
    // With nothing kept, the default empties the field.
    source.value = left;
  },
);

const dictation = dictationPlace({
  field: () => source,
  show: renderDockPanel,
});
const micLabels = { idle: 'mic', recording: 'micStop', processing: 'micProcessing', error: 'mic' } as const;

let status = '';

// A message from the last visit does not greet whoever opens the panel again.
panels.translate.onOpen = () => {
  status = '';
};
panels.translate.content = () => {
  source.placeholder = t('translateSourcePh');
  source.ariaLabel = t('translateSourcePh');
  return html`
    <div class="field"><span class="box">${source}</span></div>
    <div class="translate-row">
      <button id="translateMicBtn" class="btn" @click=${onMicTap}>
        ${icon('mic')} ${t(micLabels[dictation.phase()])}
      </button>
      <select id="translateTargetSel" aria-label=${t('translateTarget')}>
        ${Object.entries(TRANSLATE_LANGS).map(([code, name]) => html`<option value=${code}>${name}</option>`)}
      </select>
    </div>
    <button id="translateBtn" class="btn main wide" @click=${translate}>${t('translateBtn')}</button>
    <p id="translateStatus" class="meta" role="status">${status}</p>`;
};

/** The second tap ends the dictation, or the microphone would stay open. */
function onMicTap(): void {
  if (!window.BexaroModel?.startVoiceInput) tell(t('voiceNoPath'));
  else if (dictation.phase() === 'recording') dictation.stop();
  else if (dictation.phase() === 'idle') {
    tell('');
    void withMicConsent(dictation.begin);
  }
}

function translate(): void {
  // A request sent now would go without the dictated words that are still to come.
  if (dictation.awaitsText()) return;
  const text = source.value.trim();
  if (!text) {
    tell(t('translateEmpty'));
    return;
  }
  // An empty field has returned above, so that press leaves a running dictation alone.
  dictation.end();
  const { value } = byId('translateTargetSel') as HTMLSelectElement;
  // `hello` with `fr` chosen becomes `ترجم hello إلى الفرنسية`.
  const request = `ترجم ${text} إلى ${TRANSLATE_LANGS[value as keyof typeof TRANSLATE_LANGS]}`;
  sendMessage(request);
  // One that is too long is not sent.
  if (activeConversation()?.messages.findLast(({ role }) => role === 'user')?.text !== request) return;
  // The text is given up only once the request stands as the last user message; until then it
  // stays in the field and the panel stays open.
  source.value = '';
  leavesWith();
  setDock('chat');
}

function tell(text: string): void {
  status = text;
  renderDockPanel();
}
