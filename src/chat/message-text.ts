import { currentLang } from '../shell/kit/language';
import { type TextKey, textIn } from '../shell/strings';
import type { ChatMessage, Conversation } from '../store/app-state';
import { shortened, textOf } from '../util/text';

const SNIPPET_LENGTH = 120;
/** The app's own lines: stored in the language of their moment, shown in the one in force. */
const SYS_TEXT_KEYS: TextKey[] = ['engineWaking', 'engineWaiting', 'engineFailed'];

/** The text that a message shows, without the platform's own words on a failure. */
export function sysTextFor(message: ChatMessage): string {
  if (message.role === 'user' || message.role === 'bexaro') return message.text;
  const key = SYS_TEXT_KEYS.find((name) => isTextOf(name, message.text));
  return key ? textIn(key, currentLang()) : message.text;
}

export function isTextOf(key: TextKey, text: string | undefined): boolean {
  return text === textIn(key, 'ar') || text === textIn(key, 'en');
}

/** What a message is copied, shared, quoted and read out as. */
export function msgDisplayText({ text, attach }: ChatMessage): string {
  if (text.trim()) return text;
  return [attach?.name, attach?.serverFile?.name].map((name) => textOf(name).trim()).find(Boolean) ?? '';
}

export function quoteSnippet(text: string): string {
  return shortened(text.replace(/\s+/g, ' ').trim(), SNIPPET_LENGTH);
}

/** The quote above a message that answers another: that message as it reads now, else the stored snippet. */
export function quoteTextFor(conversation: Conversation, { replyTo, replyText }: ChatMessage): string {
  if (!replyTo) return '';
  const quoted = conversation.messages.find((message) => message.id === replyTo);
  return quoteSnippet((quoted && msgDisplayText(quoted)) || replyText || '');
}
