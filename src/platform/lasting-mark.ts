/**
 * Notes since when something stands that must outlive the page and a wipe of the app state. On a device that keeps
 * nothing, it lasts as long as the page.
 */
export function lastingMark(key: string) {
  let kept = 0;
  return {
    /** Zero when nothing stands. */
    since: () => Number(read(key) ?? kept),
    set(): void {
      kept = Date.now();
      write(() => localStorage.setItem(key, String(kept)));
    },
    clear(): void {
      kept = 0;
      write(() => localStorage.removeItem(key));
    },
  };
}

function read(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

function write(change: () => void): void {
  try {
    change();
  } catch (error) {
    console.error(error);
  }
}
