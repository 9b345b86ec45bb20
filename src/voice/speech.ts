import { inConversation } from '../shell/back-button';
import { t } from '../shell/kit/language';
import { toast } from '../shell/kit/toast';
import { onScreenChange } from '../shell/screens';
import { onAccountChange } from '../store/account';
import { state } from '../store/live-state';
import { isCalling } from './call';
import { isDictating } from './dictation-place';
import { onFilm } from './films';
import { isListening } from './listening';
import { speak, stopSpeaking } from './speaking';
import { currentVoiceParams } from './voice-choice';
import { isReady } from './voice-providers';

/** How a reading ended; it is stopped by the user, and by whatever else has to be heard. */
export type ReadingEnd = 'spoken' | 'failed' | 'stopped';

/** Reading aloud: one text at a time. */
export const speech = {
  /** The message that is being read; its listen button stops it. */
  reading: undefined as string | undefined,
  /** The last reading failed. */
  isMute: false,
  available: isReady,
  /** A call would hear it and answer, a dictation would write it down. */
  mayRead: () => !isCalling() && !isListening() && !isDictating(),
  isReading: () => finish !== undefined,
  read,
  stop,
  /** Reads a sentence with the chosen voice, and says so where nobody can hear it. */
  test: (text: string) =>
    new Promise<void>((resolve) =>
      read(text, (how) => {
        if (how === 'failed') toast(t('voiceReadUnavailable'));
        resolve();
      }),
    ),
  /** Ends what was begun in another conversation than the open one. */
  endElsewhere(): void {
    if (finish && begunIn !== state.activeConversationId) stop();
  },
};

let begunIn: string | null = null;
let finish: ((how: ReadingEnd) => void) | undefined;
// Nobody else should hear what was written for the account before, and who comes next is told anew why nothing sounds.
onAccountChange(() => {
  stop();
  speech.isMute = false;
});
onFilm(stop);
inConversation.reading = () => {
  const isReading = speech.isReading();
  if (isReading) stop();
  return isReading;
};
// In the dark a reading goes on, since a screen goes dark by itself. A message that is being read stands in the conversation.
onScreenChange((next) => {
  if (next !== 'home' || !speech.reading) stop();
});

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
    const isEmpty = !result.available && result.reason === 'EMPTY_TEXT';
    const wasStopped = !result.available && result.reason === 'INTERRUPTED';
    if (!isEmpty && !wasStopped) speech.isMute = !result.available;
    if (result.available || isEmpty) over('spoken');
    else over(wasStopped ? 'stopped' : 'failed');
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
