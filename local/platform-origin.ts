/**
 * Falls back to the page's own origin while no platform address is set.
 */
export function platformOrigin(): string {
  return window.BexaroPlatform?.PLATFORM_BASE_URL ?? location.origin;
}
