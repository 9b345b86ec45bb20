/*
 * Follows work that the user hands over, from the request through the signed approval to its
 * outcome, and compares what the page says with what the platform's own API has recorded. Several
 * tests use giveToExperts, which stops at the unsigned paper, so that each can then sign it,
 * change it or disturb the connection first. The API is read through the phone's own browser
 * context, and therefore with the same session as the page.
 */
import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, linkMailbox, openApp, phone, platformIs, send, signedInPhone } from './app';

/**
 * Playwright refuses to click when a name fits several elements, so the first in document order is
 * taken; exact keeps out longer names that contain this one.
 */
const tap = (app: Page, name: string) => app.getByRole('button', { name, exact: true }).first().click();

async function openFromDrawer(app: Page, name: string): Promise<void> {
  await tap(app, 'القائمة');
  await tap(app, name);
}

/** Up to the paper on which the user signs. */
async function giveToExperts(app: Page, task: string): Promise<void> {
  await openFromDrawer(app, 'الخبراء');
  await tap(app, 'السماح');
  // The click doesn't wait for the consent to take effect, so the task is written only once the
  // status shows it.
  await expect(app.locator('#expertConsentStatus')).toContainText('مسموح');
  await app.getByLabel('اكتب مهمتك، مثلاً').fill(task);
  await tap(app, 'حلّل المهمة');
  await tap(app, 'بدء المهمة');
  // A task without a step that needs approval would time out here.
  await app.getByText('وصلت ورقة موافقة جديدة').waitFor();
}

test('the experts send one mail, although its answer is lost and the app is closed in the middle', async () => {
  const user = await signedInPhone();
  await linkMailbox(user.phone);
  const app = await openApp(user.phone);
  await giveToExperts(app, 'أرسل بريداً إلى سلمى فيه عرض السعر');
  // Set only after the paper exists, so that the single disturbance meets the step that the
  // approval starts and not an earlier call.
  await platformIs('losing', { path: '/api/vorla/assistant', count: 1 });
  await tap(app, 'ديوان الموافقات');
  await app.getByRole('button', { name: /^أوافق: / }).click();
  await openFromDrawer(app, 'الخبراء');
  // The step looks failed to the user because its answer never came, which is just when a
  // repetition could send the mail twice.
  await app.getByRole('button', { name: /عرض السعر.*فشلت/ }).click();
  await app.getByRole('button', { name: /^إعادة الخطوة: / }).click();
  await expect(app.getByText('المنصة تطلب موافقة قبل إكمال الخطوة')).toBeVisible();

  await app.reload();
  // The page's clock is controlled: this runs 3.6 seconds of its timers without waiting for them.
  await app.clock.runFor(3600);
  const { requests } = await (await user.phone.request.get('/api/assistant/requests')).json();
  // The lost attempt and its repetition must have left one open request, not two.
  expect(requests).toHaveLength(1);
  // The approval is given at the platform, past the page, so the app has to learn of it when the
  // task is resumed.
  await user.phone.request.post(`/api/approvals/${requests[0].id}/approve`, { data: {} });
  await openFromDrawer(app, 'الخبراء');
  // After the reload the task may show as paused or as waiting for approval; it can be resumed
  // from either.
  await app.getByRole('button', { name: /عرض السعر.*متوقفة مؤقتاً|عرض السعر.*بانتظار الموافقة/ }).click();
  await tap(app, 'استئناف');
  await expect(app.getByText('انتهت المهمة')).toBeVisible();
  await expect(app.getByText('أُرسل «إرسال بريد»')).toBeVisible();
  const { recent } = await (await user.phone.request.get('/api/assistant/requests')).json();
  // The page's own message would look the same after two mails, so the platform's record is
  // counted.
  expect(recent).toHaveLength(1);
});

test('a changed and signed paper carries out its own words, and nothing sends the old ones again', async () => {
  const user = await signedInPhone();
  await linkMailbox(user.phone);
  const app = await openApp(user.phone);
  // Two of its steps are signed: the one that builds, and the one that sends.
  await giveToExperts(app, 'ابنِ صفحة ويب لمشروع، وأرسل رسالة لسامر فيها 500 دينار');
  await tap(app, 'ديوان الموافقات');
  await app.getByRole('button', { name: /^عدّل الورقة: / }).click();
  const wording = app.getByLabel('ما سيفعله بكسارو');
  // Changes both the recipient and the sum, 500 to 50. If the wording lacked the old phrase,
  // replace would return it unchanged and the checks for the new name would fail.
  await wording.fill((await wording.inputValue()).replace('لسامر فيها 500', 'لرنا فيها 50'));
  const sent: string[] = [];
  // Listening starts before the save, so the bodies of the save, of both approvals and of whatever
  // follows are collected.
  app.on('request', (request) => sent.push(request.postData() ?? ''));
  await tap(app, 'حفظ');
  for (let papers = 0; papers < 2; papers++) await app.getByRole('button', { name: /^أوافق: / }).click();
  await expect(app.locator('#apprPlatformList')).toContainText('أرسل رسالة لرنا فيها 50 دينار');
  // Finding the new name first proves that bodies were recorded; on an empty list the next check
  // would pass for nothing.
  expect(sent.join()).toContain('رنا');
  expect(sent.join()).not.toContain('سامر');
});

test.each(['a guest', 'an account'])('what nobody can do for %s is nowhere called done', async (who) => {
  const user = who === 'a guest' ? await phone({ seenLogin: true }) : (await signedInPhone()).phone;
  const app = await openApp(user);
  await openFromDrawer(app, 'طابور الطلبات');
  for (const task of ['احجز طاولة لأربعة', 'أرسل رسالة إلى سامر']) {
    await app.getByLabel('طلبك من بكسارو').fill(task);
    await tap(app, 'أضف إلى الطابور');
    // Narrowed to the task's own row, as the failed row of the previous round is still in the
    // list.
    const row = app.locator('#queueList .list-row').filter({ hasText: task });
    await row.getByRole('button', { name: /^شغّل/ }).click();
    await expect(row).toContainText('فشل');
  }
  // Checked only after both rows have failed, since a list still at work would pass at once.
  await expect(app.locator('#queueList')).not.toContainText(/منجز|أُرسل/);

  await giveToExperts(app, 'حوّل 500 دينار لسامر');
  await tap(app, 'ديوان الموافقات');
  await app.getByRole('button', { name: /^أوافق: / }).click();
  await expect(app.locator('#toast')).toContainText('توقف التنفيذ');
  await openFromDrawer(app, 'الخبراء');
  await expect(app.getByRole('button', { name: /حوّل 500 دينار/ })).toContainText('فشلت');

  await openFromDrawer(app, 'سجل نشاط الوكيل');
  // A guest is told to sign in, while an account sees an empty log. Waiting for either text
  // ensures that the log has been drawn before the next line looks for what must be absent.
  await expect(app.locator('#activityLogRoot')).toContainText(who === 'a guest' ? 'سجّل' : 'لا نشاط');
  await expect(app.locator('#activityLogRoot')).not.toContainText('أُنجزت');
});

test('what the demonstrations of the assistant promise is there once it was approved', async () => {
  const user = (await signedInPhone()).phone;
  await linkMailbox(user);
  const app = await openApp(user);
  for (const request of ['أرني طلب تنفيذ', 'أرني خبير']) {
    await send(app, request);
    // The reply has to mention the approval before the next request is sent, so that the two don't
    // overlap.
    await expect(app.getByRole('log').locator('.msg').last()).toContainText('موافقت');
  }
  await goTo(app, 'ديوان الموافقات');
  const papers = app.locator('#apprPlatformList').getByRole('article');
  // The two requests together produce three papers.
  await expect(papers).toHaveCount(3);
  // Each approval removes a paper, so the first is always the next one; waiting for 2, 1 and then
  // 0 keeps a click from hitting a paper that is about to vanish.
  for (let left = 2; left >= 0; left--) {
    await papers.first().getByRole('button', { name: 'هذه المرة فقط' }).click();
    await expect(papers).toHaveCount(left);
  }
  // Searching the whole answer as text finds the words wherever they stand in its structure.
  const read = async (path: string) => JSON.stringify(await (await user.request.get(path)).json());
  expect(await read('/api/memory/items')).toContain('سلمى تنتظر عرض السعر');
  expect(await read('/api/vorla/expert-cards')).toContain('اشرب كوب ماء');
  expect(await read('/api/assistant/requests')).not.toContain('failed');
});

test.each(['America/Los_Angeles', 'Pacific/Auckland'])(
  'in %s an automation keeps to the clocks in Amman',
  async (zone) => {
    // The time set below is 01:30 on 2 March in Amman, but 14:30 on 1 March in Los Angeles and
    // 11:30 on 2 March in Auckland, so reading the device's own clock would go wrong in both
    // zones.
    const guest = await phone({ seenLogin: true }, zone);
    // In Amman the next day has begun.
    await guest.clock.setSystemTime('2027-03-01T22:30:00Z');
    const app = await openApp(guest);
    await app.evaluate(() => window.BexaroBridge.setRole('guest'));
    await app.getByRole('textbox', { name: 'رسالة' }).fill('افتح غرفة: الأتمتة');
    await app.getByRole('button', { name: 'إرسال', exact: true }).click();

    const list = app.locator('#automationsList');
    await app.getByLabel('الوقت (بتوقيت عمّان)').fill('02:00');
    await app.getByRole('button', { name: 'أنشئ الأتمتة' }).dblclick();
    // In Amman 02:00 is half an hour ahead, hence today; by either device's clock it has already
    // passed.
    await expect(list).toContainText('اليوم الساعة 02:00');
    await app.getByLabel('تذكير بالشات / الأتمتة').selectOption('chat_reminder');
    await app.getByLabel('التكرار').selectOption('once');
    await app.getByLabel('نص التذكير').fill('الدواء');
    const moment = app.getByLabel('التاريخ والوقت (بتوقيت عمّان)');
    // Half an hour ago in Amman, though still to come by the clock in Los Angeles.
    await moment.fill('2027-03-02T01:00');
    await tap(app, 'أنشئ الأتمتة');
    await expect(app.locator('#toast')).toContainText('هذا الوقت مضى');
    // Still to come in Amman, though already past by the clock in Auckland.
    await moment.fill('2027-03-02T09:00');
    await tap(app, 'أنشئ الأتمتة');
    await expect(list).toContainText('المرة القادمة: 02/03/2027 09:00');
    // The daily automation and the reminder: the double click added no second one, and the refused
    // time left nothing behind.
    await expect(list.getByRole('button')).toHaveCount(2);
  },
);

test('a double tap queues one request', async () => {
  const user = await signedInPhone();
  const app = await openApp(user.phone);
  await openFromDrawer(app, 'طابور الطلبات');
  // The delay keeps the first request under way while the second tap lands.
  await platformIs('slow', { path: '/api/vorla/request-queue', seconds: 1, count: 1 });
  await app.getByLabel('طلبك من بكسارو').fill('رتّب مواعيد الغد');
  await app.getByRole('button', { name: 'أضف إلى الطابور' }).dblclick();
  await expect(app.locator('#queueList')).toContainText('رتّب مواعيد الغد');
  const { queue } = await (await user.phone.request.get('/api/vorla/request-queue')).json();
  expect(queue).toHaveLength(1);
});
