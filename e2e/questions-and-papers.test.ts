import { test } from 'vitest';
import { expect, goTo, linkMailbox, openApp, phone, platformIs, send, signedInPhone } from './app';

test('a question answered without a network reaches the account when the network is back', async () => {
  const user = await signedInPhone();
  const app = await openApp(user.phone);
  await send(app, 'أرني بطاقات قرار');
  const strip = app.locator('#decisionCardsStrip');
  await strip.getByRole('button', { name: 'سؤال يحتاج قرارك' }).click();

  await user.phone.setOffline(true);
  await strip.getByRole('button', { name: 'ظهرًا' }).click();
  await strip.getByRole('button', { name: 'حفظ الإجابة' }).first().click();
  await expect(strip).toContainText('حُفظت على هذا الجهاز — بانتظار المزامنة');
  await user.phone.setOffline(false);
  await expect(strip).toContainText('حُفظت الإجابة على حسابك');
  const { decisions } = await (await user.phone.request.get('/api/vorla/decisions?status=open')).json();
  expect(decisions).toHaveLength(1);
});

test('an opened conversation shows its newest message, whatever waits below it', async () => {
  const app = await openApp((await signedInPhone()).phone);
  const experts = app.locator('#expertCardsStrip');
  await send(app, 'أرني خبير');
  await expect(experts).toBeVisible();
  await send(app, 'أرني بطاقات قرار');
  await expect(app.getByRole('log').getByText('عندي سؤالان لك.')).toBeInViewport();
  await app.reload();
  await app.clock.runFor(3600);
  await expect(experts).toBeVisible();
  await expect(app.getByRole('log').getByText('عندي سؤالان لك.')).toBeInViewport();
});

test('an approval whose answer is lost is shown as it is', async () => {
  const user = await signedInPhone();
  await linkMailbox(user.phone);
  const app = await openApp(user.phone);
  await send(app, 'أرني طلب تنفيذ');
  await expect(app.getByRole('log')).toContainText('الطلب في ديوان الموافقات');
  await goTo(app, 'ديوان الموافقات');
  const requests = app.locator('#apprPlatformList');
  await expect(requests).toContainText('إرسال عرض السعر إلى سلمى');
  await platformIs('losing', { path: '/api/approvals/' });
  const mail = requests.getByRole('article').filter({ hasText: 'إرسال عرض السعر إلى سلمى' });
  await mail.getByRole('button', { name: 'هذه المرة فقط' }).click();
  await expect(requests).not.toContainText('إرسال عرض السعر إلى سلمى');
  await expect(requests).toContainText('حفظ بطاقة في الذاكرة');
});

test('a guest’s button works at once and moves to the account that signs in', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await send(app, 'أضف زر: ذاكرتي — افتح الذاكرة');
  await expect(app.getByRole('log')).toContainText('أضفت زر «ذاكرتي»');
  await app.getByRole('button', { name: 'ذاكرتي', exact: true }).click();
  await expect(app.getByRole('heading', { name: 'غرفة الذاكرة' })).toBeVisible();

  const account = { name: 'سلمى', email: 'buttons@example.com', password: 'a good password', businessName: 'مخبز' };
  await app.request.post('/api/auth/register', { data: account });
  await app.evaluate(() => window.BexaroBridge.setRole('client', 'سلمى', 'buttons@example.com'));
  await app.getByRole('button', { name: 'انقلها إلى حسابي' }).click();
  await expect(app.locator('#toast')).toContainText('1 من 1');
  const { buttons } = await (await app.request.get('/api/buttons')).json();
  expect(buttons).toMatchObject([{ name: 'ذاكرتي', action: { kind: 'room', roomId: 'memory' } }]);
});
