import type { Locator, Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, phone, send } from './app';

const HELD_MS = 900;

/** A finger or the mouse on the middle of an element, held as long as it takes. */
const presses = {
  async finger(app: Page, place: { x: number; y: number }, heldMs: number) {
    const touch = await app.context().newCDPSession(app);
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [place] });
    await app.waitForTimeout(heldMs);
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  },
  async mouse(app: Page, { x, y }: { x: number; y: number }, heldMs: number) {
    await app.mouse.move(x, y);
    await app.mouse.down();
    await app.waitForTimeout(heldMs);
    await app.mouse.up();
  },
};

test.each(Object.entries(presses))(
  'a long press with the %s opens one menu, which stays open after it',
  async (_, press) => {
    const app = await openApp(await phone({ seenLogin: true }));
    await send(app, 'مرحبا');
    const reply = app.getByRole('log').getByText('أنا المساعد المحلي');
    await press(app, await middleOf(reply), 100);
    await expect(app.getByRole('menu')).toHaveCount(0);

    await press(app, await middleOf(reply), HELD_MS);
    await app.waitForTimeout(400);
    await expect(app.getByRole('menu')).toHaveCount(1);
    await expect(app.getByRole('menuitem')).toHaveText(['رد', 'نسخ', 'تحديد', 'مشاركة']);
    await press(app, await middleOf(app.getByRole('menuitem', { name: 'تحديد' })), 50);
    await expect(app.getByText('الرسائل المحددة: 1')).toBeVisible();
    await expect(app.getByRole('menu')).toHaveCount(0);
  },
);

async function middleOf(element: Locator): Promise<{ x: number; y: number }> {
  await element.scrollIntoViewIfNeeded();
  const box = await element.boundingBox();
  if (!box) throw new Error('Nothing to press');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}
