import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, phone, STORED_AT, send } from './app';

test('a broken state is set aside, and its backup copy brings the conversation back', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await send(app, 'ترجمة');
  await expect(app.getByRole('log')).toContainText('Bonjour');
  await write(app, { [STORED_AT]: '{"version":3,"conv' });
  await app.reload();
  await expect(app.getByRole('log')).toContainText('Bonjour');
  expect(await read(app, `${STORED_AT}.corrupt`)).toBe('{"version":3,"conv');
});

test('when both copies are broken the app starts anew and keeps the text', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await write(app, { [STORED_AT]: '{"version":3,"conv', [`${STORED_AT}.bak`]: 'null' });
  await app.reload();
  await app.clock.runFor(4000);
  await app.getByRole('button', { name: 'المتابعة كضيف' }).click();
  await send(app, 'ترجمة');
  await expect(app.getByRole('log')).toContainText('Bonjour');
  expect(await read(app, `${STORED_AT}.corrupt`)).toBe('{"version":3,"conv');
});

function write(app: Page, texts: Record<string, string>): Promise<void> {
  return app.evaluate((entries) => {
    for (const [key, text] of entries) localStorage.setItem(key, text);
  }, Object.entries(texts));
}

function read(app: Page, key: string): Promise<string | null> {
  return app.evaluate((name) => localStorage.getItem(name), key);
}
