import { test } from 'vitest';
import { expect, linkMailbox, openApp, phone, platformIs, send, signedInPhone } from './app';

const SPLASH_MS = 3600;

test('an account takes the tour once, on whichever of its phones', async () => {
  const { phone: first, email } = await signedInPhone();
  const unseen = { seenLogin: true, tourSeenLocal: false, role: 'user', userName: 'Salma', userEmail: email } as const;
  const sameAccount = async () => {
    const other = await phone(unseen);
    await other.addCookies(await first.cookies());
    return openApp(other);
  };
  const app = await sameAccount();
  const tour = app.getByRole('dialog', { name: 'جولة تعريفية' });
  await expect(tour).toContainText('هنا تحادث بكسارو');
  await app.mouse.click(180, 20);
  for (const step of ['الأفكار', 'الأوضاع', 'الموافقات']) {
    await tour.getByRole('button', { name: 'التالي' }).click();
    await expect(tour.getByRole('status')).toContainText(step);
  }
  const marked = app.waitForResponse('**/api/vorla/tour/seen');
  await tour.getByRole('button', { name: 'إنهاء' }).click();
  await marked;

  const onSecond = await sameAccount();
  await expect
    .poll(() => onSecond.evaluate(() => window.BexaroTour.state()))
    .toMatchObject({ shown: false, seenLocal: true });
});

test('a tour that a sign-in closed comes again at the next start, and Escape skips it for good', async () => {
  const app = await openApp(await phone({ seenLogin: true, tourSeenLocal: false }));
  const tour = app.getByRole('dialog', { name: 'جولة تعريفية' });
  await expect(tour).toBeVisible();
  const account = { name: 'سلمى', email: 'tour@example.com', password: 'a good password', businessName: 'مخبز' };
  await app.request.post('/api/auth/register', { data: account });
  await app.evaluate(() => window.BexaroBridge.setRole('client', 'سلمى', 'tour@example.com'));
  await expect(tour).toHaveCount(0);
  await app.reload();
  await app.clock.runFor(SPLASH_MS);
  await expect(tour).toBeVisible();
  await app.keyboard.press('Escape');
  expect(await app.evaluate(() => window.BexaroTour.state())).toMatchObject({ shown: false, seenLocal: true });
});

test('a late suggestion leaves the newest message in view, and a decided paper takes its alert along', async () => {
  const user = await signedInPhone();
  await linkMailbox(user.phone);
  const app = await openApp(user.phone);
  for (const text of ['مساعدة', 'أرني طلب تنفيذ']) await send(app, text);
  const newest = app.getByRole('log').getByText('الطلب في ديوان الموافقات');
  await expect(newest).toBeInViewport();
  await platformIs('slow');
  await app.reload();
  await app.clock.runFor(SPLASH_MS);
  await expect(newest).toBeInViewport();
  const alert = app.getByRole('alert').filter({ hasText: 'تنبيه عاجل' });
  await expect(alert).toBeInViewport();
  await expect(newest).toBeInViewport();
  await platformIs('normal');
  await app.locator('#proactiveIdeas .strip-fold').click();
  await app.locator('#proactiveIdeas').getByRole('button', { name: 'افتح' }).first().click();
  const requests = app.locator('#apprPlatformList').getByRole('article');
  await expect(requests.first()).toBeVisible();
  while (await requests.first().isVisible()) {
    const left = await requests.count();
    await requests.first().getByRole('button', { name: 'أرفض' }).click();
    await expect(requests).toHaveCount(left - 1);
  }
  await app.getByRole('button', { name: 'رجوع' }).click();
  await expect(alert).toHaveCount(0);
});
