/*
 * Opens a dialog whose rows read the current voice values and write a change through changeVoice,
 * then draw again, so rows that depend on one another stay in step. One draw function serves the
 * opening, the changes and the voiceschanged event. The module holds the dialog in open, so
 * opening again closes the former one first.
 */
import { html, render } from 'lit-html';
import { webViewSpeech } from '../platform/speech/web-view';
import { type Dialog, openDialog } from '../shell/kit/dialog';
import { currentLang, t } from '../shell/kit/language';
import { choiceRow, rangeRow, settingRow } from '../shell/kit/setting-row';
import { redrawScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import type { AppSettings } from '../store/app-state';
import { state } from '../store/live-state';
import { refreshRealVoices } from '../voice/device-voices';
import { settleAvatar } from '../voice/settle-avatar';
import { speech } from '../voice/speech';
import { changeVoice, currentVoiceParams, voiceOptions } from '../voice/voice-choice';
import { AVATAR_DIALECTS, SPEEDS } from './avatar-settings';

/**
 * Takes unknown keys so that a missing engine, which gives undefined, can be looked up too and
 * falls through to avatarLipNone.
 */
const LIP_SOURCES = new Map<unknown, TextKey>([
  ['audio', 'avatarLipAudio'],
  ['boundary', 'avatarLipBoundary'],
  ['estimated', 'avatarLipEstimated'],
]);

let open: Dialog | undefined;

/** How the avatar speaks. Every change counts at once. */
export function openAvatarSettings(): HTMLElement {
  // Goes first so that the former dialog can drop its voiceschanged listener before a new one is
  // added.
  closeAvatarSettings();
  const place = document.createElement('div');
  place.className = 'avatar-settings';
  // Read once per opening: redraws show the same source even when the engine has moved on to
  // another.
  const lipSource =
    LIP_SOURCES.get(window.BexaroAvatarEngineInstance?.getLipSyncStatus().visemeSource) ?? 'avatarLipNone';
  // Hands itself to settings, whose change handler calls it; lit-html updates the same place, so
  // the dialog isn't rebuilt.
  const draw = () => render(settings(lipSource, draw), place);
  const voices = webViewSpeech.available() ? speechSynthesis : undefined;
  const dialog = openDialog({
    title: t('avatarSettings'),
    content: () => place,
    closeInHead: true,
    onClose() {
      voices?.removeEventListener('voiceschanged', draw);
      // The comparison keeps a late close of an older dialog from forgetting the one open now.
      if (open === dialog) open = undefined;
      // The voice room below shows the same choices.
      redrawScreen();
    },
  });
  dialog.element.id = 'avatarSettingsOverlay';
  open = dialog;
  refreshRealVoices();
  draw();
  // A device lists its voices when it has found them.
  voices?.addEventListener('voiceschanged', draw);
  return dialog.element;
}

/**
 * The answer is true even when nothing was open.
 */
export function closeAvatarSettings(): boolean {
  open?.close();
  return true;
}

/** The same values as in the voice room, in fewer words. */
function settings(lipSource: TextKey, draw: () => void) {
  const { dialect, rate, volume } = currentVoiceParams();
  const change = (changed: Partial<AppSettings>) => {
    // The value is stored before drawing, since settings reads it back through currentVoiceParams.
    changeVoice(changed);
    draw();
  };
  return html`
    ${choiceRow('avatarDialect', null, {
      id: 'avatarDialectSelect',
      value: dialect,
      options: AVATAR_DIALECTS.map(({ id, tag, ...label }) => ({
        value: id,
        label: `${label[currentLang()]} (${tag})`,
      })),
      // A voice picked by name would go on speaking its own dialect.
      choose: (voiceDialect) => change({ voiceDialect, voiceName: '' }),
    })}
    ${voiceRow((voiceName) => change({ voiceName }))}
    ${rangeRow('voiceSpeed', null, {
      id: 'avatarRate',
      value: rate,
      ...SPEEDS,
      step: 0.1,
      shown: String,
      change: (voiceRate) => change({ voiceRate }),
    })}
    ${rangeRow('voiceVolume', null, {
      id: 'avatarVolume',
      value: volume,
      min: 0,
      max: 1,
      step: 0.05,
      shown: (level) => `${Math.round(level * 100)}%`,
      change: (voiceVolume) => change({ voiceVolume }),
    })}
    <button class="btn main wide" @click=${testVoice}>${t('avatarVoiceTest')}</button>
    <p class="meta">${t('avatarLipNote')} (${t('avatarLipSource')}: ${t(lipSource)}). ${t('avatarDialectNote')}</p>`;
}

function voiceRow(choose: (name: string) => void) {
  const voices = voiceOptions();
  if (voices.length === 0) {
    return settingRow('voiceChoice', null, html`<select disabled><option>${t('avatarNoVoices')}</option></select>`);
  }
  // The empty value stands for the default voice, and choosing a dialect sets voiceName back to
  // it.
  return choiceRow('voiceChoice', null, {
    id: 'avatarVoiceSelect',
    value: state.settings.voiceName,
    options: [{ value: '', label: t('avatarVoiceDefault') }, ...voices],
    choose,
  });
}

async function testVoice(): Promise<void> {
  const circle = window.BexaroAvatarUI;
  const text =
    currentLang() === 'en' ? 'Hello, I am Bexaro, your personal vorla.' : 'أهلاً بك، أنا بكسارو، وكيلك الشخصي';
  circle?.setState('speaking');
  await speech.test(text);
  // The avatar is settled only if it still shows speaking and nothing is being read; a state set
  // by someone else during the wait is left alone.
  if (!speech.isReading() && circle?.state === 'speaking') settleAvatar();
}
