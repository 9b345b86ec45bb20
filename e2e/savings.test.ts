/*
 * Checks that savings are neither doubled nor dropped by lost answers, restarts and a spell
 * without a network. Both tests enter goals and deposits through the app's own forms with
 * `fillIn`. `openSavingGoals` opens a new page in a given context, and since the context keeps its
 * storage when a page closes, that acts as a restart of the same phone. Totals are then compared
 * across two phones of one account.
 */
import type { BrowserContext, Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, phone, platformIs, signedInPhone } from './app';

test('a goal and a deposit whose answers were lost are on the account once, and on both phones', async () => {
  const { phone: first, email } = await signedInPhone();
  const app = await openSavingGoals(first);
  // Also the answer that would tell that it has arrived.
  await platformIs('losing', { path: '/api/vorla/savings/savings-goals', count: 2 });
  // Arabic digits with a thousands separator have to be read as 1200, which the pattern after the
  // restart expects.
  await fillIn(app, 'هدف ادخار جديد', { 'عنوان الهدف': 'عمرة الوالدة', 'المبلغ المستهدف': '١٬٢٠٠' });
  await expect(app.locator('#toast')).toContainText('حُفظ على الجهاز فقط');
  await app.close();

  const restarted = await openSavingGoals(first);
  const goal = /عمرة الوالدة — 0 \/ 1200/;
  await expect(restarted.locator('#dockPanel')).toContainText(goal);
  // Also the answer that would tell that it has arrived.
  await platformIs('losing', { path: '/api/vorla/savings/savings-goals', count: 2 });
  // The comma is a decimal sign here: the deposit has to count as 12.5, not 125.
  await fillIn(restarted, 'أضف مبلغاً مدخراً', { 'المبلغ الذي ادخرته': '12,5' });
  await expect(restarted.locator('#toast')).toContainText('حُفظ على الجهاز فقط');
  await restarted.close();

  // The account has it, but another phone may have added as much.
  const asked = (await openSavingGoals(first)).locator('#dockPanel');
  await expect(asked).toContainText('لم يصل جواب عن إضافة 12.5. مجموع المدّخر على حسابك الآن 12.5');
  // Saying that the amount is there has to settle the question without another deposit: the total
  // below stays 12.5 and does not become 25.
  await asked.getByRole('button', { name: 'نعم، المبلغ موجود' }).click();
  await expect(asked).not.toContainText('لم يصل جواب');

  const second = await phone({ seenLogin: true, role: 'user', userName: 'Salma', userEmail: email });
  const proof = { email, password: 'a good password' };
  expect(await second.request.post('/api/auth/login', { data: proof })).toBeOK();
  for (const one of [first, second]) {
    const panel = (await openSavingGoals(one)).locator('#dockPanel');
    await expect(panel.locator('.row')).toHaveCount(1);
    await expect(panel).toContainText('عمرة الوالدة — 12.5 / 1200');
  }
});

test('what was saved without a network comes on top of what another phone has saved since', async () => {
  const { phone: first, email } = await signedInPhone();
  const app = await openSavingGoals(first);
  await fillIn(app, 'هدف ادخار جديد', { 'عنوان الهدف': 'عمرة الوالدة', 'المبلغ المستهدف': '1200' });
  const second = await phone({ seenLogin: true, role: 'user', userName: 'Salma', userEmail: email });
  // The cookies bring the first phone's session along, so this one needs no login request.
  await second.addCookies(await first.cookies());
  // Opened before either deposit, so both phones start from 0.
  const other = await openSavingGoals(second);
  await first.setOffline(true);
  await fillIn(app, 'أضف مبلغاً مدخراً', { 'المبلغ الذي ادخرته': '5' });
  await expect(app.locator('#toast')).toContainText('حُفظ على الجهاز فقط');
  await fillIn(other, 'أضف مبلغاً مدخراً', { 'المبلغ الذي ادخرته': '40' });
  await expect(other.locator('#dockPanel')).toContainText('40 / 1200');
  await first.setOffline(false);
  // The offline 5 is added to the 40 saved meanwhile, giving 45; a total worked out offline and
  // sent as it was would have left 5.
  await expect(app.locator('#dockPanel')).toContainText('عمرة الوالدة — 45 / 1200');
  // The screen may be ahead of the account, so the request is repeated until the sum is there.
  await expect(async () => {
    const { goals } = await (await second.request.get('/api/vorla/savings/savings-goals')).json();
    expect(goals).toMatchObject([{ savedAmount: 45 }]);
  }).toPass();
});

async function openSavingGoals(on: BrowserContext): Promise<Page> {
  const app = await openApp(on);
  // Listening starts before the taps that cause the request, or a quick answer could be missed.
  const pulled = app.waitForResponse(/savings-goals$/);
  await app.getByRole('tab', { name: 'المزيد' }).click();
  await app.getByRole('button', { name: 'التوفير' }).click();
  await app.getByRole('tab', { name: 'الادخار' }).click();
  await pulled;
  return app;
}

async function fillIn(app: Page, form: string, typed: Record<string, string>): Promise<void> {
  await app.getByRole('button', { name: form }).click();
  for (const [label, text] of Object.entries(typed)) await app.getByLabel(label).fill(text);
  // Names match by substring unless `exact` is set, and this word is also part of longer button
  // names.
  await app.getByRole('button', { name: 'حفظ', exact: true }).click();
}
