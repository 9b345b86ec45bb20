/** What the page contains or needs that others made. The build, its licence file and the pages about the app read it. */

/**
 * The oldest system web view that the build is made for, by its Chromium version. What it lacks has a stand-in in
 * `boot/stand-ins.ts`; a style that it doesn't know needs a simpler one before it, or `@supports not`.
 */
export const OLDEST_WEB_VIEW = 91;

/** Packages whose code, pictures or letters the page holds. Each asks that its licence goes along. */
export const SHIPPED = [
  { name: 'lit-html', licence: 'BSD-3-Clause' },
  { name: 'lucide', licence: 'ISC' },
  { name: '@fontsource/ibm-plex-sans-arabic', licence: 'OFL-1.1' },
];
