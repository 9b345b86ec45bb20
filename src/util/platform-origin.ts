/** The online platform's origin, without a trailing slash. */
export const PLATFORM_ORIGIN = __PLATFORM_ORIGIN__ || location.origin;
