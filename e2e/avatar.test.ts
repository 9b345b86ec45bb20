/*
 * Drives the avatar in a real browser and judges him by the clip that plays, the box he fills and
 * what is stored. The helpers build on each other: openMoving reloads the app with motion allowed,
 * and openForTouches then stops the page's clock, so a gesture lasts only as long as a test runs
 * that clock. Clips are checked by polling the file name that running gives, places by polling the
 * box of the stage. Touches go in through a CDP session, which can put down several fingers at
 * once.
 */
import { setTimeout as pause } from 'node:timers/promises';
import type { BrowserContext, Page } from 'playwright';
import { test } from 'vitest';
import signMap from '../public/signs/sign-map.json';
import { expect, openApp, phone, STORED_AT } from './app';

/** Most of the tests' phones want less motion; here it is what counts. */
async function openMoving(on: BrowserContext): Promise<Page> {
  const app = await openApp(on);
  await app.emulateMedia({ reducedMotion: 'no-preference' });
  // The page has to start anew with motion allowed, not merely be told of it later.
  await app.reload();
  await app.clock.runFor(3600);
  return app;
}

/** Lets time pass only where a test says so: what a touch means depends on how long it takes. */
async function openForTouches(on: BrowserContext): Promise<Page> {
  const app = await openMoving(on);
  // The clock can only be moved forward, and openMoving has already run it ahead, so the stop lies
  // a minute away.
  await app.clock.pauseAt(Date.now() + 60_000);
  return app;
}

/** The clip that runs, unless something lies over it. */
const running = (app: Page) =>
  app.evaluate(() => {
    const video = document.querySelector<HTMLVideoElement>('#avatarVideo');
    // Counts what else in the stage is not hidden. One such element makes the answer undefined, as
    // does a clip still at second 0, so a poll goes on waiting.
    const covers = document.querySelectorAll('#avatarStage > :not(#avatarVideo, [hidden])').length;
    const runs = video && !video.hidden && !video.paused && video.currentTime > 0;
    return runs && covers === 0 ? video.currentSrc.split('/').pop() : undefined;
  });

const ask = (app: Page, state: string) => app.evaluate((name) => window.BexaroAvatarUI?.setState(name), state);

test('he moves at a start for less than 150 kB, and of twenty quick states on a slow network shows the last', async () => {
  const user = await phone({ seenLogin: true });
  const app = await openMoving(user);
  await expect.poll(() => running(app)).toBe('bexaro-full-idle-keyed.mp4');
  // The reload in openMoving began a new list of resources, so only one start is summed.
  // encodedBodySize also counts what came from the cache, which transferSize would not.
  const loaded = await app.evaluate(() =>
    (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
      .filter(({ name }) => /\/(avatar|signs)\/|\/bexaro-/.test(name))
      .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0),
  );
  expect(loaded).toBeLessThan(150_000);

  await user.route(/\.(mp4|webm)$/, async (route) => {
    await pause(300);
    await route.continue();
  });
  // Five rounds of four states, about 30 ms apart, while each clip is held back for 300 ms:
  // several later states are asked for before the first clip can arrive. The last one asked for is
  // "speaking", which shows the making clip.
  for (let round = 0; round < 5; round++) {
    for (const state of ['working', 'waking', 'listening', 'speaking']) {
      await ask(app, state);
      await pause(30);
    }
  }
  await expect.poll(() => running(app)).toBe('bexaro-full-making.mp4');
  // The poll ends at the first match. A clip that was asked for earlier and arrives late could
  // still replace the right one, so he is looked at again after a second.
  await pause(1000);
  expect(await running(app)).toBe('bexaro-full-making.mp4');
});

test('a tap calls; dragged and enlarged he is found there after a restart', async () => {
  const app = await openForTouches(await phone({ seenLogin: true }));
  const face = app.locator('#avatarStage');
  const box = async () => (await face.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  const middle = async () => {
    const { x, y, width, height } = await box();
    return [x + width / 2, y + height / 2] as const;
  };
  await face.click();
  await expect(app.getByRole('dialog')).toBeVisible();
  await app.keyboard.press('Escape');

  await app.mouse.move(...(await middle()));
  await app.mouse.down();
  await app.mouse.move(120, 66, { steps: 4 });
  await app.mouse.up();
  await expect(app.getByRole('dialog')).toBeHidden();
  // He was held by his middle and let go at 120, 66. Half of 48 is 24, so his corner lies at 96,
  // 42.
  expect(await box()).toMatchObject({ x: 96, y: 42, width: 48, height: 48 });

  await app.mouse.move(...(await middle()));
  await app.mouse.down();
  // Only here does time pass between press and release, and that makes it a long press. During the
  // drag above the clock stood still.
  await app.clock.runFor(600);
  await app.mouse.up();
  const large = await box();
  expect([large.x >= 0, large.x + large.width <= 360, large.width > 300]).toEqual([true, true, true]);
  const stored = await app.evaluate((key) => JSON.parse(localStorage.getItem(key) ?? ''), STORED_AT);
  // The place kept is the one he was dragged to while small, not the corner of the enlarged box.
  // After the reload both values together must give the same large box.
  expect([stored.avatarSize, stored.avatarPos]).toEqual(['half', { x: 96, y: 42 }]);
  await app.reload();
  await app.clock.runFor(3600);
  expect(await box()).toEqual(large);
});

test('two fingers enlarge him alone, and two taps make him as large as before', async () => {
  const app = await openForTouches(await phone({ seenLogin: true, avatarSize: 'half' }));
  const fingers = await app.context().newCDPSession(app);
  // Each number is the x of one finger, all at height 150, and its index is the finger's id. No
  // numbers means that no finger is left on the glass.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: number[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints: places.map((x, id) => ({ x, y: 150, id })) });
  const width = async () => Math.round((await app.locator('#avatarStage').boundingBox())?.width ?? 0);
  const before = await width();
  await touch('touchStart', 150);
  await touch('touchStart', 150, 210);
  // The fingers go from 60 apart to 120 apart, so he has to become twice as wide.
  await touch('touchMove', 120, 240);
  await touch('touchEnd');
  await expect.poll(width).toBe(before * 2);
  // With the clock stopped, no page time lies between the taps, so they count as a pair.
  for (let tap = 0; tap < 2; tap++) {
    await touch('touchStart', 180);
    await touch('touchEnd');
  }
  await expect.poll(width).toBe(before);
  // Gives a call that waits to see whether a second tap follows the time to open its dialog.
  await app.clock.runFor(500);
  await expect(app.getByRole('dialog')).toBeHidden();
});

test('small again in Arabic, after a stroke, a drag or a pinch, he is where lines begin and no larger than before', async () => {
  const app = await openForTouches(await phone({ seenLogin: true, avatarSize: 'half' }));
  const fingers = await app.context().newCDPSession(app);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: [x: number, y: number][]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints: places.map(([x, y], id) => ({ x, y, id })) });
  const face = async () => {
    const { x = 0, y = 0, width = 0 } = (await app.locator('#avatarStage').boundingBox()) ?? {};
    return { x, y, width };
  };
  const resize = (size: string) => app.evaluate((wanted) => window.BexaroAvatarUI?.setSize(wanted), size);
  // On a screen 360 wide, 296 + 48 leaves 16 at the right edge, where Arabic lines begin.
  const corner = { x: 296, y: 8, width: 48 };
  await touch('touchStart', [180, 250]);
  // A stroke of 80 upwards in no page time makes him small. The other two cases ask for the small
  // size themselves, after a gesture at a larger one.
  for (const y of [230, 210, 190, 170]) await touch('touchMove', [180, y]);
  await touch('touchEnd');
  await expect.poll(face).toEqual(corner);

  await resize('full');
  await touch('touchStart', [150, 300]);
  await touch('touchStart', [150, 300], [210, 300]);
  await touch('touchMove', [100, 300], [260, 300]);
  await touch('touchEnd');
  await resize('small');
  await expect.poll(face).toEqual(corner);

  await resize('half');
  await touch('touchStart', [180, 100]);
  for (const y of [110, 130]) await touch('touchMove', [180, y]);
  await touch('touchEnd');
  await resize('small');
  await expect.poll(face).toEqual(corner);
});

test('he lies over nothing that is tapped: not after a slip, nor at half size, nor above the keyboard', async () => {
  const app = await openForTouches(await phone({ seenLogin: true }));
  const fingers = await app.context().newCDPSession(app);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: { x: number; y: number }[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints: places });
  const place = async () => {
    const { x, y } = (await app.locator('#avatarStage').boundingBox()) ?? { x: 0, y: 0 };
    return { x, y };
  };
  /** Too slow for a stroke, which would change his size. */
  const drag = async (x: number, y: number) => {
    const from = await place();
    await touch('touchStart', { x: from.x + 20, y: from.y + 20 });
    // Less than the 600 ms by which the long press above enlarges him.
    await app.clock.runFor(450);
    for (const part of [0.5, 1]) await touch('touchMove', { x: from.x + 20 + x * part, y: from.y + 20 + y * part });
    await touch('touchEnd');
  };
  const own = { x: 296, y: 8 };
  // 40 to the side is a slip: he goes back to his own corner.
  await drag(-40, 0);
  await expect.poll(place).toEqual(own);

  // From 296, 8 the drag of -280, 600 ends exactly here, so this place is kept as it is.
  const aside = { x: 16, y: 608 };
  await drag(-280, 600);
  await expect.poll(place).toEqual(aside);
  await app.locator('#composerInput').click();
  // The lower window stands for an open keyboard. Height 608 no longer fits into 440, so he moves
  // to his corner, but the chosen place must outlive that and count again at 740.
  await app.setViewportSize({ width: 360, height: 440 });
  await expect.poll(place).toEqual(own);
  await app.setViewportSize({ width: 360, height: 740 });
  await expect.poll(place).toEqual(aside);

  await app.evaluate(() => window.BexaroAvatarUI?.setSize('half'));
  await drag(0, -600);
  // Below the top row.
  await expect.poll(place).toEqual({ x: 16, y: 72 });
});

test('a recorded sign plays from its room, in view, and leads back to idle', async () => {
  const user = await phone({ seenLogin: true });
  const { clip } = signMap.entries.find(({ kind }) => kind === 'mechanism-test') ?? {};
  const [greeting, ...others] = signMap.entries;
  // The first entry borrows the clip of the test entry and counts as recorded. It keeps its
  // position, so the list stays as long as it was.
  const recorded = { ...greeting, clip, status: 'recorded' };
  // Has to stand before the app opens, or the page could already have read the real map.
  await user.route('**/sign-map.json', (route) =>
    route.fulfill({ json: { ...signMap, entries: [recorded, ...others] } }),
  );
  const app = await openMoving(user);
  await app.evaluate(() => window.BexaroSignRoom.open());
  await expect(app.locator('#signList .list-row')).toHaveCount(43);
  await app.getByRole('button', { name: 'شغّل الإشارة' }).click();
  await expect.poll(() => running(app)).toBe('bexaro-full-darkmode-making.mp4');
  await expect.poll(() => running(app)).toBe('bexaro-full-darkmode-idle.mp4');
});

test('opened from files, as in the phone’s host app, he has all his clips', async () => {
  // Does without openMoving, since this page comes from the built files on disk. Motion is allowed
  // before the first load, so no reload is needed.
  const app = await (await phone()).newPage();
  await app.emulateMedia({ reducedMotion: 'no-preference' });
  await app.goto(new URL('../dist/app/index.html', import.meta.url).href);
  await app.clock.runFor(4000);
  await app.getByRole('button', { name: 'المتابعة كضيف' }).click();
  await ask(app, 'speaking');
  await expect.poll(() => running(app)).toBe('bexaro-full-making.mp4');
});
