import { expect, test } from 'vitest';
import { sha256Hex } from './sha256';

test.each([
  ['', 'e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855'],
  ['abc', 'ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad'],
  [
    'abcdbcdecdefdefgefghfghighijhijkijkljklmklmnlmnomnopnopq',
    '248d6a61d20638b8e5c026930c3e6039a33ce45964ff2167f6ecedd419db06c1',
  ],
  ['a'.repeat(1_000_000), 'cdc76e5c9914fb9281a1c7e284d73e67f1809a48a497200e046d39ccc7112cd0'],
  ['١٢٣٤', ''],
])('the published digest of "%.20s"', (text, digest) => {
  expect(sha256Hex(text)).toBe(digest);
});

test('messages of every length around a block’s end', async () => {
  for (let length = 54; length < 130; length++) {
    const text = '\u00ff'.repeat(length);
    const bytes = Uint8Array.from(text, (char) => char.charCodeAt(0));
    const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
    expect(sha256Hex(text)).toBe(Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join(''));
  }
});
