/*
 * Walks through the app's navigation by drawer and back button, by a sentence sent in full screen,
 * and by keyboard. Each test opens a phone of its own and judges where the user ends up by roles
 * and names. The page's clock is moved on with `runFor`, so that slides and delayed openings are
 * over before the next step.
 */
import { test } from 'vitest';
import { expect, openApp, phone, send } from './app';

test('every entry of the drawer opens, and the device’s back button leads home', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  const entries = app.getByRole('complementary').getByRole('button');
  const dialog = app.getByRole('dialog');
  const openMenu = () => app.getByRole('button', { name: 'القائمة' }).click();

  await openMenu();
  // The first button closes the drawer.
  for (let place = 1; place < (await entries.count()); place++) {
    const entry = entries.nth(place);
    // Read before the click, while the drawer still shows the entry; it tells in a failed check
    // which entry was at fault.
    const name = await entry.innerText();
    await entry.click();
    // A conversation is the home screen itself; whatever else opens has a heading.
    if (name !== 'محادثة جديدة') {
      await expect(app.getByRole('heading').last(), name).toHaveText(/\S/);
    }
    if (await dialog.isVisible()) await dialog.getByRole('button', { name: /^(إغلاق|إلغاء)$/ }).click();
    const pressesToHome = await app.evaluate(() => {
      let presses = 0;
      // Counts the calls that report a step back. The cap of 9 ends the loop even if the handler
      // never stops reporting one, and the check below then fails.
      while (presses < 9 && window.BexaroBack.handle()) presses++;
      return presses;
    });
    // None, one or two steps are accepted; a third is too many.
    expect(pressesToHome, name).toBeLessThan(3);
    await expect(app.getByRole('textbox', { name: 'رسالة' }), name).toBeVisible();
    // By then the drawer has slid away, and no longer covers the menu button.
    await app.clock.runFor(300);
    await openMenu();
  }
});

test('a room that opens from the conversation in full screen has its way back', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  const menu = app.getByRole('button', { name: 'القائمة' });
  await app.getByRole('button', { name: 'ملء الشاشة' }).click();
  await expect(menu).toBeHidden();
  await send(app, 'افتح غرفة الذاكرة');
  await app.clock.runFor(1000);
  await expect(menu).toBeVisible();
  await app.getByRole('button', { name: 'رجوع' }).first().click();
  await app.getByRole('button', { name: 'رجوع' }).first().click();
  await expect(app.getByRole('textbox', { name: 'رسالة' })).toBeVisible();
  // Leaving the room has to bring back full screen too, not just the conversation.
  await expect(menu).toBeHidden();
});

test('by keyboard alone the focus goes where the eye goes', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  const menu = app.getByRole('button', { name: 'القائمة' });
  const press = (key: string) => app.keyboard.press(key);

  await menu.focus();
  await press('Enter');
  await expect(app.getByRole('complementary').getByRole('button', { name: 'إغلاق' })).toBeFocused();
  await press('Escape');
  // Focus has to return to the button that opened the drawer, as the next Enter relies on it.
  await expect(menu).toBeFocused();
  await app.clock.runFor(300);

  await press('Enter');
  await press('Tab');
  await press('Enter');
  await expect(app.getByRole('heading', { name: 'اختيار اللغة' })).toBeFocused();
  await press('Escape');
  await expect(menu).toBeFocused();
  await app.clock.runFor(300);

  await press('Enter');
  await press('Tab');
  await press('Tab');
  await press('Enter');
  await expect(app.getByRole('heading', { level: 1 })).toBeFocused();
  // Past the two buttons of the top row, the first thing on the screen is the account.
  for (let step = 0; step < 3; step++) await press('Tab');
  await press('Enter');
  await expect(app.getByRole('heading', { level: 1, name: 'الحساب' })).toBeFocused();
  // One step backwards from the heading reaches the control before it, and Enter there has to lead
  // out of the account.
  await press('Shift+Tab');
  await press('Enter');
  await expect(app.getByRole('heading', { level: 1, name: 'بكسارو فورلا' })).toBeFocused();
});
