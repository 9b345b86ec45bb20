/*
 * Starts or stops the reading of one reply, with `speech.reading` telling which one is being read.
 * The chat is redrawn when a reading starts and when it ends, and a card with a retry appears if
 * speech is unavailable or fails.
 */
import { showBlockedCard } from '../shell/kit/dialogs';
import { t } from '../shell/kit/language';
import { activeConversation } from '../store/conversations';
import { finishDictation } from '../voice/dictation-place';
import { type ReadingEnd, speech } from '../voice/speech';
import { renderChat } from './conversation-view';
import { msgDisplayText } from './message-text';

/** Reads a reply aloud, or stops when it is the one being read. */
export function toggleListenReply(messageId: string): void {
  if (speech.reading === messageId) {
    speech.stop();
    return;
  }
  const message = activeConversation()?.messages.find(({ id }) => id === messageId);
  const text = message && msgDisplayText(message);
  // An unknown id or a message without text ends here silently.
  if (!text) return;
  const unavailable = () =>
    showBlockedCard({
      why: t('voiceReadUnavailable'),
      when: t('voiceRuntimeWhen'),
      alternatives: [{ label: t('voiceRetry'), run: () => toggleListenReply(messageId) }],
    });
  if (!speech.available()) {
    unavailable();
    return;
  }
  const onEnd = (how: ReadingEnd) => {
    renderChat();
    if (how === 'failed') unavailable();
  };
  // Ended first, or an open microphone would hear the reply.
  finishDictation();
  speech.read(text, onEnd, messageId);
  renderChat();
}
