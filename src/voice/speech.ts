import { webViewSpeech } from '../platform/speech/web-view';
import { onAccountChange } from '../store/account';
import { state } from '../store/live-state';
import { clamp, isNumber } from '../util/number';
import { localesOf } from './dialects';

/** Reading aloud through the web view's own voices: one text at a time. */
export const speech = {
  /** The message that its listen button is reading. */
  reading: undefined as string | undefined,
  available: webViewSpeech.available,
  read,
  stop,
};

let finish: (() => void) | undefined;
// Nobody else should hear what was written for the account before.
onAccountChange(stop);

/** Reads a text aloud in place of any other. `onEnd` runs once, whatever ends the reading. */
function read(text: string, onEnd: () => void, messageId?: string): void {
  stop();
  finish = onEnd;
  speech.reading = messageId;
  const ended = () => {
    if (finish === onEnd) stop();
  };
  if (!speech.available()) {
    ended();
    return;
  }
  const utterance = Object.assign(new SpeechSynthesisUtterance(text), voiceParams());
  void webViewSpeech.speak(utterance).then(ended);
}

function stop(): void {
  const onEnd = finish;
  finish = undefined;
  speech.reading = undefined;
  webViewSpeech.stop();
  onEnd?.();
}

/** The chosen voice, else the dialect's, else any Arabic one, with the stored speed and volume. */
function voiceParams(): Partial<SpeechSynthesisUtterance> {
  const { voiceDialect, voiceName, voiceRate, voiceVolume } = state.settings;
  const locales = localesOf(voiceDialect);
  const voices = speechSynthesis.getVoices();
  const speaks = (voice: SpeechSynthesisVoice) => voice.lang.toLowerCase();
  const voice =
    voices.find(({ name }) => name === voiceName) ??
    voices.find((candidate) => locales.includes(speaks(candidate))) ??
    voices.find((candidate) => speaks(candidate).startsWith('ar'));
  return {
    ...(voice && { voice }),
    lang: voice?.lang ?? locales[0] ?? 'ar',
    rate: isNumber(voiceRate) && voiceRate > 0 ? voiceRate : 1,
    volume: isNumber(voiceVolume) ? clamp(voiceVolume, 0, 1) : 1,
  };
}
