import { html } from 'lit-html';
import { sendMessage } from '../chat/turn';
import { busy } from '../shell/kit/busy';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import type { TextKey } from '../shell/strings';
import { interrupt } from '../voice/call';
import { dictateInto } from '../voice/dictated-text';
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
let status: TextKey | undefined;

panels.translate.onOpen = () => {
  status = undefined;
};
panels.translate.content = () => html`
  <div class="field"><span class="box"><textarea id="translateInput" dir="auto" rows="3" placeholder=${t('translateSourcePh')}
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
  <p id="translateStatus" class="meta" role="status">${status && t(status)}</p>`;

function sourceField(): HTMLTextAreaElement {
  return byId('translateInput') as HTMLTextAreaElement;
}

/** The second tap ends the dictation, or the microphone would stay open. */
function onMicTap(): void {
  if (dictation.isRunning()) interrupt();
  else if (window.BexaroModel?.startVoiceInput) void withMicConsent(dictate);
  else tell('voiceNoPath');
}

function dictate(): void {
  const write = dictateInto(sourceField());
  void dictation.run(async () => {
    try {
      // How it ends means nothing here: what was heard stands in the field.
      await window.BexaroModel?.startVoiceInput?.(write, { context: 'composer' })?.catch(() => {});
    } catch {
      tell('voiceNoPath');
    }
  });
}

function translate(): void {
  const text = sourceField().value.trim();
  if (!text) {
    tell('translateEmpty');
    return;
  }
  endListening();
  const { value } = byId('translateTargetSel') as HTMLSelectElement;
  sendMessage(`ترجم ${text} إلى ${TRANSLATE_LANGS[value as keyof typeof TRANSLATE_LANGS]}`);
  setDock('chat');
}

function tell(text: TextKey): void {
  status = text;
  renderDockPanel();
}
