import { webViewSpeech } from '../platform/speech/web-view';
import { listeners } from '../util/listeners';
import { quietly } from '../util/quietly';
import { parseJson, recordsOf } from '../util/record';
import { isText, textOf } from '../util/text';

export interface DeviceVoice {
  name: string;
  locale: string;
}

let known: DeviceVoice[] | undefined;
const change = listeners();

// Many web views load their voices only after the page.
quietly(() =>
  speechSynthesis.addEventListener('voiceschanged', () => {
    known = undefined;
    change.tell();
  }),
);

/** Runs whenever the device's voices have changed. */
export const onVoicesChange = change.add;

/** The voices that the device reports: the host app's, then the web view's own. */
export function listRealVoices(): DeviceVoice[] {
  if (known) return known;
  const voices = new Map<string, DeviceVoice>();
  for (const voice of [...hostVoices(), ...webViewVoices()]) {
    if (voice.name && voice.locale && !voices.has(voice.name)) voices.set(voice.name, voice);
  }
  known = [...voices.values()];
  return known;
}

export function refreshRealVoices(): DeviceVoice[] {
  known = undefined;
  return listRealVoices();
}

function hostVoices(): DeviceVoice[] {
  let list: unknown;
  quietly(() => {
    list = window.BexaroNative?.listVoices?.();
  });
  return recordsOf(isText(list) ? parseJson(list) : list).map(({ name, locale, lang }) => ({
    name: textOf(name),
    locale: textOf(locale) || textOf(lang),
  }));
}

function webViewVoices(): DeviceVoice[] {
  if (!webViewSpeech.available()) return [];
  return speechSynthesis.getVoices().map(({ name, lang }) => ({ name, locale: lang }));
}
