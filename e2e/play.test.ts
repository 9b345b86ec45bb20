import type { BrowserContext, Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, platformIs, signedInPhone } from './app';

test('a round runs on in another room, and its result is on the account', async () => {
  const app = await openPlayRoom((await signedInPhone()).phone);
  // Until the tap has come the mole stays.
  await app.clock.pauseAt(Date.now() + 60_000);
  await app.getByRole('button', { name: 'ابدأ اللعب' }).click();
  await app.locator('[data-mole-up]').click();
  await app.clock.resume();
  await app.evaluate(() => window.BexaroGuideRoom.open());
  await app.clock.runFor(10_000);
  await app.evaluate(() => window.BexaroPlay.open());
  await expect(app.locator('[data-mole-up]')).toHaveCount(1);
  await expect(app.locator('#playScore')).toContainText('نقاط: 1');
  await app.clock.runFor(25_000);
  await expect(app.locator('#playScore')).toHaveText('انتهت الجولة — نقاط: 1');
  await expect(app.locator('#roomBody')).toContainText('أفضل نتيجة: 1');
});

test('half a crossword word is in the same boxes after a restart, in both languages', async () => {
  const { phone } = await signedInPhone();
  const app = await openPlayRoom(phone);
  const boxes = (page: Page) => page.locator('[data-xw-cell]');
  await boxes(app).last().fill('ن');
  await platformIs('losing', { path: '/api/vorla/play/crossword/progress', count: 1 });
  await app.locator('#xwCheck').click();
  await expect(app.locator('#toast')).toContainText('تعذّر التحقق');
  await boxes(app).nth(3).fill('م');
  await app.locator('#xwCheck').click();
  await expect(app.locator('#xwResult')).toContainText('الإجابات الصحيحة: 0 / 10');
  const letters = (page: Page) => boxes(page).evaluateAll((all) => all.map((box) => (box as HTMLInputElement).value));
  const written = await letters(app);
  expect(written.join('')).toBe('من');
  await app.close();

  const restarted = await openPlayRoom(phone);
  await expect(async () => expect(await letters(restarted)).toEqual(written)).toPass();
  const placeOfFirst = async () => (await boxes(restarted).first().boundingBox())?.x;
  const before = await placeOfFirst();
  await restarted.locator('#menuBtn').click();
  await restarted.locator('#langBtn').click();
  await restarted.getByRole('button', { name: 'English' }).click();
  await expect(restarted.locator('#xwCheck')).toHaveText('Check the solution');
  expect([await letters(restarted), await placeOfFirst()]).toEqual([written, before]);
});

test('a crossword is printed with its boxes', async () => {
  const app = await openPlayRoom((await signedInPhone()).phone);
  const box = app.locator('[data-xw-cell]').first();
  await expect(box).toBeVisible();
  await app.emulateMedia({ media: 'print' });
  await expect(box).toBeVisible();
});

async function openPlayRoom(on: BrowserContext): Promise<Page> {
  const app = await openApp(on);
  await goTo(app, 'البودكاست والألعاب');
  return app;
}
