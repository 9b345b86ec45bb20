import { expect, test } from 'vitest';
import { isHarmlessInBrowser } from './media-type';

test.each([
  ['image/png', true],
  ['audio/mpeg', true],
  ['video/mp4', true],
  ['application/pdf', true],
  ['text/plain;charset=utf-8', true],
  ['text/html', false],
  ['image/svg+xml', false],
  ['IMAGE/SVG+XML', false],
  ['application/xhtml+xml', false],
  ['text/xml', false],
  ['text/plainer', false],
  ['', false],
])('a file of the type "%s" opens in the browser: %s', (type, opens) => {
  expect(isHarmlessInBrowser(type)).toBe(opens);
});
