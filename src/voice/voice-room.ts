/*
 * Draws the room where dialect, voice, speed, volume, reading aloud and theme are set. A control
 * hands its new value to change, which passes it to changeVoice and draws the room again from the
 * settings, so the template holds no copy of them. The device's voices can also change from
 * outside, and that leads to the same redraw. The theme takes its own path through choose, because
 * it belongs to the state and not to the voice settings.
 */
import { html } from 'lit-html';
import { busy, busyButton } from '../shell/kit/busy';
import { currentLang, t } from '../shell/kit/language';
import { ownSentence } from '../shell/kit/mixed-text';
import { choiceRow, rangeRow, toggleRow } from '../shell/kit/setting-row';
import { currentRoom, rooms } from '../shell/rooms';
import { currentScreen, redrawScreen } from '../shell/screens';
import { applyTheme } from '../shell/theme';
import type { AppSettings, Theme } from '../store/app-state';
import { state } from '../store/live-state';
import { save } from '../store/persistence';
import { type DeviceVoice, onVoicesChange, refreshRealVoices } from './device-voices';
import { DIALECTS, voiceDialect } from './dialects';
import { setReadAloud } from './read-aloud';
import { speech } from './speech';
import {
  changeVoice,
  currentVoiceParams,
  resolveVoiceForDialect,
  voiceLabel,
  voiceOptions,
  voiceSampleText,
  voiceVolume,
} from './voice-choice';

/** How the assistant sounds and how the house looks. */
rooms.voice.content = () => html`
  <div class="card">
    ${choiceRow('dialectChoice', 'dialectChoiceSub', {
      id: 'dialectSel',
      value: voiceDialect(),
      options: DIALECTS.map(({ id, tags, ...label }) => ({
        value: id,
        label: `${label[currentLang()]} — ${tags.join(' / ')}`,
      })),
      // A voice picked by name would go on speaking its own dialect.
      choose: (dialect) => change({ voiceDialect: dialect, voiceName: '' }),
    })}
    ${voiceChoice()}
    <button class="btn" aria-label="${t('recheck')} — ${t('voiceChoice')}" @click=${recheck}>${t('recheck')}</button>
  </div>
  <div class="card">
    ${rangeRow('voiceSpeed', null, {
      id: 'rateRange',
      valueId: 'rateVal',
      value: state.settings.voiceRate || 1,
      min: 0.5,
      max: 1.5,
      step: 0.1,
      shown: String,
      change: (rate) => change({ voiceRate: rate }),
    })}
    ${rangeRow('voiceVolume', 'voiceVolumeSub', {
      id: 'volRange',
      valueId: 'volVal',
      value: Math.round(voiceVolume() * 100),
      min: 0,
      max: 100,
      step: 5,
      shown: (percent) => `${percent}%`,
      change: (percent) => change({ voiceVolume: percent / 100 }),
    })}
    ${busyButton(testing, {
      id: 'voiceTestBtn',
      label: t('voiceTest'),
      busyLabel: t('voiceSpeaking'),
      onTap: () => testing.run(() => speech.test(voiceSampleText())),
    })}
    <p class="meta">${t('voiceTestSub')}</p>
    <p id="voiceTestTag" class="meta">${t('voiceTemporaryTag')}</p>
  </div>
  <div class="card">${toggleRow('readAloud', 'readAloudSub', () => state.settings.readAloud, setReadAloud)}</div>
  <div class="card">
    <b>${t('theme')}</b>
    <p class="meta">${t('themeSub')}</p>
    <div class="buttons start" role="group" aria-label=${t('theme')}>
      ${themeButton('dark', t('themeDark'))}${themeButton('light', t('themeLight'))}
    </div>
  </div>
  <p class="note">${t('avatarNote')}</p>`;

rooms.voice.onOpen = refreshRealVoices;

// Stays registered while other rooms are open; redrawRoom itself decides whether there is anything
// to draw.
onVoicesChange(redrawRoom);

/** The device's voices, those of the dialect first, and which of them speaks now. */
function voiceChoice() {
  // Asked without a text, so the dialect or the user's pick decides and not the language of a
  // sentence. The voice is null only when the device lists none, which disables the choice.
  const { voice } = currentVoiceParams();
  return html`
    ${choiceRow('voiceChoice', 'voiceChoiceSub', {
      id: 'voiceSel',
      value: voice?.name ?? '',
      options: voice ? voiceOptions() : [{ value: '', label: t('voiceListEmpty') }],
      disabled: !voice,
      choose: (voiceName) => change({ voiceName }),
    })}
    <p id="voiceNote" class="meta" role="status">
      ${voice ? ownSentence(`${t('voiceInUse')}: ${voiceLabel(voice)}${lacking(voice)}`) : t('voiceListEmpty')}
    </p>`;
}

/** What the device has no voice for, unless the user has picked another one anyway. */
function lacking(inUse: DeviceVoice): string {
  const { voice, exact, locale } = resolveVoiceForDialect(voiceDialect());
  // The voice in use differs from the automatic one when the user has picked it by name, and then
  // no remark is made. The two are compared as objects, not by name.
  if (exact || voice !== inUse) return '';
  // For the Egyptian dialect on a device with only ar-JO the note speaks of the nearest voice;
  // with only en-US it says that there is no voice.
  return ` — ${locale.toLowerCase().startsWith('ar') ? `${t('nearestVoice')} · ${t('noExactVoice')}` : t('voiceListEmpty')}`;
}

function change(settings: Partial<AppSettings>): void {
  changeVoice(settings);
  redrawRoom();
}

function recheck(): void {
  refreshRealVoices();
  redrawRoom();
}

/**
 * The template above uses this constant, which works because the content is first drawn after the
 * module has loaded.
 */
const testing = busy(redrawRoom);

function themeButton(theme: Theme, label: string) {
  // A theme that was never set counts as dark, so one of the two buttons is pressed from the
  // start.
  const chosen = (state.theme || 'dark') === theme;
  return html`<button class="btn ${chosen ? 'main' : ''}" aria-pressed=${String(chosen)} @click=${() => choose(theme)}>${label}</button>`;
}

function choose(theme: Theme): void {
  // Set before the calls below, since neither save nor applyTheme is given the theme.
  state.theme = theme;
  save();
  applyTheme();
  redrawScreen();
}

/**
 * Voices may change, or a voice test may end, after the user has gone elsewhere; another screen
 * must not be redrawn for that.
 */
function redrawRoom(): void {
  if (currentScreen === 'room' && currentRoom === 'voice') redrawScreen();
}
