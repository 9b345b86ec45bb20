import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, phone, STORED_AT, send } from './app';

const CUT_OFF = '{"version":3,"conv';

test.each([
  ['a state that was cut off', { [STORED_AT]: CUT_OFF }],
  ['a missing state', { [STORED_AT]: '' }],
  ['a cut-off state with a broken backup', { [STORED_AT]: CUT_OFF, [`${STORED_AT}.bak`]: 'null' }],
])('the conversation comes back after %s', async (_, broken) => {
  const app = await openApp(await phone({ seenLogin: true }));
  await send(app, 'ترجمة');
  await expect(app.getByRole('log')).toContainText('Bonjour');
  await write(app, broken);
  await app.reload();
  await expect(app.getByRole('log')).toContainText('Bonjour');
  expect(await read(app, `${STORED_AT}.corrupt`)).toBe(broken[STORED_AT] || null);
});

function write(app: Page, texts: Record<string, string>): Promise<void> {
  return app.evaluate((entries) => {
    for (const [key, text] of entries) localStorage.setItem(key, text);
  }, Object.entries(texts));
}

function read(app: Page, key: string): Promise<string | null> {
  return app.evaluate((name) => localStorage.getItem(name), key);
}
