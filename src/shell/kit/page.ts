/** An element that the page's markup holds from the start. */
export function byId(id: string): HTMLElement {
  const element = document.getElementById(id);
  if (!element) throw new Error(`The page has no #${id}`);
  return element;
}

/** A page that was itself opened from files, as in the phone's host app, may fetch none. */
export function canFetchFiles(): boolean {
  return location.protocol !== 'file:';
}
