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
  const app = await phone.newPage();
  await app.goto(new URL('/local/', address).href);
  await app.evaluate(([key, text]) => localStorage.setItem(key, text), [STORED_AT, storedState()] as const);
  await open(app);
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

async function start(): Promise<BrowserContext> {
  return chromium.launchPersistentContext(profile, {
    executablePath: chromiumPath(),
    viewport: { width: 360, height: 740 },
    reducedMotion: 'reduce',
  });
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
