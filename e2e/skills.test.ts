/*
 * Has a skill installed and used, sends a wish for a new one over a lossy line, and tries the
 * guide's own examples. The tests act through the app and then ask the platform for its side: open
 * approvals, waiting wishes and the turns the assistant has taken. An approval given there shows
 * in the app once the workshop is opened again.
 */
import { test } from 'vitest';
import { expect, goTo, openApp, platformIs, send, signedInPhone, turnsOf } from './app';

test('a skill of the catalogue runs after the user’s word, and a wish goes to the administrator once', async () => {
  const { phone: user } = await signedInPhone();
  const app = await openApp(user);
  // Until the catalogue has come it leads elsewhere.
  const openWorkshop = () => app.locator('#skillsChip button', { hasText: '516' }).dispatchEvent('click');
  await openWorkshop();
  await app.getByText('ملف مهارات المصنع (516)').click();
  const skill = app.locator('.skill', { hasText: 'عدّ كلمات النص وحروفه' });
  await expect(skill).toContainText('تعريف فقط — غير مثبتة');
  await skill.getByRole('button').click();
  await expect(skill.getByRole('button')).toHaveText('تم إرسال الطلب');
  // The request made by the tap has to be on the platform first, which the button's changed text
  // above makes sure of.
  const { pending } = await (await user.request.get('/api/approvals')).json();
  expect(await user.request.post(`/api/approvals/${pending[0].id}/approve`, { data: {} })).toBeOK();
  await openWorkshop();
  await expect(skill).toContainText('مثبتة حياً');
  await expect(app.locator('#workshopCounts')).toContainText('516 — المثبتة حياً: 1');

  await app.getByLabel('وصف المهارة المطلوبة').fill('أريد أن أعرف عدد كلمات خطبتي');
  const status = app.locator('#fndStatus');
  const sendWish = app.getByRole('button', { name: 'أرسل طلب الإنشاء إلى المصنع' });
  await platformIs('losing', { path: '/api/skills/real/request' });
  await sendWish.click();
  // Lets the app's timers run out. It has to say something then, but not that nothing was sent,
  // since the wish may have arrived.
  await app.clock.runFor(11_000);
  await expect(status).not.toBeEmpty();
  await expect(status).not.toContainText('لم يُرسَل');
  await platformIs('normal');
  await sendWish.click();
  await expect(status).toContainText('ينتظر قرار الأدمن');
  const { count } = await (await user.request.get('/api/skills/real/pending-count')).json();
  // Sent twice, counted once.
  expect(count).toBe(1);

  await goTo(app, 'محادثة جديدة');
  await send(app, 'عد كلمات النص: صباح الخير يا عمّان');
  // Only the words after the colon count, and there are four of them.
  await expect(app.getByRole('log')).toContainText('الكلمات: 4');
});

test('what the guide says that the app does is carried out without the assistant', async () => {
  const { phone: user, email } = await signedInPhone();
  const app = await openApp(user);
  const { sections } = await (await user.request.get('/api/vorla/guide')).json();
  for (const { example } of sections[1].services) {
    await send(app, example);
    // The first twelve characters are enough to know the message by.
    await expect(app.locator('.msg.user').last()).toContainText(example.slice(0, 12));
    await expect(app.locator('.msg.bexaro')).not.toHaveCount(0);
    // A fresh conversation for each example, or an earlier answer would satisfy the check for the
    // next one.
    await goTo(app, 'محادثة جديدة');
  }
  expect(await turnsOf(email)).toBe(0);
  const { automations, customButtons } = await app.evaluate(() => window.BexaroStore.state);
  expect([automations.length, customButtons.length]).toEqual([2, 1]);
});
