import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, platformIs, send, signedInPhone, turnsOf } from './app';

test('while the platform is gone messages wait, and go out by themselves when it is back', async () => {
  const { email, app } = await connectedApp();
  await platformIs('offline');
  await send(app, 'أرني ترجمة');
  await send(app, 'أرني ذاكرة');
  const log = app.getByRole('log');
  await expect(log).toContainText('جارٍ إيقاظ السيرفر');
  await expect(app.getByText('جاري تجهيز بكسارو…')).toBeVisible();
  await app.clock.runFor(12_000);
  await expect(log.getByText(/بانتظار بكسارو — \d\d ث/)).toHaveCount(2);

  await platformIs('normal');
  await passTimeUntil(app, () => expect(log).toContainText('تذكّرت أنك تفضّل الشاي', { timeout: 1000 }));
  await expect(log.getByText('Bonjour')).toHaveCount(1);
  await expect(log.getByText('بانتظار بكسارو')).toHaveCount(0);
  expect(await turnsOf(email)).toBe(2);
});

test('without a network messages wait, and go out by themselves when it is back', async () => {
  const { phone, email, app } = await connectedApp();
  await phone.setOffline(true);
  await expect(app.getByText('تعذّر الاتصال')).toBeVisible();
  await send(app, 'أرني ترجمة');
  await expect(app.getByRole('log')).toContainText('بانتظار بكسارو');
  await phone.setOffline(false);
  await passTimeUntil(app, () => expect(app.getByRole('log')).toContainText('Bonjour', { timeout: 1000 }));
  expect(await turnsOf(email)).toBe(1);
});

test('a message under way when the page closes is answered at the next start', async () => {
  const { phone, email, app } = await connectedApp();
  await send(app, 'أرني مراحل');
  await expect.poll(() => turnsOf(email)).toBe(1);
  await app.close();

  const again = await openApp(phone);
  await expect(again.getByRole('log').getByText('رأيت مراحل هذا الرد')).toHaveCount(1);
  expect(await turnsOf(email)).toBe(1);
});

test('after a session has ended the message waits, and signing in sends it', async () => {
  const { phone, email, app } = await connectedApp();
  await phone.request.post('/api/auth/logout', { data: {} });
  await send(app, 'أرني ترجمة');
  const card = app.getByRole('dialog');
  await expect(card).toContainText('انتهت جلستك');
  await card.getByRole('button', { name: 'تسجيل الدخول' }).click();

  await app.getByRole('button', { name: 'الدخول بالبريد' }).click();
  const form = app.locator('form:visible');
  await form.getByLabel('البريد الإلكتروني').fill(email);
  await form.getByLabel('كلمة السر').first().fill('a good password');
  await form.getByRole('button', { name: 'تسجيل الدخول' }).click();
  await expect(app.getByRole('log')).toContainText('Bonjour');
  expect(await turnsOf(email)).toBe(1);
});

test('who was signed in learns at the next start that the session has ended, however late the answer comes, and signs in again', async () => {
  const { phone, email } = await signedInPhone();
  expect(await phone.request.post('/api/vorla/goals', { data: { title: 'المشي', category: 'health' } })).toBeOK();
  await phone.request.post('/api/auth/logout', { data: {} });
  await platformIs('slow', { seconds: 1 });
  const app = await openApp(phone);
  await expect(app.getByText('تعذّرت استعادة حسابك')).toBeVisible();
  await platformIs('normal');
  await app.locator('#toast').getByRole('button', { name: 'تسجيل الدخول' }).click();
  await app.locator('#loginEmailSigninToggle').click();
  await app.locator('#loginEmail').fill(email);
  await app.locator('#loginPass').fill('a good password');
  await app.locator('#loginEmailGo').click();
  await app.locator('[data-dock=goals]').click();
  await expect(app.locator('#dockPanel')).toContainText('المشي');
});

async function connectedApp() {
  const user = await signedInPhone();
  const app = await openApp(user.phone);
  await expect(app.getByText('متصل', { exact: true })).toBeVisible();
  return { ...user, app };
}

/** The app's clock runs on in leaps. */
async function passTimeUntil(app: Page, seen: () => Promise<void>): Promise<void> {
  await expect(async () => {
    await app.clock.runFor(5000);
    await seen();
  }).toPass({ timeout: 15_000 });
}
