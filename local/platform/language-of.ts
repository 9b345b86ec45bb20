import type { Lang } from '../../src/store/app-state';

/** The language of what somebody wrote, where no request names it. */
export function languageOf(text: string): Lang {
  return /[\u0621-\u064a]/.test(text) ? 'ar' : 'en';
}
