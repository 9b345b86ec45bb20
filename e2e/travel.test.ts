/*
 * Checks that the travel room keeps its records, reminders and place on the screen through lost
 * answers, deletions and a restart. The tests act through the forms and then ask the account
 * itself what it holds, since a toast or a list may be ahead of it. openTravel brings a phone's
 * browser context to the room; called again on the same context, it serves as a restart with the
 * stored state.
 */
import type { BrowserContext, Page } from 'playwright';
import { test } from 'vitest';
import { travelPlace } from '../src/store/records/travel';
import { expect, goTo, openApp, openForm, phone, platformIs, signedInPhone } from './app';

test('a hotel whose answer was lost and its approval are on both phones once, and the other forms keep their texts', async () => {
  const { phone: first, email } = await signedInPhone();
  const app = await openTravel(first);
  await openForm(app, 'trvAddFlight');
  // This form is left open and unsent. Adding and approving the hotel must not empty it, which is
  // checked before the page closes.
  await app.getByLabel('رقم الرحلة').fill('RJ100');
  // Also the answer that would tell that it has arrived.
  await platformIs('losing', { path: '/api/vorla/travel/hotels', count: 2 });
  await openForm(app, 'trvAddHotel');
  await app.getByLabel('اسم الفندق').fill('فندق البتراء');
  // Arabic digits with the Arabic decimal sign; after the restart the total has to read 145.5.
  await app.locator('#trvAddHotelForm').getByLabel('الإجمالي').fill('١٤٥٫٥');
  await app.getByRole('button', { name: 'أضف عرض فندق' }).click();
  await expect(app.locator('#roomBody b', { hasText: 'فندق البتراء' })).toBeInViewport();
  await expect(app.locator('#toast')).toContainText('محفوظ على هذا الجهاز فقط');
  await app.getByRole('button', { name: 'أوافق على الإجمالي' }).click();
  await expect(app.getByLabel('رقم الرحلة')).toHaveValue('RJ100');
  await app.close();

  const restarted = await openTravel(first);
  await expect(restarted.locator('#roomBody')).toContainText('الإجمالي: 145.5');
  const second = await phone({ seenLogin: true, role: 'user', userName: 'Salma', userEmail: email });
  const proof = { email, password: 'a good password' };
  expect(await second.request.post('/api/auth/login', { data: proof })).toBeOK();
  // The hotel and its approval go out in the background after the restart, so the whole check is
  // repeated until it passes. The array must match in length too: a hotel that was sent twice
  // fails here.
  await expect(async () => {
    const { hotels } = await (await second.request.get('/api/vorla/travel/hotels')).json();
    expect(hotels).toMatchObject([{ status: 'review_approved' }]);
  }).toPass();
  const hotels = (await openTravel(second)).locator('.room-card', { hasText: 'عروض الفنادق' }).locator('.list-row');
  await expect(hotels).toHaveCount(1);
  await expect(hotels).toContainText('وافقت على الإجمالي');
});

test('a morning reminder that got another time, or whose last flight has gone, can be ended with one tap', async () => {
  const { phone: mine } = await signedInPhone();
  const app = await openTravel(mine);
  const times = async () => {
    const { automations } = await (await mine.request.get('/api/automations')).json();
    return automations.map(({ time }: { time: string }) => time);
  };
  await openForm(app, 'trvAddFlight');
  await app.getByLabel('رقم الرحلة').fill('RJ100');
  await app.locator('#trvAddFlight').click();
  await openForm(app, 'trvFlightReminder');
  const toast = app.locator('#toast');
  // The second round changes 07:00 to 08:30. Both are then on the account, until the toast's
  // button deletes the earlier one.
  for (const time of ['07:00', '08:30']) {
    await app.locator('#trvFlightReminderForm-time').fill(time);
    await app.locator('#trvFlightReminder').click();
    await expect.poll(times).toContain(time);
  }
  await expect(toast).toContainText('الساعة 07:00');
  await toast.getByRole('button', { name: 'احذف السابق' }).click();
  await expect.poll(times).toEqual(['08:30']);

  await app.getByRole('button', { name: 'حذف: RJ100' }).click();
  await toast.getByRole('button', { name: 'احذفه أيضاً' }).click();
  await expect.poll(times).toEqual([]);
});

test('the next place stays under the next tap when the summary above the list gets shorter', async () => {
  // One event and one place, so that deleting the event takes something out of the summary.
  const travelPlaces = ['event', 'place'].map((kind, id) => travelPlace({ id: String(id), name: `سوق ${id}`, kind }));
  const app = await openTravel(await phone({ seenLogin: true, travelPlaces }));
  await expect(app.locator('#drawer')).toBeHidden();
  const next = app.getByRole('button', { name: 'حذف: سوق 1' });
  // In the middle of the screen the list has room to move either way.
  await next.evaluate((button) => button.scrollIntoView({ block: 'center' }));
  const top = async () => (await next.boundingBox())?.y ?? 0;
  const before = await top();
  await app.getByRole('button', { name: 'حذف: سوق 0' }).click();
  // Less than two pixels allows for rounding.
  expect(Math.abs((await top()) - before)).toBeLessThan(2);
});

async function openTravel(on: BrowserContext): Promise<Page> {
  const app = await openApp(on);
  await goTo(app, 'السفر والفعاليات');
  return app;
}
