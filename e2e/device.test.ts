/*
 * Checks two rooms of the app against something outside the page: the platform's record of public
 * files, and the battery and apps of the device. Files are prepared through the phone's own
 * requests, which share the session with the page.
 */
import { test } from 'vitest';
import { expect, goTo, openApp, platformIs, signedInPhone } from './app';

test('a public file is found and taken back, also when the platform’s answer is lost', async () => {
  const { phone } = await signedInPhone();
  const headers = { 'Content-Type': 'text/plain' };
  const uploaded = await phone.request.post('/api/vorla/files?name=offer.txt', { data: 'عرض', headers });
  const { id } = (await uploaded.json()).file;
  const visibility = `/api/vorla/files/${id}/visibility`;
  expect(await phone.request.patch(visibility, { data: { visibility: 'public' } })).toBeOK();
  const app = await openApp(phone);
  await goTo(app, 'بيت بكسارو');
  await app.getByRole('button', { name: 'النسخة العامة للمراجعة' }).click();
  const files = app.locator('#publicFiles');
  await expect(files).toContainText('offer.txt');
  // Set only now, because making the file public used the same path and needed its answer.
  await platformIs('losing', { path: visibility, count: 1 });
  await files.getByRole('button', { name: 'اجعله خاصاً' }).click();
  await expect(files.locator('.left')).toContainText('offer.txt');
  // The screen could be mistaken after a lost answer, so the platform itself is asked what is
  // still public.
  expect((await (await phone.request.get('/api/vorla/public-review')).json()).files).toEqual([]);
});

test('the phone tells of its battery, and of its apps once it may', async () => {
  const { phone } = await signedInPhone();
  // Runs before the page's own scripts, so they find a battery at 12 percent that is not charging.
  await phone.addInitScript(() =>
    Object.assign(navigator, { getBattery: async () => ({ level: 0.12, charging: false }) }),
  );
  const app = await openApp(phone);
  await goTo(app, 'بيت بكسارو');
  await app.getByRole('button', { name: 'غرفة الجهاز والمتصفح' }).click();
  await expect(app.locator('#deviceHealthAlerts')).toContainText('اشحن الجهاز');
  await app.getByRole('button', { name: 'التطبيقات حسب الحجم' }).click();
  const room = app.locator('#roomBody');
  await room.getByRole('button', { name: 'امنح الإذن من الإعدادات' }).click();
  // The list is asked for again after the permission. Its button promises an order by size, so the
  // first row is the one compared.
  await room.getByRole('button', { name: 'تحديث' }).click();
  await expect(room.locator('dt').first()).toHaveText('خرائط عمّان');
});
