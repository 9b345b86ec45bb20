import { currentLang } from '../shell/kit/language';
import type { Conversation, Lang } from '../store/app-state';

const ADDRESSES = /(?:https?:\/\/|www\.)\S+|\S+@\S+/g;
const ARABIC = /\p{Script=Arabic}/u;

/**
 * The language in which to answer a text: the one in which it begins and ends, since whoever pastes a long English bill
 * into an Arabic question wants to understand it. Else that of the conversation, else the app's.
 */
export function turnLanguage(text: string, before: Conversation['chatLang'] = ''): Lang {
  const letters = text.replace(ADDRESSES, ' ').match(/\p{Script=Arabic}|\p{Script=Latin}/gu) ?? [];
  const [first, last] = [letters.at(0), letters.at(-1)].map((letter) => letter && (ARABIC.test(letter) ? 'ar' : 'en'));
  return first && first === last ? first : before || currentLang();
}
