import type { Lang } from '../store/app-state';
import { getConversationLang, setConversationLang } from '../store/conversations';
import type { ChatSendOptions } from './chat-turn';

const ARABIC_LETTERS_RE = /[\u0600-\u06ff\u0750-\u077f\u08a0-\u08ff\ufb50-\ufdff\ufe70-\ufeff]/g;
const LATIN_LETTERS_RE = /[a-z]/gi;

/** The language that most letters of the text belong to; null when neither has more. */
export function detectChatLang(text: string): Lang | null {
  const arabic = text.match(ARABIC_LETTERS_RE)?.length ?? 0;
  const latin = text.match(LATIN_LETTERS_RE)?.length ?? 0;
  if (arabic === latin) return null;
  return arabic > latin ? 'ar' : 'en';
}

/** The language of a turn. A text that shows none, like a number, goes on in the one that the conversation had. */
export function resolveChatLang(text: string, options: ChatSendOptions): Lang {
  if (options.lang === 'ar' || options.lang === 'en') return options.lang;
  const conversation = options.localConversationId || options.conversationId || options.convId;
  const lang = detectChatLang(text);
  if (!lang) return getConversationLang(conversation) || 'ar';
  setConversationLang(conversation, lang);
  return lang;
}
