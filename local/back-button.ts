const TRAP = 'back-button';

/**
 * Makes the browser's Back button the device's: a press leaves an extra entry of the history, the app says whether it
 * used the press, and then the entry is entered again. A press that the app has no use for leaves the page.
 */
export function trapBackButton(): void {
  if (history.state !== TRAP) history.pushState(TRAP, '');
  window.addEventListener('popstate', ({ state }) => {
    if (state === TRAP) return;
    const used = window.BexaroBack?.handle();
    const firstOfTab = history.length === 2;
    if (used || firstOfTab) history.forward();
    else history.back();
  });
}
