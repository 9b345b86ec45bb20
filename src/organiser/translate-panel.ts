import { html } from 'lit-html';
import { sendMessage } from '../chat/turn';
import { busy } from '../shell/kit/busy';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { interrupt } from '../voice/call';
import { dictateInto } from '../voice/dictated-text';
import { engineText } from '../voice/engine-text';
import { endListening } from '../voice/listening';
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

const dictation = busy(renderDockPanel);
/** Some of what is being dictated stands in the field. */
let hasWords = false;
let status = '';

panels.translate.onOpen = () => {
  status = '';
};
panels.translate.content = () => html`
  <div class="field"><span class="box"><textarea id="translateInput" dir="auto" placeholder=${t('translateSourcePh')}
    aria-label=${t('translateSourcePh')}></textarea></span></div>
  <div class="translate-row">
    <button id="translateMicBtn" class="btn" @click=${onMicTap}>
      ${icon('mic')} ${t(dictation.isRunning() ? 'micStop' : 'mic')}
    </button>
    <select id="translateTargetSel" aria-label=${t('translateTarget')}>
      ${Object.entries(TRANSLATE_LANGS).map(([code, name]) => html`<option value=${code}>${name}</option>`)}
    </select>
  </div>
  <button id="translateBtn" class="btn main wide" @click=${translate}>${t('translateBtn')}</button>
  <p id="translateStatus" class="meta" role="status">${status}</p>`;

function sourceField(): HTMLTextAreaElement {
  return byId('translateInput') as HTMLTextAreaElement;
}

/** The second tap ends the dictation, or the microphone would stay open. */
function onMicTap(): void {
  if (dictation.isRunning()) interrupt();
  else if (window.BexaroModel?.startVoiceInput) void withMicConsent(dictate);
  else tell(t('voiceNoPath'));
}

function dictate(): void {
  const write = dictateInto(sourceField());
  const onText = (text: string) => {
    write(text);
    hasWords ||= text.trim() !== '';
  };
  hasWords = false;
  void dictation.run(async () => {
    try {
      const result = await window.BexaroModel?.startVoiceInput?.(onText, { context: 'composer' });
      const failed = result?.available === false && result.reason !== 'INTERRUPTED' && !hasWords;
      tell(failed ? engineText(result) : '');
    } catch {
      tell(t('voiceNoPath'));
    }
  });
}

function translate(): void {
  // What is being said belongs to the text, and is still to come.
  if (dictation.isRunning() && !hasWords) {
    interrupt();
    return;
  }
  const text = sourceField().value.trim();
  if (!text) {
    tell(t('translateEmpty'));
    return;
  }
  endListening();
  const { value } = byId('translateTargetSel') as HTMLSelectElement;
  sendMessage(`ترجم ${text} إلى ${TRANSLATE_LANGS[value as keyof typeof TRANSLATE_LANGS]}`);
  setDock('chat');
}

function tell(text: string): void {
  status = text;
  renderDockPanel();
}
