import type { Route } from 'playwright';
import { afterAll, expect, test } from 'vitest';
import { startHouse, visitEveryPlace } from './every-place';

/* Whatever the platform leaves out of an answer, each place shows the rest, and speaks to people. */

const house = await startHouse();
afterAll(house.close);

const ANSWERS = /\/api\/(?!auth\/)/;
const WORDS_OF_ENGINEERS = /.{0,30}\b(?:undefined|null|NaN|Cannot read|\[object)\b.{0,30}/g;

test.concurrent.each([
  ['lists', (value: unknown) => (Array.isArray(value) ? null : value)],
  ['texts', (value: unknown) => (typeof value === 'string' ? null : value)],
  ['numbers', (value: unknown) => (typeof value === 'number' ? undefined : value)],
])('answers without their %s blank no place', { timeout: 240_000 }, async (_, hole) => {
  const faults: string[] = [];
  const fill = async (route: Route) => {
    const response = await route.fetch();
    const json = withHoles(await response.json().catch(() => null), hole);
    await route.fulfill({ response, json });
  };
  const look = { lang: 'ar', theme: 'light', full: true } as const;
  await visitEveryPlace(house.browser, house.url, look, async (app, place) => {
    if (place === 'home') {
      app.on('pageerror', (error) => faults.push(`${place}: ${error}`));
      app.on('console', (line) => line.text().includes('TypeError') && faults.push(line.text()));
      await app.route(ANSWERS, (route) => fill(route).catch(() => {}));
    }
    const shown = await app.locator('.screen.active, #dockPanel').allInnerTexts();
    faults.push(...(shown.join('\n').match(WORDS_OF_ENGINEERS) ?? []).map((words) => `${place}: ${words}`));
  });
  expect(faults).toEqual([]);
});

/** The answer itself and the names of its records stay. */
function withHoles(value: unknown, hole: (value: unknown) => unknown, depth = 0): unknown {
  if (Array.isArray(value)) return value.map((entry) => withHoles(entry, hole, depth + 1));
  if (typeof value !== 'object' || value === null) return value;
  const fields = Object.entries(value).map(([name, held]) => {
    const bent = name === 'id' || (depth === 0 && !Array.isArray(held)) ? held : hole(held);
    return [name, withHoles(bent, hole, depth + 1)];
  });
  return Object.fromEntries(fields);
}
