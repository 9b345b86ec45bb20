import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright';
import { startLocal } from '../local/server';
import { answerTaps, bareMarkup } from './bare-page';
import { installProbe, measured } from './stopwatch';
import { EMPTY_CHAT, LONG_CHAT, storedState } from './stored-state';
import { countElements, timeTaps } from './years-of-use';

/** Each measure with the ratio of the app's time to the bare page's that it allows. */
const measures = {
  start: { title: 'Page start to the first usable screen', allowed: 2 },
  open: { title: 'Opening 5,000 messages to the newest on screen', allowed: 1 },
  send: { title: 'Tap on send to the message on screen', allowed: 1.2 },
  press: { title: 'Key press to the next frame', allowed: 1.2 },
  save: { title: 'Saving a state of 2 MB', allowed: 1.2 },
};
type Measure = keyof typeof measures;

/** What people feel as at once. */
const TAP_ALLOWED_MS = 100;
/** What the page draws once and for all is there after the first round. */
const ELEMENTS_ALLOWED = 1.1;

const ROUNDS = 15;
/** Within this time everything that follows a tap is done: slides, answers, writes. */
const SETTLE_MS = 300;
/** Under this key every installed app finds its state. */
const STORED_AT = 'bexaro.vorla.v2';
const BARE_PAGE = 'dist/app/bare.html';

/** Prints the table, and tells whether every measure keeps to its ratio. */
export async function bench(): Promise<boolean> {
  const folder = mkdtempSync(join(tmpdir(), 'bexaro-'));
  const server = await startLocal({ port: 0, data: join(folder, 'platform.json') });
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM_PATH });
  try {
    const app = await openPage(browser, 'app', server.url, storedState());
    await app.evaluate(drawDrawer);
    await app.waitForTimeout(SETTLE_MS);
    writeFileSync(BARE_PAGE, await app.evaluate(bareMarkup));
    const bare = await openPage(browser, 'bare', new URL('bare.html', server.url).href);
    const starts = await measureStarts({ app, bare });
    const isSwift = report(new Map([...starts, ...(await measureUse(browser, { app, bare }))]));
    const isLight = reportYears(await timeTaps(browser, app), await countElements(browser, folder));
    return isSwift && isLight;
  } finally {
    await Promise.all([browser.close(), server.close()]);
    rmSync(folder, { recursive: true });
    rmSync(BARE_PAGE, { force: true });
  }
}

async function openPage(browser: Browser, name: string, address: string, stored?: string): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 360, height: 740 } });
  const page = await context.newPage();
  if (stored) {
    await page.goto(new URL('/local/', address).href);
    await page.evaluate(([key, text]) => localStorage.setItem(key, text), [STORED_AT, stored] as const);
  }
  await page.addInitScript(installProbe, name);
  await page.goto(address);
  await page.evaluate(() => probe.started);
  return page;
}

/** The drawer's entries are drawn when it first opens, and the bare page has to have them too. */
function drawDrawer(): void {
  document.getElementById('menuBtn')?.click();
  document.getElementById('drawerScrim')?.click();
}

/*
 * Both pages go through the same rounds by turns, so that whatever else the machine does disturbs them alike.
 */

interface Pages {
  app: Page;
  bare: Page;
}

async function measureStarts(pages: Pages): Promise<Map<string, number[]>> {
  const times = new Map<string, number[]>();
  for (let round = 0; round < ROUNDS; round++) {
    for (const [name, page] of Object.entries(pages)) {
      await page.reload();
      const time = await page.evaluate(() => probe.started);
      times.set(`${name} start`, [...(times.get(`${name} start`) ?? []), time]);
    }
  }
  return times;
}

async function measureUse(browser: Browser, { app, bare }: Pages): Promise<Map<string, number[]>> {
  await app.locator('#splash').waitFor({ state: 'detached' });
  await app.evaluate(() => {
    // The answer comes after the measured frame, and no other program works on it.
    window.BexaroModel = { sendChat: () => new Promise((answer) => setTimeout(answer, 100, { text: 'حسنًا' })) };
  });
  const store = await app.evaluateHandle(() => window.BexaroStore);
  // Both save the same: the app has completed the state that it found.
  const stored = await app.evaluate((key) => localStorage.getItem(key) ?? '', STORED_AT);
  const plain = await bare.evaluateHandle(answerTaps, { stored, emptyChat: EMPTY_CHAT });
  return measured(browser, async () => {
    for (let round = 0; round < ROUNDS; round++) {
      for (const page of [app, bare]) await chat(page);
      await store.evaluate(({ state, save }) => {
        state.userName = String(performance.now());
        probe.measure = 'save';
        probe.run(save);
        probe.measure = '';
      });
      await plain.evaluate(({ save }) => {
        probe.measure = 'save';
        probe.run(save);
        probe.measure = '';
      });
    }
  });
}

/** Opens the long conversation from an empty one, writes three messages and begins the next. */
async function chat(page: Page): Promise<void> {
  const field = page.locator('#composerInput');
  for (const title of [EMPTY_CHAT, LONG_CHAT]) {
    await page.locator('#menuBtn').click();
    await page.waitForTimeout(SETTLE_MS);
    await follow(page, title === LONG_CHAT ? 'open' : '', () =>
      page.locator('.drawer-item', { hasText: title }).click(),
    );
  }
  for (const text of ['صباح الخير', 'What is on today?', 'شكرًا']) {
    await field.fill(text);
    await follow(page, 'send', () => page.locator('#sendBtn').click());
  }
  await follow(page, 'press', () => field.press('a'));
}

async function follow(page: Page, measure: Measure | '', event: () => Promise<void>): Promise<void> {
  await page.evaluate((name) => Object.assign(probe, { measure: name }), measure);
  await event();
  await page.evaluate(async () => {
    await probe.shown;
    probe.measure = '';
  });
  await page.waitForTimeout(SETTLE_MS);
}

function report(times: Map<string, number[]>): boolean {
  const rows = Object.entries(measures).map(([measure, { title, allowed }]) => {
    const app = typical(times.get(`app ${measure}`));
    const bare = typical(times.get(`bare ${measure}`));
    return { title, app, bare, ratio: app / bare, allowed };
  });
  const ms = (time: number) => `${time.toFixed(1)} ms`;
  console.table(
    Object.fromEntries(
      rows.map(({ title, app, bare, ratio, allowed }) => [
        title,
        { app: ms(app), 'bare page': ms(bare), ratio: Number(ratio.toFixed(2)), allowed },
      ]),
    ),
  );
  return rows.every(({ ratio, allowed }) => ratio <= allowed);
}

function reportYears(taps: Map<string, number[]>, [first, last]: [number, number]): boolean {
  const [slowest = '', ms = Number.NaN] =
    [...taps].map(([name, times]) => [name, typical(times)] as const).sort((a, b) => b[1] - a[1])[0] ?? [];
  const growth = last / first;
  console.table({
    [`Slowest tap on a cheap phone (${slowest.replace('app ', '')})`]: {
      measured: `${ms.toFixed(0)} ms`,
      allowed: `${TAP_ALLOWED_MS} ms`,
    },
    'Elements after three rounds through all places, against one': {
      measured: Number(growth.toFixed(2)),
      allowed: ELEMENTS_ALLOWED,
    },
  });
  return ms <= TAP_ALLOWED_MS && growth <= ELEMENTS_ALLOWED;
}

/** The lower quartile: a disturbance only ever adds time. */
function typical(times: number[] = []): number {
  return times.toSorted((a, b) => a - b)[Math.floor(times.length / 4)] ?? Number.NaN;
}
