import { removeText, storedText, storeText } from '../store/own-texts';

/**
 * Notes since when something stands that must outlive the page and a wipe of the app state, and what there is to know
 * of it. On a device that keeps nothing, it lasts as long as the page.
 */
export function lastingMark(key: string) {
  let kept = '';
  const text = () => storedText(key) || kept;
  return {
    /** Zero when nothing stands. */
    since: () => Number.parseInt(text(), 10) || 0,
    note: () => text().replace(/^\d+ ?/, ''),
    set(note = ''): void {
      kept = `${Date.now()} ${note}`.trim();
      storeText(key, kept);
    },
    clear(): void {
      kept = '';
      removeText(key);
    },
  };
}
