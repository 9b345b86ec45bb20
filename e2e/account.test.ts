import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, openForm, phone, signedInPhone } from './app';

/** One pixel. */
const PICTURE = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

test('what is told on one phone is found on the next, and can be taken along', async () => {
  const { phone: first, email } = await signedInPhone();
  const app = await openApp(first);
  await app.getByRole('button', { name: 'أدخل المهنة' }).click();
  await app.getByRole('textbox', { name: 'المهنة' }).fill('مصففة شعر');
  await app.getByLabel('تاريخ الميلاد').fill('1990-02-05');
  await app.getByLabel('بداية الدوام').selectOption('8 صباحاً');
  await app.getByLabel('نهاية الدوام').selectOption('4 عصراً');
  await app.getByRole('button', { name: 'حفظ', exact: true }).click();
  await expect(app.locator('#howWork')).toContainText('مصففة شعر');
  // The study follows the new profession.
  await app.getByRole('button', { name: 'ألوان الشعر' }).click();
  await openForm(app, 'hairColorAdd');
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

test('a technician’s diagram comes from behind the session, and a download waits for the administrator', async () => {
  const { phone: user } = await signedInPhone();
  await user.request.patch('/api/auth/profile', { data: { professions: ['فني صيانة ثلاجات'] } });
  const headers = { 'Content-Type': 'image/png' };
  const picture = { data: Buffer.from(PICTURE, 'base64'), headers };
  expect(await user.request.post('/api/vorla/files?name=LG-500.png', picture)).toBeOK();
  const app = await openApp(user);
  await app.locator('#menuBtn').click();
  await app.locator('.user-card').click();
  await app.getByRole('button', { name: 'أدوات الفني' }).click();
  const diagram = app.getByRole('img', { name: 'LG-500.png' });
  // Only pictures near the view are read, and the cards above may still grow.
  await diagram.scrollIntoViewIfNeeded();
  await expect(diagram).toHaveAttribute('src', /^blob:/);
  const saved = app.waitForEvent('download');
  await app.getByRole('button', { name: 'تنزيل: LG-500.png' }).click();
  expect((await saved).suggestedFilename()).toBe('LG-500.png');
  await openForm(app, 'techDlReqBtn');
  for (const [url, answer] of [
    ['https://other.example/a.pdf', 'غير موثق'],
    [new URL('/local/clip.webm', app.url()).href, 'بانتظار قرار الأدمن'],
  ] as const) {
    await app.getByLabel('رابط الملف').fill(url);
    await app.getByRole('button', { name: 'اطلب التنزيل' }).click();
    await expect(app.locator('#toast')).toContainText(answer);
  }
});

function profileOf(app: Page) {
  return app.evaluate(() => {
    const { professions, birthDate, workHours } = window.BexaroStore.state;
    return [professions, birthDate, workHours];
  });
}
