import { test } from 'vitest';
import { expect, openApp, platformIs, signedInPhone } from './app';

test('a skill of the catalogue runs after the user’s word, and a wish goes to the administrator once', async () => {
  const { phone: user } = await signedInPhone();
  const app = await openApp(user);
  const openWorkshop = () => app.evaluate(() => document.querySelector<HTMLElement>('#skillsChip button')?.click());
  await openWorkshop();
  await app.getByText('ملف مهارات المصنع (516)').click();
  const skill = app.locator('.skill', { hasText: 'عدّ كلمات النص وحروفه' });
  await expect(skill).toContainText('تعريف فقط — غير مثبتة');
  await skill.getByRole('button').click();
  await expect(skill.getByRole('button')).toHaveText('تم إرسال الطلب');
  const { pending } = await (await user.request.get('/api/approvals')).json();
  expect(await user.request.post(`/api/approvals/${pending[0].id}/approve`, { data: {} })).toBeOK();
  await openWorkshop();
  await expect(skill).toContainText('مثبتة حياً');
  await expect(app.locator('#workshopCounts')).toContainText('516 — المثبتة حياً: 1');

  await app.getByLabel('وصف المهارة المطلوبة').fill('أريد أن أعرف عدد كلمات خطبتي');
  const status = app.locator('#fndStatus');
  const send = app.getByRole('button', { name: 'أرسل طلب الإنشاء إلى المصنع' });
  await platformIs('losing', { path: '/api/skills/real/request' });
  await send.click();
  await app.clock.runFor(11_000);
  await expect(status).not.toBeEmpty();
  await expect(status).not.toContainText('لم يُرسَل');
  await platformIs('normal');
  await send.click();
  await expect(status).toContainText('ينتظر قرار الأدمن');
  const { count } = await (await user.request.get('/api/skills/real/pending-count')).json();
  expect(count).toBe(1);
});
