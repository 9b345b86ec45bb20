import { showBlockedCard } from '../shell/kit/dialogs';
import { t } from '../shell/kit/language';
import { activeConversation } from '../store/conversations';
import { speech } from '../voice/speech';
import { renderChat } from './conversation-view';
import { requestSkillBuildForMessage } from './skill-build';
import { toggleThinking } from './thinking-panels';
import { resendMessage } from './turn';

/** What the buttons inside the bubbles do, by the name that they carry in `data-tap`. */
const taps = new Map<string | undefined, (messageId: string) => void>([
  ['resend', resendMessage],
  ['listen', toggleListenReply],
  ['skillBuild', requestSkillBuildForMessage],
  [
    'think',
    (messageId) => {
      toggleThinking(messageId);
      renderChat();
    },
  ],
]);

export function onLogTap(event: Event): void {
  const button = (event.target as Element).closest<HTMLElement>('[data-tap]');
  const messageId = button?.closest<HTMLElement>('[data-msg-id]')?.dataset.msgId;
  if (messageId) taps.get(button?.dataset.tap)?.(messageId);
}

/** Reads a reply aloud, or stops when it is the one being read. */
function toggleListenReply(messageId: string): void {
  if (speech.reading === messageId) {
    speech.stop();
    return;
  }
  const text = activeConversation()
    ?.messages.find(({ id }) => id === messageId)
    ?.text.trim();
  if (!text) return;
  if (!speech.available()) {
    showBlockedCard({
      why: t('voiceReadUnavailable'),
      when: t('voiceRuntimeWhen'),
      alternatives: [{ label: t('voiceRetry'), run: () => toggleListenReply(messageId) }],
    });
    return;
  }
  speech.read(text, renderChat, messageId);
  renderChat();
}
