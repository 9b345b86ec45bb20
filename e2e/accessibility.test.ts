/*
 * Walks through the places of the app in a real browser and gathers what would keep somebody from
 * using them. One pair of tests looks for accessibility violations, for buttons that share a name
 * and, in English, for Arabic texts; the other looks for overflow and overlap at a width of 320.
 * Each place has its forms opened first, so that their content is checked too. Faults are
 * collected with the name of their place and compared at the end, so one run shows them all.
 */
import type axe from 'axe-core';
import type { Page } from 'playwright';
import { afterAll, expect, test } from 'vitest';
import { arabicTexts } from './arabic-texts';
import { type Look, startHouse, visitEveryPlace } from './every-place';

/** There are many places, and the other tests run beside these. */
const PATIENCE_MS = 180_000;

/**
 * All tests share this house and its browser, so it closes only after the last of them.
 */
const house = await startHouse();
afterAll(house.close);

test.concurrent.each<Look>([
  { lang: 'ar', theme: 'dark', full: true },
  { lang: 'en', theme: 'light', full: true },
])('everybody can use every screen and room: $lang, $theme', { timeout: PATIENCE_MS }, async (look) => {
  const faults: string[] = [];
  await visitEveryPlace(house.browser, house.url, look, async (app, place) => {
    await openForms(app);
    const found = [...(await faultsOf(app)), ...(await app.evaluate(namesakes))];
    // Also who reads no Arabic.
    if (look.lang === 'en') found.push(...(await arabicTexts(app, place)));
    for (const fault of found) faults.push(`${place}: ${fault}`);
  });
  expect(faults).toEqual([]);
});

test.concurrent.each<Look>([
  { lang: 'ar', theme: 'dark', full: true, width: 320, text: 150 },
  { lang: 'en', theme: 'light', full: true, width: 320 },
])('on a narrow phone nothing is cut off or covered: $lang', { timeout: PATIENCE_MS }, async (look) => {
  const faults: string[] = [];
  await visitEveryPlace(house.browser, house.url, look, async (app, place) => {
    await openForms(app);
    for (const fault of await app.evaluate(crowding)) faults.push(`${place}: ${fault}`);
  });
  expect(faults).toEqual([]);
});

/** The forms of a full place open one by one. */
async function openForms(app: Page): Promise<void> {
  // The list is fixed when it is queried, so openers that appear through a click are not clicked
  // themselves.
  await app.evaluate(() => {
    for (const opener of document.querySelectorAll<HTMLElement>('.opener')) opener.click();
  });
}

/** What runs over its side or lies on another part of the top row, and whether the page itself can be pushed up. */
function crowding(): string[] {
  // Playwright sends the function to the page as source text, so it can use nothing from this
  // module.
  const { scrollHeight, clientHeight } = document.documentElement;
  const scrolling = [...document.querySelectorAll('.screen.active, #homeScroll, #drawerBody, .modal, #callScreen')];
  // One pixel is left for rounding: with a client width of 320, a scroll width of 321 passes and
  // 322 is a fault.
  const tooWide = scrolling.filter((part) => part.scrollWidth > part.clientWidth + 1);
  // The parts of `#screenHead` stand in for it, because the container would overlap its own
  // children. Parts without width are not shown.
  const boxes = [...document.querySelectorAll('#topRow > :not(#screenHead), #screenHead > *')]
    .map((part) => ({ part, box: part.getBoundingClientRect() }))
    .filter(({ box }) => box.width > 0);
  // Each pair is compared once, and the earlier part is the one reported. Both overlaps must
  // exceed a pixel: boxes from 100 to 140 and from 138 to 180 share 2 px across, which counts only
  // if they also meet in height.
  const covered = boxes.filter(({ box }, place) =>
    boxes
      .slice(place + 1)
      .some(
        ({ box: other }) =>
          Math.min(box.right, other.right) - Math.max(box.left, other.left) > 1 &&
          Math.min(box.bottom, other.bottom) - Math.max(box.top, other.top) > 1,
      ),
  );
  return [
    ...tooWide.map((part) => `${part.id || part.className} is ${part.scrollWidth - part.clientWidth} px too wide`),
    ...covered.map(({ part }) => `${part.id || part.className} is covered`),
    ...(scrollHeight > clientHeight ? [`the page is ${scrollHeight - clientHeight} px too high`] : []),
  ];
}

/** Buttons of different rows and cards that have one name, so that nobody hears what each of them is for. */
function namesakes(): string[] {
  // Maps each button's name to the titles of the rows it stands in. "Delete" in the rows "Milk"
  // and "Bread" has two titles and is a fault; rows with equal titles count as one.
  const titles = new Map<string, Set<string>>();
  const spoken = (text: string | null | undefined) => (text ?? '').replace(/\s+/g, ' ').trim();
  for (const button of document.querySelectorAll<HTMLElement>('.screen.active :is(li, article) button:enabled')) {
    if (!button.checkVisibility() || button.closest('#chatLog, [inert]')) continue;
    // The label of the surrounding group is part of the name, so equal buttons in differently
    // labelled groups stay apart.
    const group = button.closest('[role=group]')?.ariaLabel ?? '';
    const name = spoken(`${group} ${button.ariaLabel ?? button.textContent}`);
    const title = spoken(button.closest('li, article')?.querySelector('b, h2')?.textContent);
    titles.set(name, (titles.get(name) ?? new Set()).add(title));
  }
  return [...titles].filter(([, { size }]) => size > 1).map(([name, { size }]) => `${size} rows have a “${name}”`);
}

async function faultsOf(app: Page): Promise<string[]> {
  // The script stays in the page until it loads anew, so it is added only where it is missing.
  if (!(await app.evaluate(() => 'axe' in window))) {
    await app.addScriptTag({ path: 'node_modules/axe-core/axe.min.js' });
  }
  const { violations } = await app.evaluate(() =>
    (window as unknown as { axe: typeof axe }).axe.run({ resultTypes: ['violations'] }),
  );
  // A rule broken by three elements gives three faults, each with the start of its element's
  // markup.
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id} at ${html.slice(0, 160)}`));
}
