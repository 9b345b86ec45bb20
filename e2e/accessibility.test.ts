import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type axe from 'axe-core';
import { chromium, type Page } from 'playwright';
import { afterAll, expect, test } from 'vitest';
import { chromiumPath } from '../tools/chromium.mjs';
import { type Look, serveSources, visitEveryPlace } from './every-place';

const data = mkdtempSync(join(tmpdir(), 'bexaro-'));
const [server, browser] = await Promise.all([
  serveSources(join(data, 'platform.json')),
  chromium.launch({ executablePath: chromiumPath() }),
]);

afterAll(async () => {
  await Promise.all([browser.close(), server.close()]);
  rmSync(data, { recursive: true });
});

test.concurrent.each<Look>([
  { lang: 'ar', theme: 'dark', full: true },
  { lang: 'ar', theme: 'light', full: false },
  { lang: 'en', theme: 'dark', full: false },
  { lang: 'en', theme: 'light', full: true },
])('everybody can use every screen and room: $lang, $theme, full: $full', async (look) => {
  const faults: string[] = [];
  await visitEveryPlace(browser, server.url, look, async (app, place) => {
    for (const fault of await faultsOf(app)) faults.push(`${place}: ${fault}`);
  });
  expect(faults).toEqual([]);
});

async function faultsOf(app: Page): Promise<string[]> {
  if (!(await app.evaluate(() => 'axe' in window))) {
    await app.addScriptTag({ path: 'node_modules/axe-core/axe.min.js' });
  }
  const { violations } = await app.evaluate(() => (window as unknown as { axe: typeof axe }).axe.run());
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id} at ${html.slice(0, 160)}`));
}
