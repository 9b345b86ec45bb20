/** An element that the page's markup holds from the start. */
export function byId(id: string): HTMLElement {
  const element = document.getElementById(id);
  if (!element) throw new Error(`The page has no #${id}`);
  return element;
}

/** Whether a part of the page is in sight, and in reach of a finger. */
export function isOnView(part: Element): boolean {
  return !document.hidden && part.getClientRects().length > 0 && !part.closest('[inert]');
}

/**
 * Shows what has taken the place of another view on the same screen from its top. The tapped button has gone with that
 * view: a screen reader goes on at the new one's heading.
 */
export function showFromTop(view: Element | null): void {
  const screen = view?.closest('.screen.active');
  if (!screen) return;
  screen.scrollTo(0, 0);
  leadTo(view?.querySelector('h2'));
}

/** Whoever moves by keys or by ear goes on at a part of the page that is no control. */
export function leadTo(part: HTMLElement | null | undefined): void {
  if (!part) return;
  part.tabIndex = -1;
  part.focus({ preventScroll: true });
}

/** A page that was itself opened from files, as in the phone's host app, may fetch none. */
export function canFetchFiles(): boolean {
  return location.protocol !== 'file:';
}
