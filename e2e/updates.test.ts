/*
 * Walks through an optional update, a mandatory one and a check without a network, switching the
 * platform's release before each look.
 */
import { test } from 'vitest';
import { expect, goTo, openApp, phone, platformIs } from './app';

test('an update is offered at the start, and again to who asks; its package comes through the host app', async () => {
  await platformIs('normal', { release: 'optional' });
  const app = await openApp(await phone({ seenLogin: true }));
  const dialog = app.getByTestId('app-update-dialog');
  await expect(dialog).toContainText('2.0.20');
  await dialog.getByRole('button', { name: 'لاحقاً' }).click();

  await platformIs('normal', { release: 'mandatory' });
  await goTo(app, 'بيت بكسارو');
  await app.getByRole('button', { name: 'فحص التحديثات' }).click();
  await expect(dialog).toContainText('تحديث إلزامي');
  // The back key is taken by the app, and the dialog still has to be there for the tap that
  // follows.
  expect(await app.evaluate(() => window.BexaroBack.handle())).toBe(true);
  // The download is awaited before the tap, since it may begin at once.
  const [download] = await Promise.all([
    app.waitForEvent('download'),
    dialog.getByRole('button', { name: 'حدّث الآن' }).click(),
  ]);
  expect(download.suggestedFilename()).toBe('bexaro.apk');
  await expect(app.getByText('بدأ تنزيل التحديث')).toBeVisible();

  await platformIs('offline');
  await app.getByRole('button', { name: 'فحص التحديثات' }).click();
  await expect(app.getByText('تعذّر فحص التحديثات')).toBeVisible();
});
