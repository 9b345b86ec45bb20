import { wait } from '../util/async';

/** The requests may break off a moment before the page is hidden. */
const MOMENT_MS = 300;

/** The page may be going; a download only looks like that. */
let mayLeave = false;
let left = false;

window.addEventListener('beforeunload', () => {
  mayLeave = true;
});
window.addEventListener('pagehide', () => {
  left = true;
});
window.addEventListener('pageshow', () => {
  mayLeave = false;
  left = false;
});

/**
 * Leaving the page breaks off what it has under way. That says nothing of the requests, so whoever made them hears of it
 * only if the page shows again.
 */
export async function unlessLeft(): Promise<void> {
  if (mayLeave) await wait(MOMENT_MS);
  while (left) await new Promise((resolve) => window.addEventListener('pageshow', resolve, { once: true }));
}
