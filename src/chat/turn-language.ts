import { currentLang } from '../shell/kit/language';
import type { Conversation, Lang } from '../store/app-state';

const ADDRESSES = /(?:https?:\/\/|www\.)\S+|\S+@\S+/g;
const ARABIC = /\p{Script=Arabic}/u;

/**
 * The language in which to answer a text: the one in which it begins and ends, since whoever pastes a long English bill
 * into an Arabic question wants to understand it. Else that of the conversation, else the app's. "Ok", a name or two
 * products are part of any Arabic talk, and turn none into English.
 */
export function turnLanguage(text: string, before: Conversation['chatLang'] = ''): Lang {
  const words = text.replace(ADDRESSES, ' ').match(/\p{Script=Arabic}+|\p{Script=Latin}{2,}/gu) ?? [];
  const langs = words.map((word): Lang => (ARABIC.test(word) ? 'ar' : 'en'));
  const [first, last] = [langs.at(0), langs.at(-1)];
  const isArabicTalk = before === 'ar' || langs.includes('ar');
  const isAside = isArabicTalk && langs.filter((lang) => lang === 'en').length <= 2;
  if (first === 'ar' && (last === 'ar' || isAside)) return 'ar';
  return first === 'en' && last === 'en' && !isAside ? 'en' : before || currentLang();
}
