import { currentLang } from '../shell/kit/language';
import { isFilled } from '../util/text';

/** What the user has set for the call under way; all listening and speaking heeds it. */
export const session = { muted: false, speaker: true };

/** The language of a call, and the interface's at that time. */
let chosen: { lang: string; under: string } | undefined;

/** The language to listen and speak in: the last call's own, until the interface changes its language. */
export function voiceLang(): string {
  return chosen?.under === currentLang() ? chosen.lang : currentLang();
}

export function chooseVoiceLang(lang: unknown): void {
  if (isFilled(lang)) chosen = { lang, under: currentLang() };
}

/** The tag that recognisers and voices understand. */
export function langCode(lang = voiceLang()): string {
  if (lang === 'en') return 'en-US';
  return lang === 'ar' || lang.indexOf('-') > 0 ? lang : 'ar-JO';
}
