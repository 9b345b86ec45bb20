import { attempt, slot } from '../../util/attempt';
import { messageOf } from '../platform-error';

/** Longer than any text that is handed over in one piece; some web views never report an end. */
const LIMIT_MS = 120_000;

const speaking = slot();

/** The web view's own voice: one utterance at a time. Everything that it says passes `speak`, whoever wants it said. */
export const webViewSpeech = {
  available: () => 'speechSynthesis' in window,
  /** Sees each utterance before it is spoken, and may change it. */
  beforeEach: undefined as ((utterance: SpeechSynthesisUtterance) => void) | undefined,
  speak,
  stop: speaking.free,
};

/** Resolves when the utterance is over, with the error that ended it; an empty text is none. */
function speak(utterance: SpeechSynthesisUtterance): Promise<string> {
  return attempt({ signal: speaking.take(), stopped: 'interrupted', failed: messageOf }, ({ end, onEnd }) => {
    const timer = setTimeout(() => end('timeout'), LIMIT_MS);
    onEnd(() => clearTimeout(timer));
    onEnd(() => speechSynthesis.cancel());
    // First, so that who watches the utterance knows of its end before who asked for it.
    webViewSpeech.beforeEach?.(utterance);
    utterance.addEventListener('end', () => end(''));
    utterance.addEventListener('error', ({ error }) => end(error));
    speechSynthesis.speak(utterance);
  });
}
