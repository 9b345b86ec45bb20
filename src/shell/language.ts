import { state } from '../store/live-state';
import { guarded } from '../util/guard';
import { closeDialogs } from './kit/dialog';
import { t, useLang } from './kit/language';
import { renderAll } from './redraw';
import { packs, type TextKey, textIn } from './strings';

/** Puts the stored language into force: its direction, every text on the page and, anew, all that is drawn. */
export function applyLang(): void {
  const lang = state.lang || 'ar';
  useLang(lang);
  document.documentElement.lang = lang;
  document.documentElement.dir = lang === 'ar' ? 'rtl' : 'ltr';
  labelPage();
  guarded(() => window.BexaroAvatarEngineInstance?.setLang(lang));
  guarded(() => window.BexaroAvatarUI?.refreshTexts());
  renderAll();
  // What was built in the old language closes rather than stay half translated.
  closeDialogs();
}

/** Writes the texts of the page's own markup, which names them by key. */
function labelPage(): void {
  label('data-i18n', (element, text) => {
    element.textContent = text;
  });
  label('data-i18n-ph', (element, text) => element.setAttribute('placeholder', text));
  label('data-i18n-aria', (element, text) => element.setAttribute('aria-label', text));
}

function label(mark: string, write: (element: Element, text: string) => void): void {
  for (const element of document.querySelectorAll(`[${mark}]`))
    write(element, t(element.getAttribute(mark) as TextKey));
}

/** The texts as other modules look them up. */
export const strings = {
  t: textIn,
  get STRINGS() {
    return packs();
  },
};
window.BexaroI18n = strings;
