import { html, render } from 'lit-html';
import { closeDrawer } from './drawer-panel';
import { guarded } from './kit/guard';
import { icon } from './kit/icon';
import { t } from './kit/language';
import { byId } from './kit/page';
import { emptyNote } from './kit/rows';
import { onRedraw } from './redraw';
import type { TextKey } from './strings';

export interface ScreenOptions {
  /** The notebook to show; the screen keeps it for later redraws. */
  id?: string;
}

interface Screen {
  /** The heading. A screen without one has no head, and draws its section in its own way. */
  title?: TextKey | (() => string);
  /** Where the back button, on the screen or on the device, leads. */
  back?: ScreenName;
  /** What stands below the head. Until its owner fills it in, the screen says that it is planned. */
  content?: (options: ScreenOptions) => unknown;
  /** Draws a section whose regions stand in the page's markup. */
  draw?: () => void;
}

/** All screens of the app. Each has the section `screen-` and its name in the page. */
const table = {
  home: {},
  login: {},
  approvals: { title: 'approvals', back: 'home' },
  tasks: { title: 'myTasks', back: 'home' },
  activityLog: { title: 'actLogTitle', back: 'home' },
  news: { title: 'newsTitle', back: 'home' },
  cycle: { title: 'cycleTitle', back: 'home' },
  library: { title: 'library', back: 'home' },
  photos: { title: 'photos', back: 'home' },
  appointments: { title: 'appointments', back: 'home' },
  notebooks: { title: 'notebooks', back: 'home' },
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
  room: { back: 'settings' },
  admin: { title: 'adminDash', back: 'settings' },
  about: { title: () => ABOUT_TITLE, back: 'home' },
} as const satisfies Record<string, { title?: TextKey | (() => string); back?: string }>;

export type ScreenName = keyof typeof table;
export const screens: Record<ScreenName, Screen> = table;

/** The name of the about screen, the same in both languages. */
export const ABOUT_TITLE = 'عن المهندس';

export let currentScreen: ScreenName = 'home';

/** Switches to a screen and draws it. */
export function showScreen(name: ScreenName, options: ScreenOptions = {}): void {
  currentScreen = name;
  document.body.dataset.screen = name;
  for (const section of document.querySelectorAll('.screen'))
    section.classList.toggle('active', section.id === idOf(name));
  closeDrawer();
  drawScreen(name, options);
  // Says the new screen to a screen reader.
  byId(idOf(name)).querySelector<HTMLElement>('h2')?.focus({ preventScroll: true });
  byId('main').scrollTo(0, 0);
}

/** Draws the shown screen again. */
export function redrawScreen(): void {
  drawScreen(currentScreen, {});
}
onRedraw(redrawScreen);

function drawScreen(name: ScreenName, options: ScreenOptions): void {
  const { title, back, content, draw } = screens[name];
  if (draw) {
    guarded(draw);
    return;
  }
  const heading = typeof title === 'function' ? title() : title && t(title);
  const body = content ? guarded(() => content(options)) : emptyNote(t('blockedUnbuiltWhen'));
  render(html`${heading ? screenHead(heading, back) : ''}<div class="body">${body}</div>`, byId(idOf(name)));
}

function screenHead(heading: string, back: ScreenName = 'home') {
  return html`<header class="head">
    <button class="tap back-btn" aria-label=${t('back')} @click=${() => showScreen(back)}>${icon('back', 'flip')}</button>
    <h2 tabindex="-1"><bdi>${heading}</bdi></h2>
  </header>`;
}

function idOf(name: ScreenName): string {
  return `screen-${name}`;
}
