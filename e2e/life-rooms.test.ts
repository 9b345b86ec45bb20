import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, openForm, platformIs, send, signedInPhone } from './app';

const RECORDS = '/api/vorla/attendance/records';
const EMPLOYEES = '/api/vorla/attendance/employees';

async function openRoom(app: Page, name: string): Promise<void> {
  await send(app, `افتح ${name}`);
  await app.clock.runFor(1000);
}

test('ten check-ins in a row on a slow platform, with the keyboard open, lose nothing and stay in place', async () => {
  const { phone } = await signedInPhone();
  const names = Array.from({ length: 10 }, (_, place) => `موظف ${place + 1}`);
  for (const name of names) await phone.request.post(EMPLOYEES, { data: { name } });
  const app = await openApp(phone);
  await openRoom(app, 'سجل الدوام');
  const form = app.locator('#attRecSaveBtnForm');
  const save = app.locator('#attRecSaveBtn');
  const field = (label: string) => form.getByLabel(label);
  await openForm(app, 'attRecSaveBtn');
  await field('وقت الحضور').scrollIntoViewIfNeeded();
  await app.setViewportSize({ width: 360, height: 420 });
  await platformIs('slow', { seconds: 1, path: '/api/vorla/attendance' });

  const yesterday = new Date(Date.now() - 86_400_000).toISOString().slice(0, 10);
  await field('التاريخ').fill(yesterday);
  const top = async () => Math.round((await form.boundingBox())?.y ?? 0);
  let before: number | undefined;
  for (const name of names) {
    // The last one is still on its way.
    await field('اسم الموظف').selectOption(name);
    await field('وقت الحضور').fill('08:00');
    before ??= await top();
    expect(await top()).toBe(before);
    await expect(async () => {
      await app.clock.runFor(500);
      await expect(save).toHaveAttribute('aria-disabled', 'false', { timeout: 50 });
    }).toPass();
    await save.dispatchEvent('click');
  }
  await expect(app.locator('#attRecords .list-row')).toHaveCount(10);
  const { records } = await (await phone.request.get(RECORDS)).json();
  expect(new Set(records.map(({ employeeId }: { employeeId: number }) => employeeId)).size).toBe(10);
  const days = records.map(({ date, checkIn }: Record<string, string>) => `${date} ${checkIn}`);
  expect([...new Set(days)]).toEqual([`${yesterday} 08:00`]);
});

test('a design is made in the studio, found in its room and opened again', async () => {
  const { phone } = await signedInPhone();
  const app = await openApp(phone);
  await openRoom(app, 'تصاميمي');
  const opened = phone.waitForEvent('page');
  await app.getByRole('button', { name: 'تصميم جديد في الاستوديو' }).click();
  const studio = await opened;
  await studio.getByLabel('Title').fill('إعلان العيد');
  await studio.getByLabel('Words').fill('عيد مبارك');
  await studio.getByRole('button', { name: 'Save' }).click();
  await expect(studio.getByRole('status')).toContainText('Saved');

  const room = await openApp(phone);
  await openRoom(room, 'تصاميمي');
  const reopened = phone.waitForEvent('page');
  await room.getByRole('button', { name: 'افتحه في الاستوديو' }).click();
  await expect((await reopened).getByLabel('Words')).toHaveValue('عيد مبارك');
  await room.getByRole('button', { name: 'حذف: إعلان العيد' }).click();
  await expect(room.locator('#designsList .left')).toContainText('إعلان العيد');
});

test('a question about the region goes to the conversation with the profession that the user agreed to', async () => {
  const { phone } = await signedInPhone();
  await phone.request.patch('/api/auth/profile', { data: { professions: ['معلمة', 'كاتبة'] } });
  const app = await openApp(phone);
  await openRoom(app, 'سجل الدوام');
  await openForm(app, 'attProfBtn');
  await app.getByLabel('اسم المهنة').fill('خباز');
  await openForm(app, 'regionSectionBtn');
  await app.getByLabel('اسم المنطقة').fill('إربد');
  await app.getByRole('button', { name: 'خصوصية منطقتي' }).click();
  await expect(app.getByRole('dialog')).toContainText('معلمة، كاتبة');
  await app.getByRole('button', { name: 'إلغاء' }).click();
  await expect(app.getByRole('log').getByText('مهنتك المحفوظة: معلمة')).toContainText('ليست عندي بيانات سوق عن إربد');
});

test('a double tap deletes one employee, however fast the platform answers', async () => {
  const { phone } = await signedInPhone();
  for (const name of ['سامر', 'رنا', 'ليث']) await phone.request.post(EMPLOYEES, { data: { name } });
  const app = await openApp(phone);
  await openRoom(app, 'سجل الدوام');
  await app.getByRole('button', { name: 'حذف: سامر' }).dblclick({ delay: 60 });
  await expect(app.locator('#attEmployees .list-row:not(.left)')).toHaveCount(2);
  expect((await (await phone.request.get(EMPLOYEES)).json()).employees).toHaveLength(2);
});

test('an app that was left open overnight is of today, and keeps what was typed', async () => {
  const { phone } = await signedInPhone();
  await phone.clock.setSystemTime(new Date('2027-01-31T19:00:00Z'));
  const app = await openApp(phone);
  await openRoom(app, 'الحياة اليومية');
  await openForm(app, 'hbAddExpense');
  const expense = app.locator('#hbAddExpenseForm');
  await expense.getByLabel('ملاحظة').fill('خبز');
  await openForm(app, 'dayPlan');
  await app.locator('#dayPlanItem').fill('موعد الطبيب');
  await app.getByRole('button', { name: 'أضف البند' }).click();
  await app.clock.fastForward('10:00:00');
  await expect(expense.getByLabel('التاريخ')).toHaveValue('2027-02-01');
  await expect(expense.getByLabel('ملاحظة')).toHaveValue('خبز');
  await app.getByRole('button', { name: 'احفظ خطة اليوم' }).click();
  await expect(async () => {
    const { plan } = await (await phone.request.get('/api/vorla/batch11a/day-plan?day=2027-02-01')).json();
    expect(plan?.items).toEqual(['موعد الطبيب']);
  }).toPass();
});
