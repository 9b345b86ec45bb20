import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium, type Page } from 'playwright';
import { expect as patientExpect } from 'playwright/test';
import { afterAll, afterEach } from 'vitest';
import type { Behaviour, Release } from '../local/platform/switches';
import { startLocal } from '../local/server';
import type { AppState } from '../src/store/app-state';
import { chromiumPath } from '../tools/chromium.mjs';
import { becomeOld } from './old-web-view';

/*
 * The built app as its tests meet it. Each test file has a browser and a platform of its own. Every error that a page
 * reports fails the test, but for the requests that the platform refuses.
 */

/** Under this key every installed app finds its state. */
export const STORED_AT = 'bexaro.vorla.v2';

/** The splash covers the page until then. */
const SPLASH_MS = 3600;
const PATIENCE_MS = 15_000;

export const expect = patientExpect.configure({ timeout: PATIENCE_MS });

/** The test that has a language model behind the platform sets it before all this runs. */
const { MODEL_URL } = process.env;

const folder = mkdtempSync(join(tmpdir(), 'bexaro-'));
/** The sound file that the microphone hears, each time from its start; a test that speaks writes it. */
export const SPOKEN = join(folder, 'spoken.wav');
const [browser, server] = await Promise.all([
  chromium.launch({
    executablePath: chromiumPath(),
    // Without it the browser gives a file no Arabic name.
    env: { ...process.env, LC_ALL: 'C.UTF-8' },
    args: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      // Once: whoever listens on hears silence.
      `--use-file-for-fake-audio-capture=${SPOKEN}%noloop`,
    ],
  }),
  startLocal({ port: 0, data: join(folder, 'platform.json'), model: MODEL_URL ? { url: MODEL_URL } : undefined }),
]);
/** Where the app is served. */
export const address = server.url;
const switches = new URL('/local/switch', server.url).href;

/** What the pages of the running test reported; a test that breaks something takes its errors out. */
export const errors: string[] = [];

afterEach(async () => {
  await Promise.all(browser.contexts().map((phone) => phone.close()));
  await platformIs('normal');
  expect(errors.splice(0)).toEqual([]);
});

afterAll(async () => {
  await Promise.all([browser.close(), server.close()]);
  rmSync(folder, { recursive: true });
});

/** A phone on which the app was used before, or a new one. The tests name their days in its time zone. */
export async function phone(stored?: Partial<AppState>, timezoneId = 'UTC'): Promise<BrowserContext> {
  const localStorage = stored ? [{ name: STORED_AT, value: JSON.stringify({ tourSeenLocal: true, ...stored }) }] : [];
  const context = await browser.newContext({
    baseURL: server.url,
    viewport: { width: 360, height: 740 },
    reducedMotion: 'reduce',
    timezoneId,
    storageState: { cookies: [], origins: [{ origin: new URL(server.url).origin, localStorage }] },
  });
  context.setDefaultTimeout(PATIENCE_MS);
  context.on('weberror', (error) => errors.push(String(error.error())));
  context.on('console', (message) => {
    const text = `${message.text()} ${message.location().url}`;
    const refused = /^(Failed to load resource|Access to fetch).*(\/api\/|ERR_INTERNET_DISCONNECTED)/.test(text);
    if (message.type() === 'error' && !refused) errors.push(text);
  });
  await context.clock.install();
  await context.addInitScript(becomeOld);
  return context;
}

/** The phone of somebody with an account, who is signed in. */
export async function signedInPhone() {
  const email = `${randomUUID()}@example.com`;
  const user = await phone({ seenLogin: true, role: 'user', userName: 'Salma', userEmail: email });
  const account = { name: 'Salma', email, password: 'a good password', businessName: 'Bakery' };
  expect(await user.request.post('/api/auth/register', { data: account })).toBeOK();
  return { phone: user, email };
}

/** Without a mailbox nobody is asked to sign a mail. */
export async function linkMailbox(on: BrowserContext): Promise<void> {
  expect(await on.request.post('/api/google/connect', { data: { need: 'gmail.send' } })).toBeOK();
}

/** Opens the app and lets the splash pass. */
export async function openApp(on: BrowserContext): Promise<Page> {
  const app = await on.newPage();
  await app.goto('');
  await app.clock.runFor(SPLASH_MS);
  return app;
}

/** Somebody takes up the phone, or puts it away. */
export async function look(app: Page, how: 'at it' | 'away'): Promise<void> {
  await app.evaluate((isAway) => {
    Object.defineProperty(document, 'hidden', { value: isAway, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, how === 'away');
}

/** Changes how the platform answers from now on. */
export async function platformIs(
  mode: Behaviour['mode'],
  more: Partial<Behaviour> & { release?: Release; heard?: string; browser?: 'active' } = {},
): Promise<void> {
  const headers = { 'Content-Type': 'application/json' };
  await fetch(switches, { method: 'POST', headers, body: JSON.stringify({ mode, ...more }) });
}

/** How many turns the assistant has run for an account. */
export async function turnsOf(email: string): Promise<number> {
  const { turns } = await (await fetch(switches)).json();
  return turns[email] ?? 0;
}

/** Opens an entry of the drawer. */
export async function goTo(app: Page, entry: string): Promise<void> {
  await app.locator('#menuBtn').click();
  await app.locator('#drawer').getByRole('button', { name: entry }).first().click();
}

/** Opens a form of a room that has several, known by the id of its button. */
export async function openForm(app: Page, button: string): Promise<void> {
  await app.locator(`#${button}FormOpen`).click();
}

export async function send(app: Page, text: string): Promise<void> {
  await app.getByRole('textbox', { name: 'رسالة' }).fill(text);
  await app.getByRole('button', { name: 'إرسال', exact: true }).click();
}
