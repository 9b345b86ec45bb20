let left = false;

window.addEventListener('pagehide', () => {
  left = true;
});
window.addEventListener('pageshow', () => {
  left = false;
});

/**
 * Leaving the page breaks off what it has under way. That says nothing of the requests, so whoever made them hears of it
 * only if the page shows again.
 */
export async function unlessLeft(): Promise<void> {
  while (left) await new Promise((resolve) => window.addEventListener('pageshow', resolve, { once: true }));
}
