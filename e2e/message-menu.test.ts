import type { Locator, Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, phone, send } from './app';

/** Longer than a long press takes. */
const HELD_MS = 900;

/** A finger or the mouse on the middle of an element, held as long as that takes; else it taps. */
const presses = {
  async finger(app: Page, place: { x: number; y: number }, held?: () => Promise<unknown>) {
    const touch = await app.context().newCDPSession(app);
    const down = touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [place] });
    if (held) await down.then(held);
    await Promise.all([down, touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })]);
  },
  async mouse(app: Page, { x, y }: { x: number; y: number }, held?: () => Promise<unknown>) {
    await app.mouse.move(x, y);
    const down = app.mouse.down();
    if (held) await down.then(held);
    await Promise.all([down, app.mouse.up()]);
  },
};

test.each(Object.entries(presses))(
  'a long press with the %s opens one menu, which stays open after it, and none on a selected message',
  async (_, press) => {
    const app = await openApp(await phone({ seenLogin: true }));
    await send(app, 'مساعدة');
    const reply = app.getByRole('log').getByText('أذكّرك، وأكتب قائمة التسوق');
    const menus = app.getByRole('menu');
    await press(app, await middleOf(reply));
    await expect(menus).toHaveCount(0);

    await press(app, await middleOf(reply), () => expect(menus).toHaveCount(1));
    await app.waitForTimeout(400);
    await expect(menus).toHaveCount(1);
    await expect(app.getByRole('menuitem')).toHaveText(['رد', 'نسخ', 'تحديد', 'مشاركة']);
    await press(app, await middleOf(app.getByRole('menuitem', { name: 'تحديد' })));
    await expect(app.getByText('الرسائل المحددة: 1')).toBeVisible();

    // Now it marks a word.
    await app.waitForTimeout(400);
    await press(app, await middleOf(reply), async () => {
      await app.waitForTimeout(HELD_MS);
      await app.clock.runFor(HELD_MS);
    });
    await app.waitForTimeout(400);
    await expect(menus).toHaveCount(0);
    await expect(app.getByText('الرسائل المحددة: 1')).toBeVisible();
  },
);

test('by keys alone a message is answered from its own button, which has the focus again when the menu is left', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  const composer = app.getByRole('textbox', { name: 'رسالة' });
  await composer.fill('مساعدة');
  await app.getByRole('button', { name: 'إرسال', exact: true }).press('Enter');
  await expect(composer).toBeFocused();
  const reply = app.getByRole('log').locator('.bexaro', { hasText: 'أذكّرك، وأكتب قائمة التسوق' });
  await reply.getByRole('button', { name: 'استمع للرد' }).focus();
  await app.keyboard.press('Tab');
  const door = reply.getByRole('button', { name: 'خيارات الرسالة' });
  await expect(door).toBeFocused();
  await app.keyboard.press('Enter');
  for (const name of ['رد', 'نسخ', 'تحديد', 'مشاركة']) {
    await app.keyboard.press('Tab');
    await expect(app.getByRole('menuitem', { name })).toBeFocused();
  }
  await app.keyboard.press('Tab');
  await expect(app.locator('#page :focus')).toHaveCount(0);
  await app.keyboard.press('Escape');
  await expect(door).toBeFocused();
  await app.keyboard.press('Enter');
  await app.getByRole('menuitem', { name: 'رد' }).press('Enter');
  await expect(composer).toBeFocused();
  await expect(app.locator('#replyQuote')).toContainText('أذكّرك، وأكتب قائمة التسوق');
});

async function middleOf(element: Locator): Promise<{ x: number; y: number }> {
  await element.scrollIntoViewIfNeeded();
  const box = await element.boundingBox();
  if (!box) throw new Error('Nothing to press');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}
