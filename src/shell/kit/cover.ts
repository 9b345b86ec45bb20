import { byId } from './page';

/** What lies over the page, and which of its parts each covers. */
const covers = new Map<string, Element[]>();

/** Keeps taps and the keyboard off the parts of the page that something covers; no parts when it is gone. */
export function cover(by: 'drawer' | 'avatar' | 'call' | 'menu', parts: Iterable<Element>): void {
  covers.set(by, [...parts]);
  const covered = new Set([...covers.values()].flat());
  for (const part of byId('page').children) (part as HTMLElement).inert = covered.has(part);
}
