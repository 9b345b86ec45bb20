import { mkdtempSync, readlinkSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium, type Page } from 'playwright';
import { afterEach, beforeEach, test } from 'vitest';
import { storedState } from '../bench/stored-state';
import { chromiumPath } from '../tools/chromium.mjs';
import { address, expect, STORED_AT, send } from './app';

/*
 * A phone that ends the app without asking: a browser with a profile on disk, which is killed.
 */

let profile: string;
let phone: BrowserContext;

beforeEach(async () => {
  profile = mkdtempSync(join(tmpdir(), 'bexaro-'));
  phone = await start();
});

afterEach(async () => {
  await phone.close();
  rmSync(profile, { recursive: true });
});

test('every message is there again after the phone ended the app', async () => {
  // The longer the history, the later the device writes it down.
  const app = await openWith(storedState());
  const texts = Array.from({ length: 12 }, (_, place) => `رسالة رقم ${place + 1}.`);
  for (const text of texts) {
    await send(app, text);
    await expect(app.getByRole('log')).toContainText(text);
  }
  // As long as it takes to put the phone away.
  await app.waitForTimeout(300);
  await endApp();

  const log = (await open(await phone.newPage())).getByRole('log');
  for (const text of texts) await expect(log).toContainText(text);
});

test('a half-written message is there again, and once it was sent it does not come back', async () => {
  const composer = (app: Page) => app.getByRole('textbox', { name: 'رسالة' });
  const app = await openWith(JSON.stringify({ seenLogin: true, tourSeenLocal: true }));
  await composer(app).pressSequentially('عزيزتي رنا، موعدنا');
  // The keys have to rest for a second.
  await app.waitForTimeout(1300);
  await endApp();

  const again = await open(await phone.newPage());
  await expect(composer(again)).toHaveValue('عزيزتي رنا، موعدنا');
  await again.getByRole('button', { name: 'إرسال', exact: true }).click();
  await expect(again.getByRole('log')).toContainText('أنا المساعد المحلي');
  await again.waitForTimeout(300);
  await endApp();

  const last = await open(await phone.newPage());
  await expect(last.getByRole('log').getByText('عزيزتي رنا، موعدنا')).toHaveCount(1);
  await expect(composer(last)).toHaveValue('');
});

async function start(): Promise<BrowserContext> {
  return chromium.launchPersistentContext(profile, {
    executablePath: chromiumPath(),
    viewport: { width: 360, height: 740 },
    reducedMotion: 'reduce',
  });
}

async function openWith(stored: string): Promise<Page> {
  const app = await phone.newPage();
  await app.goto(new URL('/local/', address).href);
  await app.evaluate(([key, text]) => localStorage.setItem(key, text), [STORED_AT, stored] as const);
  return open(app);
}

async function open(app: Page): Promise<Page> {
  await app.goto(address);
  await expect(app.locator('#splash')).toHaveCount(0);
  return app;
}

async function endApp(): Promise<void> {
  const ended = new Promise((resolve) => phone.once('close', resolve));
  // The browser marks its profile with its host's name and its own process id.
  const pid = readlinkSync(join(profile, 'SingletonLock')).split('-').at(-1);
  process.kill(Number(pid), 'SIGKILL');
  await ended;
  phone = await start();
}
