/*
 * Lists languages in a dialog and switches the interface between Arabic and English. A tap on one
 * of these two closes the menu, stores the code in the shared state, saves it and has applyLang
 * redraw the page; a tap on another shows a card and leaves the state alone. switchLanguage takes
 * the same path without the menu.
 */
import { html, nothing } from 'lit-html';
import { state } from '../store/live-state';
import { save } from '../store/persistence';
import { closeDrawer } from './drawer-panel';
import { type Dialog, openDialog } from './kit/dialog';
import { showBlockedCard } from './kit/dialogs';
import { signed } from './kit/icon';
import { currentLang, t } from './kit/language';
import { rowList } from './kit/rows';
import { toast } from './kit/toast';
import { applyLang } from './language';

interface LanguageOption {
  code: string;
  /**
   * Shown first in the row whatever the interface speaks, followed by the name from ar or en: in
   * Arabic the row for fr reads "Français — الفرنسية".
   */
  native: string;
  ar: string;
  en: string;
}

const LANG_OPTIONS: LanguageOption[] = [
  { code: 'ar', native: 'العربية', ar: 'العربية', en: 'Arabic' },
  { code: 'en', native: 'English', ar: 'الإنجليزية', en: 'English' },
  { code: 'fr', native: 'Français', ar: 'الفرنسية', en: 'French' },
  { code: 'es', native: 'Español', ar: 'الإسبانية', en: 'Spanish' },
  { code: 'zh', native: '中文', ar: 'الصينية', en: 'Chinese' },
  { code: 'hi', native: 'हिन्दी', ar: 'الهندية', en: 'Hindi' },
  { code: 'pt', native: 'Português', ar: 'البرتغالية', en: 'Portuguese' },
  { code: 'ru', native: 'Русский', ar: 'الروسية', en: 'Russian' },
  { code: 'de', native: 'Deutsch', ar: 'الألمانية', en: 'German' },
  { code: 'ja', native: '日本語', ar: 'اليابانية', en: 'Japanese' },
  { code: 'tr', native: 'Türkçe', ar: 'التركية', en: 'Turkish' },
  { code: 'ur', native: 'اردو', ar: 'الأردية', en: 'Urdu' },
  { code: 'bn', native: 'বাংলা', ar: 'البنغالية', en: 'Bengali' },
  { code: 'id', native: 'Bahasa Indonesia', ar: 'الإندونيسية', en: 'Indonesian' },
  { code: 'it', native: 'Italiano', ar: 'الإيطالية', en: 'Italian' },
  { code: 'ko', native: '한국어', ar: 'الكورية', en: 'Korean' },
];

/** The languages of the interface; the others are announced as coming. */
export function openLanguageMenu(): void {
  closeDrawer();
  openDialog({
    title: t('langMenuTitle'),
    content: (dialog) => html`
      ${rowList(LANG_OPTIONS, (option) => languageRow(option, dialog))}
      <div class="buttons"><button class="btn bare" @click=${dialog.close}>${t('close')}</button></div>`,
  });
}

function languageRow(option: LanguageOption, menu: Dialog) {
  const { code, native } = option;
  // Kept as a constant beside code, this test also narrows code to the type that choose accepts.
  // One more language has to be added here and in the types of use and choose.
  const ready = code === 'ar' || code === 'en';
  const current = code === currentLang();
  return html`<button
    class="row ${current ? 'active' : ''}"
    data-lang-code=${code}
    aria-current=${current ? 'true' : nothing}
    @click=${() => (ready ? choose(code, native, menu) : explain())}
  >
    <span class="grow"><bdi lang=${code}>${native}</bdi> — <bdi>${option[currentLang() === 'en' ? 'en' : 'ar']}</bdi></span>
    ${current ? html`<span class="meta">${signed('done', t('langCurrent'))}</span>` : nothing}
    ${ready ? nothing : html`<span class="meta">${t('langSoon')}</span>`}
  </button>`;
}

/** Between the two languages that the app speaks. */
export function switchLanguage(): void {
  use(currentLang() === 'ar' ? 'en' : 'ar');
}

/**
 * The state is set first because applyLang takes the language from there, not from an argument.
 */
function use(code: 'ar' | 'en'): void {
  state.lang = code;
  save();
  applyLang();
}

/**
 * The toast comes last, since t answers in the new language only after use has run.
 */
function choose(code: 'ar' | 'en', native: string, menu: Dialog): void {
  menu.close();
  use(code);
  toast(`${t('langMenuTitle')}: ${native}`);
}

function explain(): void {
  showBlockedCard({ why: t('langPendingWhy'), when: t('langPendingWhen') });
}
