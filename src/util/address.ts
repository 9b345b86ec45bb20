import { isText } from './text';

/**
 * The address behind a text that came from outside, or nothing when it is no web address. Only a path joins the
 * origin; "//" begins another site's address.
 */
export function webAddress(value: unknown, origin: string): string | undefined {
  if (!isText(value)) return undefined;
  const isPath = value.startsWith('/') && !value.startsWith('//');
  try {
    const { href, protocol } = new URL(isPath ? `${origin}${value}` : value);
    return protocol === 'https:' || protocol === 'http:' ? href : undefined;
  } catch {
    return undefined;
  }
}
