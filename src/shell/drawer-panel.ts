import { afterFrame } from '../util/async';
import { cover } from './kit/cover';
import { byId } from './kit/page';

const SLIDE_MS = 220;

let closing: ReturnType<typeof setTimeout> | undefined;

export function isDrawerOpen(): boolean {
  return !byId('drawer').hidden && closing === undefined;
}

/** Slides the drawer in from the end edge. */
export function openDrawerPanel(): void {
  clearTimeout(closing);
  closing = undefined;
  for (const part of parts()) {
    part.classList.add('closing');
    part.hidden = false;
    // Laid out once in its closed place, so that it slides from there.
    void part.offsetWidth;
    part.classList.remove('closing');
  }
  byId('drawerBody').scrollTop = 0;
  byId('page').classList.add('drawer-open');
  byId('menuBtn').setAttribute('aria-expanded', 'true');
  // A screen reader goes on inside the drawer, and not behind it.
  cover('drawer', [byId('topRow'), byId('main')]);
  byId('drawerClose').focus({ preventScroll: true });
}

export function closeDrawer(): void {
  if (slideOut() && byId('drawer').contains(document.activeElement)) byId('menuBtn').focus({ preventScroll: true });
}

/** Closes it for who gives the focus a new place right after, since each change of the focus has the page laid out. */
export function slideOut(): boolean {
  if (!isDrawerOpen()) return false;
  for (const part of parts()) part.classList.add('closing');
  closing = setTimeout(() => {
    closing = undefined;
    for (const part of parts()) {
      part.hidden = true;
      part.classList.remove('closing');
    }
    cover('drawer', []);
  }, SLIDE_MS);
  byId('page').classList.remove('drawer-open');
  byId('menuBtn').setAttribute('aria-expanded', 'false');
  cover('drawer', []);
  // No key leads into what is on its way out. First shows what was opened from it: to cover it costs a style for each entry.
  afterFrame(() => {
    if (closing !== undefined) cover('drawer', [byId('drawer')]);
  });
  return true;
}

function parts(): HTMLElement[] {
  return [byId('drawerScrim'), byId('drawer')];
}
