import { currentLang } from '../shell/kit/language';
import type { Conversation, Lang } from '../store/app-state';

const ADDRESSES = /(?:https?:\/\/|www\.)\S+|\S+@\S+/g;
const ARABIC = /\p{Script=Arabic}/u;

/**
 * The language in which to answer a text: the one in which it begins and ends, since whoever pastes a long English bill
 * into an Arabic question wants to understand it. Else that of the conversation, else the app's.
 */
export function turnLanguage(text: string, before: Conversation['chatLang'] = ''): Lang {
  const langs = languagesOf(text);
  const [first, last] = [langs.at(0), langs.at(-1)];
  const isArabic = langs.includes('ar') && isAside(langs);
  if (first === 'ar' && (last === 'ar' || isArabic)) return 'ar';
  return first === 'en' && last === 'en' && !isArabic ? 'en' : before || currentLang();
}

/** The one in which the conversation goes on: "ok, thanks!" is answered in English, and turns no Arabic talk. */
export function languageAfter(text: string, before: Conversation['chatLang'], answer: Lang): Lang {
  return before === 'ar' && isAside(languagesOf(text)) ? 'ar' : answer;
}

/** That of each word; links and addresses have none. */
function languagesOf(text: string): Lang[] {
  const words = text.replace(ADDRESSES, ' ').match(/\p{Script=Arabic}+|\p{Script=Latin}{2,}/gu) ?? [];
  return words.map((word) => (ARABIC.test(word) ? 'ar' : 'en'));
}

/** A name or two products are part of any Arabic talk. */
function isAside(langs: Lang[]): boolean {
  return langs.filter((lang) => lang === 'en').length <= 2;
}
