import { test } from 'vitest';
import { address, errors, expect, openApp, phone } from './app';

test('the splash leaves after three seconds, and a guest goes on from the sign-in screen', async () => {
  const newPhone = await phone();
  await newPhone.clock.pauseAt(Date.now() + 60_000);
  const app = await newPhone.newPage();
  await app.goto('');
  await app.clock.runFor(2900);
  await expect(app.locator('#splash')).toBeVisible();
  await app.clock.runFor(700);
  await expect(app.locator('#splash')).toHaveCount(0);

  await expect(app.locator('html')).toHaveAttribute('dir', 'rtl');
  await expect(app.locator('body')).toHaveCSS('background-color', 'rgb(16, 20, 26)');
  await app.getByRole('button', { name: 'المتابعة كضيف' }).click();
  await expect(app.getByRole('textbox', { name: 'رسالة' })).toBeVisible();
});

test('a start-up step that fails is reported, and the app starts all the same', async () => {
  const newPhone = await phone();
  await newPhone.addInitScript(() => {
    Object.defineProperty(HTMLHtmlElement.prototype, 'dir', {
      set() {
        throw new Error('No direction');
      },
    });
  });
  const app = await openApp(newPhone);
  await expect(app.locator('#splash')).toHaveCount(0);
  await expect(app.getByRole('button', { name: 'المتابعة كضيف' })).toBeVisible();
  expect(errors.splice(0)).toEqual([expect.stringContaining('No direction')]);
});

test('the splash leaves after eight seconds at the latest, even when the app can’t start', async () => {
  const newPhone = await phone();
  await newPhone.addInitScript(() => {
    Object.defineProperty(window, 'BexaroStore', {
      set() {
        throw new Error('No store');
      },
    });
  });
  const app = await openApp(newPhone);
  await app.clock.runFor(5000);
  await expect(app.locator('#splash')).toHaveCount(0);
  expect(errors.splice(0)).toEqual([expect.stringContaining('No store')]);
});

test('a web view that is too old says in both languages what to update, and starts nothing', async () => {
  const oldPhone = await phone();
  await oldPhone.route(address, async (route) => {
    const page = await (await route.fetch()).text();
    await route.fulfill({ contentType: 'text/html', body: page.replace('#mark in thing', '# in thing') });
  });
  const app = await openApp(oldPhone);
  await expect(app.getByRole('heading')).toHaveText([/تحديث في هاتفك/, /update on your phone/]);
  await expect(app.getByRole('button')).toHaveCount(0);
  expect(errors.splice(0)).toEqual([expect.stringContaining('SyntaxError'), expect.stringContaining('this old')]);
});

test('the page starts from files, as the phone’s host app opens it', async () => {
  const app = await (await phone()).newPage();
  await app.goto(new URL('../dist/app/index.html', import.meta.url).href);
  await app.clock.runFor(4000);
  await app.getByRole('button', { name: 'المتابعة كضيف' }).click();
  await expect(app.getByRole('textbox', { name: 'رسالة' })).toBeVisible();
  await expect(app.getByText('تعذّر الاتصال')).toBeVisible();
  await expect(app.locator('#skillsChip')).toContainText('516');
});
