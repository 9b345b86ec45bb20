import { join } from 'node:path';
import type { Browser, Page } from 'playwright';
import { openApp, serveSources, visitPlaces } from '../e2e/every-place';
import { measured } from './stopwatch';

/*
 * What years of use may not change, and no bare page can show: how soon a tap has its effect on a cheap phone, and that
 * the page lets go of the places that were left.
 */

/** A cheap phone computes so many times slower than the machine on which this runs. */
const SLOWDOWN = 4;
const ROUNDS = 7;
/** By then the app has written what the last tap changed, and rests. */
const REST_MS = 1200;

const taps = {
  drawer: '#menuBtn',
  settings: '#drawerLists .drawer-item',
  home: '[data-back]',
  panel: '[data-dock=goals]',
  chat: '[data-dock=chat]',
  send: '#sendBtn',
};

/** The milliseconds from each tap to the frame that answers it, by kind, in the app that holds 5,000 messages. */
export async function timeTaps(browser: Browser, app: Page): Promise<Map<string, number[]>> {
  const processor = await app.context().newCDPSession(app);
  await processor.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  const times = await measured(browser, async () => {
    for (let round = 0; round < ROUNDS; round++) {
      for (const [measure, button] of Object.entries(taps)) {
        if (measure === 'send') await app.locator('#composerInput').fill('صباح الخير');
        await app.waitForTimeout(REST_MS);
        await app.evaluate((name) => Object.assign(probe, { measure: name }), measure);
        await app.locator(button).first().click();
        await app.evaluate(() => probe.shown.then(() => Object.assign(probe, { measure: '' })));
      }
    }
  });
  await processor.detach();
  return times;
}

/** How many elements the page holds after one round through all its places, and after two more. */
export async function countElements(browser: Browser, folder: string): Promise<[first: number, last: number]> {
  const server = await serveSources(join(folder, 'places.json'));
  try {
    const app = await openApp(browser, server.url, { lang: 'ar', theme: 'dark', full: true });
    const memory = await app.context().newCDPSession(app);
    const round = async () => {
      await visitPlaces(app);
      await memory.send('HeapProfiler.collectGarbage');
      return (await memory.send('Memory.getDOMCounters')).nodes;
    };
    const first = await round();
    await round();
    return [first, await round()];
  } finally {
    await server.close();
  }
}
