import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { onRedraw } from '../shell/redraw';
import { state } from '../store/live-state';
import { save } from '../store/persistence';
import { speech } from './speech';

/** Whether new replies are read aloud. The caller saves. */
export function setReadAloud(on: boolean): void {
  state.settings.readAloud = on;
  if (!on) speech.stop();
  syncSpeakerBtn();
}

export function toggleReadAloud(): void {
  setReadAloud(!state.settings.readAloud);
  save();
}

/** The composer's switch, and the line that says whose voice it is not. */
function syncSpeakerBtn(): void {
  const on = state.settings.readAloud === true;
  const button = byId('speakerBtn');
  button.classList.toggle('is-on', on);
  button.setAttribute('aria-pressed', String(on));
  button.setAttribute('aria-label', t(on ? 'muteReadAloud' : 'readAloudBtn'));
  button.querySelector('use')?.setAttribute('href', on ? '#icon-listen' : '#icon-muted');
  byId('voiceTagBar').hidden = !on;
}

onRedraw(syncSpeakerBtn);
