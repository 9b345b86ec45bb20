import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, send, signedInPhone } from './app';

/** What the eye sees, the finger reaches a moment later. */
const REACH_MS = 250;
const TAPS_MS = [700, 1300];
const ANSWERS_AFTER_MS = [150, 500, 300];
const SHOPPING = '/api/vorla/household-shopping';
const OUTFITS = '/api/vorla/batch12a/outfits';

const names = Array.from({ length: 14 }, (_, place) => `شيء ${place + 1}`);
const ten = names.slice(2, 12);
const others = names.filter((name) => !ten.includes(name));

/** A phone whose account holds the same things in several lists, on a network that answers neither at once nor evenly. */
async function fullPhone() {
  const { phone } = await signedInPhone();
  for (const name of names) {
    expect(await phone.request.post(SHOPPING, { data: { name, qty: 1, unit: 'كغ' } })).toBeOK();
    const outfit = { title: name, items: ['حذاء'], occasion: 'عمل', season: 'شتاء' };
    expect(await phone.request.post(OUTFITS, { data: outfit })).toBeOK();
  }
  let requests = 0;
  await phone.route('**/api/**', async (route) => {
    await pause(ANSWERS_AFTER_MS[requests++ % ANSWERS_AFTER_MS.length]);
    await route.continue().catch(() => {});
  });
  return phone;
}

/** Taps the button of each row, one after the other, where it stood when the finger set out. */
async function tapEach(app: Page, list: string, label: string): Promise<void> {
  const touch = await app.context().newCDPSession(app);
  for (const [place, name] of ten.entries()) {
    const button = app.locator(list).getByRole('button', { name: `${label}: ${name}`, exact: true });
    await button.evaluate((each) => {
      const { x, y, width, height } = each.getBoundingClientRect();
      const isInView = each.contains(document.elementFromPoint(x + width / 2, y + height / 2));
      if (!isInView) each.scrollIntoView({ block: 'center' });
    });
    const { x = 0, y = 0, width = 0, height = 0 } = (await button.boundingBox()) ?? {};
    await pause(REACH_MS);
    const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    await pause((TAPS_MS[place % TAPS_MS.length] ?? 0) - REACH_MS);
  }
}

test('who ticks off the shopping list and then tidies it up meets the rows that were meant', async () => {
  const phone = await fullPhone();
  const app = await openApp(phone);
  const items = async () =>
    (await (await phone.request.get(SHOPPING)).json()).items as { name: string; bought: boolean }[];
  await send(app, 'افتح اليومية');
  await expect(app.locator('#hsList .list-row')).toHaveCount(names.length);
  await tapEach(app, '#hsList', 'اشتريته');
  await expect.poll(async () => namesOf((await items()).filter(({ bought }) => bought))).toEqual(sorted(ten));
  await tapEach(app, '#hsList', 'حذف');
  await expect.poll(async () => namesOf(await items())).toEqual(sorted(others));
  await expect(app.locator('#hsList .list-row')).toHaveCount(names.length);
});

test('what leaves a list of the device at once leaves no other row under the next tap', async () => {
  const phone = await fullPhone();
  const app = await openApp(phone);
  await app.getByRole('tab', { name: 'المزيد' }).click();
  await app.getByRole('button', { name: 'التسوق والبيت' }).click();
  await app.getByRole('button', { name: /عرض المزيد/ }).click();
  await tapEach(app, '#dockPanel', 'حذف');
  const outfits = async () => (await (await phone.request.get(OUTFITS)).json()).outfits as { title: string }[];
  await expect.poll(async () => sorted((await outfits()).map(({ title }) => title))).toEqual(sorted(others));

  await send(app, 'افتح الذاكرة');
  for (const name of names) {
    await app.locator('#memoryText').fill(name);
    await app.locator('#memoryAdd').click();
  }
  await tapEach(app, '#memoryList', 'حذف');
  await app.reload();
  const kept = await app.evaluate(() => window.BexaroStore.state.memory.map(({ text }) => text));
  expect(sorted(kept)).toEqual(sorted(others));
});

function namesOf(records: { name: string }[]): string[] {
  return sorted(records.map(({ name }) => name));
}

function sorted(texts: string[]): string[] {
  return [...texts].sort();
}
