import { currentLang } from '../shell/kit/language';
import type { Conversation, Lang } from '../store/app-state';

const ADDRESSES = /(?:https?:\/\/|www\.)\S+|\S+@\S+/g;
const ARABIC = /\p{Script=Arabic}/u;
const LATIN = /\p{Script=Latin}/u;

/**
 * The language to answer in where a text holds both scripts: whoever pastes a long English bill below an Arabic question
 * wants to understand it. None where the text's one script says it.
 */
export function turnLanguage(text: string, { chatLang }: Pick<Conversation, 'chatLang'>): Lang | undefined {
  const letters = text.replace(ADDRESSES, ' ').match(/\p{Script=Arabic}|\p{Script=Latin}/gu) ?? [];
  const holdsBoth = ARABIC.test(text) && LATIN.test(text);
  if (letters.length && !holdsBoth) return undefined;
  const [first, last] = [letters.at(0), letters.at(-1)].map((letter = '') => (ARABIC.test(letter) ? 'ar' : 'en'));
  return letters.length && first === last ? first : chatLang || currentLang();
}
