import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, platformIs, signedInPhone } from './app';

const TOKEN = `123456789:${'Ab_-5'.repeat(7)}`;

test('Gmail is granted on Google’s page, stays so, and is given back', async () => {
  const { phone } = await signedInPhone();
  const app = await openApp(phone);
  await openService(app, 'Gmail');
  const consent = phone.waitForEvent('page');
  await app.getByRole('button', { name: 'اربط', exact: true }).click();
  await (await consent).getByRole('button', { name: 'أوافق' }).click();
  await app.getByRole('button', { name: 'اختبر الاتصال' }).click();
  await expect(app.getByText(/الاختبار نجح — قراءة البريد/)).toBeVisible();

  await app.close();
  const again = await openApp(phone);
  await openService(again, 'Gmail');
  again.once('dialog', (question) => question.accept());
  await again.getByRole('button', { name: 'قطع الاتصال' }).click();
  await expect(again.locator('#toast')).toContainText('تم قطع الاتصال');
  await expect(again.getByRole('button', { name: 'اربط', exact: true })).toBeVisible();
});

test('a bot counts as connected although the platform’s answer was lost, and its token is nowhere on the phone', async () => {
  const { phone } = await signedInPhone();
  const app = await openApp(phone);
  await openService(app, 'Telegram');
  await app.getByRole('button', { name: 'اربط بوت Telegram' }).click();
  await app.getByLabel('رمز البوت').fill(TOKEN);
  await platformIs('losing', { path: '/api/tasks/', count: 1 });
  await app.getByRole('button', { name: 'احفظ الربط' }).dblclick();
  await expect(app.getByText('تلميح الرمز المحفوظ')).toBeVisible();
  await expect(app.getByText('لا أخطاء مسجلة')).toBeVisible();
  const kept = await app.evaluate(() => document.documentElement.outerHTML + JSON.stringify({ ...localStorage }));
  expect(kept).not.toContain(TOKEN.slice(10));
});

test('notices of a page are switched off for good, also when the switch is tapped twice', async () => {
  const { phone } = await signedInPhone();
  const app = await openApp(phone);
  await openService(app, 'Instagram');
  const notices = app.getByRole('switch');
  await notices.dblclick();
  await expect(app.locator('#toast')).toContainText('حُفظ تفضيل الإشعارات');
  await platformIs('refusing', { path: '/api/vorla/social-links/' });
  await notices.click();
  await expect(app.locator('#toast')).toContainText('تعذّر حفظ تفضيل الإشعارات');
  await expect(notices).toHaveAttribute('aria-checked', 'false');
});

async function openService(app: Page, name: string): Promise<void> {
  await goTo(app, 'التكاملات');
  await expect(app.getByText('آخر فحص')).toBeVisible();
  await app.getByRole('button', { name, exact: true }).click();
}
