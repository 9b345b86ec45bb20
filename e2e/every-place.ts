import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright';
import { createServer } from 'vite';
import type { Lang, Theme } from '../src/store/app-state';
import { chromiumPath } from '../tools/chromium.mjs';
import { usedAccount, usedExperts, usedPhone, usedTickets } from './used-phone';

/*
 * Every screen, room and panel of the app, as the code itself lists them, so that a new one is looked at without a word
 * here. The sources are served as they are: a build would hide its modules, and with them the rooms that only a custom
 * button or a reply opens.
 */

export interface Look {
  lang: Lang;
  theme: Theme;
  /** Whether the account holds anything yet. */
  full: boolean;
  width?: number;
  height?: number;
  /** The text size, in percent. */
  text?: number;
  /** Whether fingers reach the page, as on a phone. */
  touch?: boolean;
}

/** The splash covers the page until then. */
const SPLASH_MS = 3600;
/** What a screen reads from the local platform has come by then. */
const SETTLED_MS = 150;

export async function serveSources(data: string) {
  // Vite would otherwise list every import of the sources that has no file extension.
  Object.assign(process.env, { LOCAL_DATA: data, VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true' });
  const server = await createServer({
    logLevel: 'error',
    server: { port: 0, host: 'localhost', hmr: false, watch: null },
  });
  await server.listen();
  const url = server.resolvedUrls?.local[0];
  if (!url) throw new Error('The server has no address');
  return { url: `${url}app/`, close: () => server.close() };
}

/** The app from its sources, with a platform and a browser of its own. */
export async function startHouse() {
  const data = mkdtempSync(join(tmpdir(), 'bexaro-'));
  const [server, browser] = await Promise.all([
    serveSources(join(data, 'platform.json')),
    chromium.launch({ executablePath: chromiumPath() }),
  ]);
  return {
    browser,
    url: server.url,
    async close() {
      await Promise.all([browser.close(), server.close()]);
      rmSync(data, { recursive: true });
    },
  };
}

/** Is shown each place, and can open it again after changing something there. */
type Visit = (app: Page, place: string, openAgain: () => Promise<unknown>) => Promise<void>;

/**
 * Opens one place after the other and shows each to the visitor, and at last the access menu, a call, the drawer, a
 * dialog and the sign-in screen.
 */
export async function visitEveryPlace(browser: Browser, address: string, look: Look, visit: Visit): Promise<void> {
  const app = await openApp(browser, address, look);
  await visitPlaces(app, visit);
  await showEach(app, visit, [
    { place: 'access menu', open: `house.showScreen('home'); accessBtn.click()` },
    // Without a microphone: nothing is under way behind the screen.
    { place: 'call', open: 'BexaroModel.startCall = () => {}; BexaroBridge.openCall()' },
    { place: 'drawer', open: 'menuBtn.click()' },
    { place: 'dialog', open: 'menuBtn.click(); langBtn.click()' },
  ]);
  await app.context().clearCookies();
  await showEach(app, visit, [{ place: 'login', open: `BexaroBridge.setRole('guest'); house.showScreen('login')` }]);
  await app.context().close();
}

/** Opens one screen, room, panel and mode after the other. */
export async function visitPlaces(app: Page, visit: Visit = async () => {}): Promise<void> {
  const names = (table: string) => app.evaluate<string[]>(`Object.keys(house.${table})`);
  // The room screen is nothing without its room, and who is signed in does not stay on the sign-in screen.
  const screens = (await names('screens')).filter((name) => name !== 'room' && name !== 'login');
  const places = [
    ...screens.map((name) => ({ place: name, open: `house.showScreen('${name}')` })),
    ...(await names('rooms')).map((name) => ({ place: `room ${name}`, open: `house.openRoom('${name}')` })),
    ...(await names('panels')).map((name) => ({
      place: `panel ${name}`,
      open: `house.showScreen('home'); house.setDock('${name}')`,
    })),
    ...(await names('MODES_KEY')).map((name) => ({
      place: `mode ${name}`,
      open: `house.revealHomeBlock(['modesBar']); house.setUserMode('${name}')`,
    })),
    // The room draws itself right after this.
    ...["showDetail('t1')", 'showNew()', "showPage('privacy')"].map((show) => ({
      place: `support ${show}`,
      open: `house.openRoom('support'); BexaroSupport.${show}`,
    })),
  ];
  await showEach(app, visit, places);
}

async function showEach(app: Page, visit: Visit, places: { place: string; open: string }[]): Promise<void> {
  for (const { place, open } of places) {
    const openPlace = () => app.evaluate(`${CLOSE_LAYERS}; ${open}`);
    await openPlace();
    await app.waitForTimeout(SETTLED_MS);
    await visit(app, place, openPlace);
  }
}

/** Escape closes what lies on top of the page, one layer after the other. */
const CLOSE_LAYERS = `for (let layer = 0; layer < 7; layer++)
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))`;

const HELD = ['shell/screens', 'shell/rooms', 'organiser/dock', 'organiser/home-blocks', 'home/modes/user-modes'];
/** Takes hold of the page's own modules. A text, since the function would be rewritten for Node. */
const HOLD_HOUSE = `Promise.all(${JSON.stringify(HELD)}.map((name) => import('/src/' + name + '.ts')))
  .then((modules) => { window.house = Object.assign({}, ...modules); })`;

export async function openApp(browser: Browser, address: string, look: Look) {
  const { lang, theme, full, width = 360, height = 740, text = 100, touch = false } = look;
  const email = `${lang}-${theme}-${full}-${width}-${text}@example.com`;
  const state = {
    version: 3,
    lang,
    theme,
    seenLogin: true,
    tourSeenLocal: true,
    role: 'user',
    userName: 'ليان الخطيب',
    userEmail: email,
    settings: { fontScale: text, micConsent: true },
    ...(full && usedPhone(email)),
  };
  const localStorage = [
    { name: 'bexaro.vorla.v2', value: JSON.stringify(state) },
    { name: 'bexaro.vorla.experts.v1', value: JSON.stringify(full ? usedExperts(email) : {}) },
    { name: 'bexaro.vorla.support.v1', value: JSON.stringify(full ? usedTickets(email) : {}) },
  ];
  const phone = await browser.newContext({
    baseURL: address,
    viewport: { width, height },
    reducedMotion: 'reduce',
    hasTouch: touch,
    isMobile: touch,
    storageState: { cookies: [], origins: [{ origin: new URL(address).origin, localStorage }] },
  });
  const account = { name: 'ليان الخطيب', email, password: 'a good password', businessName: 'مخبز' };
  await phone.request.post('/api/auth/register', { data: account });
  // The platform speaks the language of the account from the first record on.
  const settings = { kind: 'settings', op: 'upsert', clientId: 'settings', data: { lang, theme } };
  await phone.request.post('/api/vorla/sync/push', { data: { changes: [settings] } });
  for (const [method, path, data] of full ? usedAccount : []) await phone.request.fetch(path, { method, data });
  await phone.clock.install();
  const app = await phone.newPage();
  // The sources are a thousand files, and other pages load beside this one.
  await app.goto('', { timeout: 90_000 });
  await app.clock.runFor(SPLASH_MS);
  await app.evaluate(HOLD_HOUSE);
  return app;
}
