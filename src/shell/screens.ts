import { html, nothing, render } from 'lit-html';
import { accountMark, onAccountChange } from '../store/account';
import { guarded } from '../util/guard';
import { listeners } from '../util/listeners';
import { closeDrawer, slideOut } from './drawer-panel';
import { opening } from './kit/account/opening-reads';
import { emptySecrets } from './kit/field';
import { withFoldedForms } from './kit/folding';
import { icon } from './kit/icon';
import { t } from './kit/language';
import { mixedText } from './kit/mixed-text';
import { byId } from './kit/page';
import { emptyNote } from './kit/rows';
import { noteOpened } from './kit/toast';
import { onRedraw } from './redraw';
import type { TextKey } from './strings';

export interface ScreenOptions {
  /** The notebook or the tab to show; the screen keeps it for later redraws. */
  id?: string;
}

interface Screen {
  title: TextKey | (() => string);
  /** Where the back button, on the screen or on the device, leads; a screen without one stands at the start. */
  back?: ScreenName;
  /** What must happen at each opening, but not at each redraw: reading anew what the platform holds. */
  onOpen?: (options: ScreenOptions) => void;
  /** What the screen holds. Until its owner, which `main.ts` imports, fills it in, the screen says that it is planned. */
  content?: (options: ScreenOptions) => unknown;
  /** Holds several forms, which then open one by one. */
  hasManyForms?: () => boolean;
  /** Holds long lists and nothing that is typed: it leaves the page when another screen opens. */
  isLong?: true;
  /** Draws a section whose regions stand in the page's markup. */
  draw?: () => void;
}

/** All screens of the app. Each has the section `screen-` and its name in the page. */
const table = {
  home: { title: 'cleanBrandName' },
  login: { title: 'appTitle' },
  approvals: { title: 'approvals', back: 'home' },
  tasks: { title: 'myTasks', back: 'home', isLong: true },
  activityLog: { title: 'actLogTitle', back: 'home' },
  news: { title: 'newsTitle', back: 'home' },
  cycle: { title: 'cycleTitle', back: 'home' },
  library: { title: 'library', back: 'home', isLong: true },
  photos: { title: 'photos', back: 'home', isLong: true },
  appointments: { title: 'appointments', back: 'home', isLong: true },
  notebooks: { title: 'notebooks', back: 'home', isLong: true },
  notebook: { title: 'notebooks', back: 'notebooks' },
  wall: { title: 'wall', back: 'home' },
  archive: { title: 'archive', back: 'home' },
  chats: { title: 'myChats', back: 'home' },
  trash: { title: 'trash', back: 'home' },
  education: { title: 'learning', back: 'home' },
  integrations: { title: 'integrations', back: 'home' },
  experts: { title: 'experts', back: 'home' },
  queue: { title: 'requestQueue', back: 'home' },
  settings: { title: 'appTitle', back: 'home' },
  room: { title: 'house', back: 'settings' },
  admin: { title: 'adminDash', back: 'settings' },
  about: { title: () => ABOUT_TITLE, back: 'home' },
} as const satisfies Record<string, { title: TextKey | (() => string); back?: string; isLong?: true }>;

export type ScreenName = keyof typeof table;
export const screens: Record<ScreenName, Screen> = table;

/** The name of the about screen, the same in both languages. */
export const ABOUT_TITLE = 'عن المهندس';

export let currentScreen: ScreenName = 'home';
const change = listeners<[ScreenName]>();
/** Runs when another screen opens, with its name. */
export const onScreenChange = change.add;
let openings = 0;

/** Holds until the next screen is opened: what was begun on this one opens nothing over that. */
export function screenMark(): () => boolean {
  const asked = openings;
  return () => asked === openings;
}

/** Switches to a screen and draws it. */
export function showScreen(name: ScreenName, options: ScreenOptions = {}): void {
  openings++;
  // Who writes on the home screen goes on writing.
  const staysHome = name === 'home' && currentScreen === 'home';
  emptySecrets(part(currentScreen));
  if (name !== currentScreen && screens[currentScreen].isLong) render(nothing, part(currentScreen));
  if (name !== currentScreen) change.tell(name);
  currentScreen = name;
  document.body.dataset.screen = name;
  for (const section of document.querySelectorAll('.screen'))
    section.classList.toggle('active', section === part(name));
  if (staysHome) closeDrawer();
  else slideOut();
  noteOpened(name);
  noteOpening(name, options);
  drawScreen(name, options);
  part(name).scrollTo(0, 0);
  // Says the new screen to a screen reader.
  if (!staysHome) heading(name)?.focus({ preventScroll: true });
}

// What the last account had on the hidden screens does not wait there until somebody opens them.
onAccountChange(() => {
  for (const [name, { draw }] of Object.entries(screens)) {
    const section = document.getElementById(`screen-${name}`);
    if (section && name !== currentScreen && !draw) render(nothing, section);
  }
});

/**
 * Draws the shown screen again, after any change: only what differs is touched. For another account it opens anew, since
 * what it has read was the last one's.
 */
export function redrawScreen(): void {
  // The start puts the language into force before any screen is there.
  if (openings === 0) return;
  if (!openedHere()) noteOpening(currentScreen, {});
  drawScreen(currentScreen, {});
}
onRedraw(redrawScreen);

/** Holds while the account for which the shown screen was opened is still there. */
let openedHere = accountMark();

function noteOpening(name: ScreenName, options: ScreenOptions): void {
  openedHere = accountMark();
  opening(() => screens[name].onOpen?.(options));
}

function drawScreen(name: ScreenName, options: ScreenOptions): void {
  render(
    guarded(() => screenHead(name)),
    byId('screenHead'),
  );
  const { content, draw, hasManyForms } = screens[name];
  if (draw) {
    guarded(draw);
    return;
  }
  const drawBody = () => {
    const body = content ? guarded(() => content(options)) : emptyNote(t('blockedUnbuiltWhen'));
    render(html`<div class="body">${body}</div>`, part(name));
  };
  holdingForm(part(name), () => (hasManyForms?.() ? withFoldedForms(drawBody) : drawBody()));
}

/** Who writes in a form goes on at the same height, whatever grows above it. */
function holdingForm(screen: HTMLElement, draw: () => void): void {
  const { activeElement } = document;
  const form = screen.contains(activeElement) ? activeElement?.closest('form, .draft') : null;
  // A screen scrolls by whole pixels, and the rest would add up.
  const top = () => Math.round(form?.getBoundingClientRect().top ?? 0);
  const before = top();
  draw();
  if (form?.isConnected) screen.scrollBy(0, top() - before);
}

/** What this screen is, in the top row: on the home screen the assistant's name, else the way back and the title. */
function screenHead(name: ScreenName) {
  const { title, back } = screens[name];
  return html`
    ${
      back
        ? html`<button class="tap back-btn" data-back=${back} aria-label=${t('back')} @click=${() => showScreen(back)}>
            ${icon('back', 'flip')}
          </button>`
        : nothing
    }
    <h1 id=${name === 'home' ? 'cleanBrand' : `${name}Title`} tabindex="-1">
      ${mixedText(typeof title === 'function' ? title() : t(title))}
      ${name === 'home' ? html`<span class="brand-sub">${t('cleanBrandSub')}</span>` : nothing}
    </h1>`;
}

/** The sign-in screen stands without the top row, and has a heading of its own. */
function heading(name: ScreenName): HTMLElement | null {
  return (name === 'login' ? part(name) : byId('screenHead')).querySelector('h1');
}

/** The screen's section; a new screen's is made at its first opening. */
function part(name: ScreenName): HTMLElement {
  const id = `screen-${name}`;
  const known = document.getElementById(id);
  if (known) return known;
  const section = Object.assign(document.createElement('section'), { id, className: 'screen' });
  return byId('main').appendChild(section);
}
