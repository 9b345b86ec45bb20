const SHOWN = /^(?:(?:image|audio|video)\/[\w.+-]+|application\/pdf|text\/plain)(?:;|$)/i;

/**
 * Whether a browser only shows a file of this type. What it could run instead (a web page, a drawing with scripts) would
 * run as a part of this app, and read all that the app keeps.
 */
export function isHarmlessInBrowser(type: string): boolean {
  return SHOWN.test(type) && !/xml/i.test(type);
}
