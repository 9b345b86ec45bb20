/*
 * Leads one conversation through a shopping list, an expense with its correction and two
 * reminders, then reads the outcome from another phone of the same account. `platformIs` and a
 * route on the browser context disturb answers on the way. The steps build on each other, and the
 * closing checks count what the whole conversation has left.
 */
import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, phone, platformIs, send, signedInPhone } from './app';

const DAY_MS = 86_400_000;

test('what was said on one phone stands on the other, once, though answers got lost and the app ended', async () => {
  const { phone: first, email } = await signedInPhone();
  let app = await openApp(first);
  await say(app, 'ضيفي عالمشتريات كيلوين بندورة وربطة خبز', 'أضفت إلى قائمتك: بندورة 2 كيلو، ربطة خبز.');
  await say(app, 'جبت الخبز', 'شطبت من قائمتك: ربطة خبز.');
  await platformIs('losing', { path: '/api/vorla/assistant', count: 1 });
  await say(app, 'دفعت 12 دينار ونص بنزين', 'سجّلت 12.5 دينار: بنزين، اليوم.');
  await say(app, 'لا، 13', 'سجّلت 13 ديناراً: بنزين، اليوم.');

  await send(app, 'ذكّرني بطلب الزبون');
  await app
    .getByRole('log')
    .getByRole('button', { name: /^غداً .* 9 صباحاً$/ })
    .click();
  await app.getByRole('button', { name: 'إرسال', exact: true }).click();
  await expect(app.getByRole('log')).toContainText(/سأذكّرك غداً .* الساعة 9 صباحاً: طلب الزبون\./);

  // The account makes this one, and the app ends before it hears of it.
  const day = new Date(Date.now() + 7 * DAY_MS).toISOString().slice(0, 10);
  let isMade = false;
  const asksAfterIt = new Promise<void>((resolve) => {
    void first.route('**/api/automations', async (route) => {
      // Once the reminder is made, the next request that is not a POST settles the promise and is
      // left hanging, so the app closes while still waiting.
      if (route.request().method() !== 'POST') return isMade ? resolve() : route.fallback();
      // The server gets the request and answers before `abort` shows the app a failure; aborting
      // first would leave nothing on the account.
      await route.fetch();
      isMade = true;
      await route.abort();
    });
  });
  await send(app, `تذكير مرة واحدة: طبيب الأسنان ${day} 17:00`);
  await asksAfterIt;
  await app.close();
  // Routes belong to the context, which outlives the page, so the reopened app would run into the
  // same handler.
  await first.unrouteAll({ behavior: 'ignoreErrors' });
  app = await openApp(first);
  await expect(app.getByRole('log')).toContainText('تذكيرك مضبوط من قبل');

  const second = await phone({ seenLogin: true });
  expect(await second.request.post('/api/auth/login', { data: { email, password: 'a good password' } })).toBeOK();
  const other = await openApp(second);
  await goTo(other, 'الحياة اليومية');
  // The array demands exactly one item, so doubled tomatoes or bread still on the list would fail.
  await expect(other.locator('#hsList li')).toHaveText([/بندورة.*2 كيلو/s]);
  await expect(other.locator('#hbExpenses li')).toHaveText([/بنزين.*13/s]);
  await goTo(other, 'بيت بكسارو');
  await other.locator('#automationsEntry').click();
  await expect(other.locator('#automationsList li')).toHaveText([/طلب الزبون/, /طبيب الأسنان/]);
});

async function say(app: Page, sentence: string, answer: string): Promise<void> {
  await send(app, sentence);
  await expect(app.getByRole('log')).toContainText(answer);
}
