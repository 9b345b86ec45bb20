/** The online platform's origin, without a trailing slash. */
export const PLATFORM_ORIGIN = __PLATFORM_ORIGIN__ || location.origin;

/** Where a web address leads, unless that is the platform. */
export function foreignHost(address: string): string | undefined {
  const { origin, host } = new URL(address);
  return origin === PLATFORM_ORIGIN ? undefined : host;
}
