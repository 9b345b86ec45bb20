/** How often the device has lost its network, and whether it still says so. */
let losses = 0;
let without = false;

window.addEventListener('offline', () => {
  losses++;
  without = true;
});
window.addEventListener('online', () => {
  without = false;
});

/**
 * Holds while an answer still tells whether the platform can be reached: one that was asked for before the network went
 * does not, until it is back. The device's own word decides nothing else, since it also speaks of no network where the
 * platform is near.
 */
export function networkMark(): () => boolean {
  const before = losses;
  return () => !without || losses === before;
}
