/** The splash leaves no sooner than this after the page's code has run. */
const SPLASH_MIN_MS = 3000;
/** … and no later than this, whatever fails at the start. */
const SPLASH_MAX_MS = 8000;
const FADE_MS = 500;

const splashShownAt = Date.now();
let splashHidden = false;

export function hideSplash(): void {
  if (splashHidden) return;
  const remaining = SPLASH_MIN_MS - (Date.now() - splashShownAt);
  if (remaining > 0) {
    setTimeout(hideSplash, remaining);
    return;
  }
  splashHidden = true;
  const splash = document.getElementById('splash');
  splash?.classList.add('splash-hidden');
  setTimeout(() => splash?.remove(), FADE_MS);
}

setTimeout(hideSplash, SPLASH_MAX_MS);
window.addEventListener('load', hideSplash);
export const splash = { hide: hideSplash, minMs: SPLASH_MIN_MS, maxMs: SPLASH_MAX_MS };
window.BexaroSplash = splash;
