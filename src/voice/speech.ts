import { onAccountChange } from '../store/account';
import { state } from '../store/live-state';
import { isCalling } from './call';
import { isListening } from './listening';
import { speak, stopSpeaking } from './speaking';
import { currentVoiceParams } from './voice-choice';
import { isReady } from './voice-providers';

/** How a reading ended; it is stopped by the user, and by whatever else has to be heard. */
export type ReadingEnd = 'spoken' | 'failed' | 'stopped';

/** Reading aloud: one text at a time. */
export const speech = {
  /** The message that its listen button is reading. */
  reading: undefined as string | undefined,
  available: isReady,
  /** A call would hear it and answer, a dictation would write it down. */
  mayRead: () => !isCalling() && !isListening(),
  isReading: () => finish !== undefined,
  read,
  stop,
  /** Ends what was begun in another conversation than the open one. */
  endElsewhere(): void {
    if (finish && begunIn !== state.activeConversationId) stop();
  },
};

let begunIn: string | null = null;
let finish: ((how: ReadingEnd) => void) | undefined;
// Nobody else should hear what was written for the account before.
onAccountChange(stop);

/** Reads a text aloud in place of any other. `onEnd` runs once, whatever ends the reading. */
function read(text: string, onEnd: (how: ReadingEnd) => void, messageId?: string): void {
  stop();
  if (!speech.mayRead()) {
    onEnd('stopped');
    return;
  }
  const end = (how: ReadingEnd) => onEnd(how);
  finish = end;
  begunIn = state.activeConversationId;
  speech.reading = messageId;
  void speak(text, currentVoiceParams(text)).then((result) => {
    if (finish !== end) return;
    // Of a picture or a link alone, there is nothing to say.
    if (result.available || result.reason === 'EMPTY_TEXT') over('spoken');
    else over(result.reason === 'INTERRUPTED' ? 'stopped' : 'failed');
  });
}

function stop(): void {
  if (finish) stopSpeaking();
  over('stopped');
}

function over(how: ReadingEnd): void {
  const end = finish;
  finish = undefined;
  speech.reading = undefined;
  end?.(how);
}
