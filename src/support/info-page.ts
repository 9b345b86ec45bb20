/*
 * Renders one text page about the app as a card. The text in the current language is cut at blank
 * lines into groups, and each group into headings, paragraphs and bullet lists. That structure
 * comes from the line breaks and bullets alone, so moving a line break in a page changes its
 * markup.
 */
import { html, nothing } from 'lit-html';
import { cardSection } from '../shell/kit/card-section';
import { currentLang, t } from '../shell/kit/language';
import { mixedLines } from '../shell/kit/mixed-text';
import { PAGE_ORDER, PAGES } from './pages';
import { backToList } from './view';

/** What is known of the version when nobody tells it. */
const FALLBACK_VERSION = '2.0.18';

/** The points that follow each other, or a line of its own. */
const PARTS = /^•.*(?:\n•.*)*|^.+$/gm;

/** One of the pages about the app; an unknown one is the first. */
export function infoPage(id: string) {
  // The id is matched against PAGE_ORDER before it serves as a key, so `constructor` does not
  // reach an inherited member of PAGES.
  const page = PAGES[PAGE_ORDER.find((known) => known === id) ?? 'about'];
  const text = (currentLang() === 'en' ? page.en : page.ar).replaceAll('{VERSION}', version());
  // The first line of a group is a heading in the first group, and later only if the group has a
  // second line. `A`, blank, `B`, blank, `C`, `D` gives the headings A and C, with B and D as
  // paragraphs.
  const groups = text.trim().split(/\n\s*\n/);
  return cardSection(
    {},
    html`${id === 'about' ? LOGOS : nothing}
      <h2 class="room-sec">${t(page.titleKey)}</h2>
      <div class="support-page">${groups.map((group, place) =>
        (group.match(PARTS) ?? []).map((part, index) => {
          if (part.startsWith('•')) return points(part.split('\n'));
          const isHead = index === 0 && (place === 0 || group.includes('\n'));
          return isHead
            ? html`<p class="head" role="heading" aria-level="3">${mixedLines(part)}</p>`
            : html`<p>${mixedLines(part)}</p>`;
        }),
      )}</div>
      <button class="btn wide" @click=${backToList}>${t('back')}</button>`,
  );
}

function points(lines: string[]) {
  return html`<div role="list">${lines.map((line) => html`<p role="listitem">${mixedLines(line)}</p>`)}</div>`;
}

const LOGOS = html`
  <img class="about-logo logo-light" src="assets/bexaro-logo-lockup.png" lang="ar" alt="بكسارو فورلا">
  <img class="about-logo logo-dark" src="assets/bexaro-logo-lockup-dark.png" lang="ar" alt="بكسارو فورلا">`;

function version(): string {
  // `||` passes over an empty string as well as a missing value, so the page never shows a blank
  // version.
  return window.BEXARO_APP_VERSION || window.BexaroStore?.version || FALLBACK_VERSION;
}
