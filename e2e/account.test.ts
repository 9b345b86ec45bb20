import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, phone, signedInPhone } from './app';

test('what is told on one phone is found on the next, and can be taken along', async () => {
  const { phone: first, email } = await signedInPhone();
  const app = await openApp(first);
  await app.getByRole('button', { name: 'أدخل المهنة' }).click();
  await app.getByRole('textbox', { name: 'المهنة' }).fill('مصففة شعر');
  await app.getByLabel('تاريخ الميلاد').fill('1990-02-05');
  await app.getByLabel('بداية الدوام').selectOption('8 صباحاً');
  await app.getByLabel('نهاية الدوام').selectOption('4 عصراً');
  await app.getByRole('button', { name: 'حفظ', exact: true }).click();
  // The study follows the new profession.
  await app.getByRole('button', { name: 'ألوان الشعر' }).click();
  await app.getByLabel('اسم اللون').fill('ذهبي');
  await app.getByLabel('الدرجة').fill('#D4AF37');
  await app.getByRole('button', { name: 'أضف اللون' }).click();
  await expect(app.locator('.swatch')).toHaveCSS('background-color', 'rgb(212, 175, 55)');
  const copy = app.waitForEvent('download');
  await app.getByRole('button', { name: 'صدّر نسخة كاملة من بياناتي' }).click();
  expect((await copy).suggestedFilename()).toMatch(/^bexaro-my-data-\d{4}-\d\d-\d\d\.json$/);

  const second = await phone({ seenLogin: true, role: 'user', userName: 'Salma', userEmail: email });
  expect(await second.request.post('/api/auth/login', { data: { email, password: 'a good password' } })).toBeOK();
  const other = await openApp(second);
  await expect.poll(() => profileOf(other)).toEqual([['مصففة شعر'], '1990-02-05', '8 صباحاً – 4 عصراً']);
  await expect(other.getByRole('button', { name: 'أدخل المهنة' })).toBeHidden();
});

function profileOf(app: Page) {
  return app.evaluate(() => {
    const { professions, birthDate, workHours } = window.BexaroStore.state;
    return [professions, birthDate, workHours];
  });
}
