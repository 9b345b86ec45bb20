import { html, render } from 'lit-html';
import { webViewSpeech } from '../platform/speech/web-view';
import { type Dialog, openDialog } from '../shell/kit/dialog';
import { currentLang, t } from '../shell/kit/language';
import { choiceRow, rangeRow, settingRow } from '../shell/kit/setting-row';
import { redrawScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import { stopSpeaking } from '../voice/speaking';
import { AVATAR_DIALECTS, type AvatarSettings, avatarSettings, SPEEDS } from './avatar-settings';

const LIP_SOURCES = new Map<unknown, TextKey>([
  ['audio', 'avatarLipAudio'],
  ['boundary', 'avatarLipBoundary'],
  ['estimated', 'avatarLipEstimated'],
]);

let open: Dialog | undefined;

/** How the avatar speaks. Every change counts at once. */
export function openAvatarSettings(): HTMLElement {
  closeAvatarSettings();
  const place = document.createElement('div');
  place.className = 'avatar-settings';
  const lipSource =
    LIP_SOURCES.get(window.BexaroAvatarEngineInstance?.getLipSyncStatus().visemeSource) ?? 'avatarLipNone';
  const draw = () => render(settings(lipSource, draw), place);
  const voices = webViewSpeech.available() ? speechSynthesis : undefined;
  const dialog = openDialog({
    title: t('avatarSettings'),
    content: () => place,
    closeInHead: true,
    onClose() {
      voices?.removeEventListener('voiceschanged', draw);
      if (open === dialog) open = undefined;
      // The voice room below shows the same choices.
      redrawScreen();
    },
  });
  dialog.element.id = 'avatarSettingsOverlay';
  open = dialog;
  draw();
  // A device lists its voices when it has found them.
  voices?.addEventListener('voiceschanged', draw);
  return dialog.element;
}

export function closeAvatarSettings(): boolean {
  open?.close();
  return true;
}

function settings(lipSource: TextKey, draw: () => void) {
  const current = avatarSettings.load();
  const change = (changed: Partial<AvatarSettings>) => {
    avatarSettings.save({ ...avatarSettings.load(), ...changed });
    draw();
  };
  return html`
    ${choiceRow('avatarDialect', null, {
      id: 'avatarDialectSelect',
      value: current.dialect,
      options: AVATAR_DIALECTS.map(({ id, tag, ...label }) => ({
        value: id,
        label: `${label[currentLang()]} (${tag})`,
      })),
      choose: (dialect) => change({ dialect }),
    })}
    ${voiceRow(current.voiceName, (voiceName) => change({ voiceName }))}
    ${rangeRow('voiceSpeed', null, {
      id: 'avatarRate',
      value: current.rate,
      ...SPEEDS,
      step: 0.1,
      shown: String,
      change: (rate) => change({ rate }),
    })}
    ${rangeRow('voiceVolume', null, {
      id: 'avatarVolume',
      value: current.volume,
      min: 0,
      max: 1,
      step: 0.05,
      shown: (volume) => `${Math.round(volume * 100)}%`,
      change: (volume) => change({ volume }),
    })}
    <button class="btn main wide" @click=${testVoice}>${t('avatarVoiceTest')}</button>
    <p class="meta">${t('avatarLipNote')} (${t('avatarLipSource')}: ${t(lipSource)}). ${t('avatarDialectNote')}</p>`;
}

function voiceRow(chosen: string, choose: (name: string) => void) {
  const voices = webViewSpeech.available()
    ? speechSynthesis.getVoices().filter(({ lang }) => /^(ar|en)/i.test(lang))
    : [];
  if (voices.length === 0) {
    return settingRow('voiceChoice', null, html`<select disabled><option>${t('avatarNoVoices')}</option></select>`);
  }
  return choiceRow('voiceChoice', null, {
    id: 'avatarVoiceSelect',
    value: chosen,
    options: [
      { value: '', label: t('avatarVoiceDefault') },
      ...voices.map(({ name, lang }) => ({ value: name, label: `${name} (${lang})` })),
    ],
    choose,
  });
}

function testVoice(): void {
  if (!webViewSpeech.available()) return;
  const circle = window.BexaroAvatarUI;
  const text =
    currentLang() === 'en' ? 'Hello, I am Bexaro, your personal vorla.' : 'أهلاً بك، أنا بكسارو، وكيلك الشخصي';
  stopSpeaking();
  circle?.setState('speaking');
  void webViewSpeech.speak(new SpeechSynthesisUtterance(text)).then((ending) => {
    const goesOn = ending === 'interrupted' && (speechSynthesis.speaking || speechSynthesis.pending);
    if (!goesOn && circle?.state === 'speaking') circle.setState('waiting');
  });
}
