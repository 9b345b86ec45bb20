import type { Page } from 'playwright';
import { test } from 'vitest';
import type { AppState } from '../src/store/app-state';
import { expect, goTo, openApp, phone, send, signedInPhone } from './app';

const KIDS = '/api/vorla/kids-appointments';

/** Counted from the newest day back, as lists hold them. */
const days = Array.from({ length: 60 }, (_, before) => dayAfter(-before - 1));

test('what is to do today begins on the first screen, however much is done', async () => {
  const done = days.flatMap((doneAt, place) =>
    [1, 2, 3].map((each) => ({
      id: `d${place}-${each}`,
      title: `مهمة ${place}`,
      done: true,
      doneAt,
      createdAt: doneAt,
    })),
  );
  const open = [1, 2].map((each) => ({ id: `o${each}`, title: `بقيت ${each}`, createdAt: dayAfter(-70) }));
  const reminders = days.map((day, place) => {
    const runAt = `${day}T09:00:00.000Z`;
    const runs = [{ at: runAt, status: 'ok' }];
    return { id: `local-a${place}`, action: 'chat_reminder', kind: 'once', runAt, note: `تذكير ${place}`, runs };
  });
  const next = { id: 'local-n', action: 'chat_reminder', kind: 'once', runAt: `${dayAfter(1)}T09:00:00.000Z` };
  const flights = days.map((flightDate, place) => ({ id: `f${place}`, flightNumber: `RJ ${100 + place}`, flightDate }));
  const user = await phone({
    seenLogin: true,
    tasks: [...done, ...open],
    automations: [...reminders, { ...next, note: 'جواز السفر' }],
    travelFlights: [...flights, { id: 'f', flightNumber: 'QR 401', flightDate: dayAfter(2) }],
  } as unknown as Partial<AppState>);
  const app = await openApp(user);
  await goTo(app, 'مهامي');
  await expect(app.getByText('بقيت 2')).toBeInViewport();
  await app.getByRole('button', { name: 'عرض المزيد (180)' }).click();
  await expect(app.getByText('مهمة 0').first()).toBeInViewport();
  await openRoom(app, 'الأتمتة');
  await expect(app.getByText('جواز السفر')).toBeInViewport();
  await openRoom(app, 'السفر');
  await expect(app.getByText('QR 401')).toBeInViewport();
});

test('an appointment that is entered for a past day stays in view until the room is opened again', async () => {
  const { phone: user } = await signedInPhone();
  const appointment = { childName: 'ليث', title: 'طبيب الأسنان', date: dayAfter(0) };
  for (const date of [...days.slice(0, 17), dayAfter(0)])
    expect(await user.request.post(KIDS, { data: { ...appointment, title: date, date } })).toBeOK();
  const app = await openApp(user);
  await openRoom(app, 'مواعيد الأولاد');
  const list = app.locator('#kidsApptList');
  await expect(list.locator('.list-row')).toHaveCount(1);
  await expect(list.getByText(appointment.date)).toBeInViewport();

  const form = app.locator('#kidsApptAddBtnForm');
  await form.getByLabel('اسم الطفل').fill('ليث');
  await form.getByLabel('عنوان').fill('لقاح');
  await form.getByLabel('التاريخ').fill(dayAfter(-1));
  await app.locator('#kidsApptAddBtn').click();

  await expect(list.getByText('لقاح')).toBeInViewport();
  await openRoom(app, 'مواعيد الأولاد');
  await expect(list.locator('.list-row')).toHaveCount(1);
  await expect(list.getByRole('button', { name: 'عرض المزيد (18)' })).toBeVisible();
});

test('a new idea is in view above all others', async () => {
  const ideas = days.map((createdAt, place) => ({ id: `i${place}`, title: `فكرة ${place}`, desc: '', createdAt }));
  const app = await openApp(await phone({ seenLogin: true, ideas } as unknown as Partial<AppState>));
  await app.evaluate("document.querySelector('[data-dock=ideas]').click()");
  await app.getByRole('button', { name: 'فكرة جديدة' }).click();
  await app.locator('.modal input').first().fill('كشك قهوة');
  await app.locator('.modal').getByRole('button', { name: 'حفظ' }).click();
  await expect(app.getByRole('article', { name: 'كشك قهوة' })).toBeInViewport();
});

test('a dozen buttons of one’s own leave room for the conversation, and the new one is in view', async () => {
  const action = { kind: 'send', text: 'مرحباً' };
  const customButtons = days.slice(-12).map((name, place) => ({ id: `cb-local-${place}`, name, action }));
  const app = await openApp(await phone({ seenLogin: true, customButtons } as unknown as Partial<AppState>));
  await send(app, 'أضف زر: الأسعار — أرسل: كم السعر؟');
  await expect(app.getByRole('button', { name: 'الأسعار', exact: true })).toBeInViewport({ ratio: 1 });
  await expect(app.locator('.msg.user')).toBeInViewport({ ratio: 1 });
});

function dayAfter(count: number): string {
  return new Date(Date.now() + count * 86_400_000).toISOString().slice(0, 10);
}

async function openRoom(app: Page, name: string): Promise<void> {
  while (!(await app.locator('#screen-home.active').count())) await app.locator('.back-btn').click();
  await send(app, `افتح ${name}`);
  await app.clock.runFor(1000);
}
