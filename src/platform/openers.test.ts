/*
 * Checks which addresses are opened and which are refused, with `window.open` replaced by a spy.
 * No host app takes part, so what is accepted goes to a browser tab.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { published } from './index';
import { PLATFORM_BASE_URL } from './transport';

/**
 * Taken off the object on purpose or not, they work without it, since none of them uses `this`.
 */
const { openExternal, openPlatformUrl, openExternalUrl } = published;

afterEach(() => {
  vi.restoreAllMocks();
});

// An undefined address stands for a refusal. ".example.com/" is refused because, joined to the
// platform's address, it would make a longer host name under another domain.
test.each<[name: string, open: () => unknown, address: string | undefined]>([
  ['the platform', openExternal, PLATFORM_BASE_URL],
  ['an update', () => openExternal('https://example.com/app.apk'), 'https://example.com/app.apk'],
  ['a page of the platform', () => openPlatformUrl('/login?forgot=1'), `${PLATFORM_BASE_URL}/login?forgot=1`],
  ['its first page', () => openPlatformUrl(''), `${PLATFORM_BASE_URL}/`],
  ['a news source', () => openExternalUrl(' https://example.com/a '), 'https://example.com/a'],
  ['another host behind the platform’s name', () => openPlatformUrl('.example.com/'), undefined],
  ['a script', () => openExternal('javascript:alert(1)'), undefined],
  ['a file', () => openExternalUrl('file:///etc/passwd'), undefined],
  ['two words', () => openExternalUrl('https://example.com/a b'), undefined],
  ['nothing', () => openExternalUrl('https://'), undefined],
])('opening %s', (_, open, address) => {
  const opening = vi.spyOn(window, 'open').mockReturnValue(null);
  expect(open()).toMatchObject(address ? { opened: true, via: 'browser-tab' } : { opened: false, reason: 'BAD_URL' });
  // A refused address must not reach the window at all, whatever the result says.
  expect(opening.mock.calls).toEqual(address ? [[address, '_blank', 'noopener']] : []);
});
