import type { BrowserContext, Locator, Page } from 'playwright';
import { afterEach, test, vi } from 'vitest';
import { expect, goTo, look, openApp, phone, platformIs, send, signedInPhone } from './app';

/* The platform and the phones go by clocks that the tests move. */

const at = (time: string) => Date.parse(`2099-03-11T${time}+03:00`);
const MINUTES = 60_000;

afterEach(() => {
  vi.useRealTimers();
});

test('of two phones the one in use tells of every reminder at its time, wherever in the app somebody is, and once', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: at('08:00') });
  const { phone: first, email } = await signedInPhone();
  const second = await phone({ seenLogin: true, role: 'user', userName: 'Salma', userEmail: email });
  const proof = { email, password: 'a good password' };
  expect(await second.request.post('/api/auth/login', { data: proof })).toBeOK();
  const reminder = { action: 'chat_reminder' };
  await make(first, { ...reminder, time: '08:30', note: 'خذ الدواء' });
  await make(first, { ...reminder, time: '07:00', note: 'الرياضة' });
  for (const note of ['اتصل بسامر', 'سقاية الزرع']) {
    await make(first, { ...reminder, kind: 'once', runAt: new Date(at('10:00')), note });
  }
  await make(first, { action: 'morning_summary', time: '11:00' });
  for (const one of [first, second]) await one.clock.setSystemTime(at('08:00'));
  const app = await openApp(first);
  const other = await openApp(second);
  await look(other, 'away');
  const [log, toast] = [app.getByRole('log'), app.locator('#toast')];

  await goOnTo('08:29', app, other);
  await expect(log).not.toContainText('الدواء');
  await goOnTo('08:30', app, other);
  await tells(log, 'خذ الدواء');
  await expect(toast).not.toContainText('الدواء');

  // The platform makes the reminder of this one by itself.
  await send(app, 'افتح مواعيد الأولاد');
  await app.getByLabel('اسم الطفل').fill('ليان');
  await app.getByLabel('عنوان الموعد').fill('طبيب الأسنان');
  await app.getByLabel('التاريخ').fill('2099-03-11');
  await app.getByLabel('الوقت').fill('09:00');
  await app.getByRole('button', { name: 'أضف الموعد' }).click();
  await expect(toast).toContainText('سيذكّرك');
  await goTo(app, 'مهامي');
  await goOnTo('09:00', app, other);
  await tells(toast, 'ليان: طبيب الأسنان');
  await toast.getByRole('button', { name: 'افتح المحادثة' }).click();
  await expect(log.getByText('ليان: طبيب الأسنان')).toBeInViewport();

  // Somebody takes up the other phone.
  await look(app, 'away');
  await goTo(other, 'مهامي');
  await goOnTo('10:30', app, other);
  await look(other, 'at it');
  await expect(other.locator('#toast')).toContainText('سقاية الزرع · اتصل بسامر');
  await other.locator('#toast').getByRole('button', { name: 'إغلاق' }).click();
  await make(second, { ...reminder, time: '10:45', note: 'موعد البنك' });
  await look(other, 'away');
  await look(app, 'at it');
  await goOnTo('10:45', app, other);
  await tells(log, 'موعد البنك');
  await goOnTo('11:00', app, other);
  await tells(log, 'غرفة الملخص');

  // Both lie open at the same conversation, and neither can know yet that the other one is as fast.
  await other.evaluate(() => {
    const { state, visibleConversations } = window.BexaroStore;
    const holds = ({ text }: { text: string }) => text.includes('خذ الدواء');
    state.activeConversationId = visibleConversations().find(({ messages }) => messages.some(holds))?.id ?? null;
  });
  await look(app, 'away');
  for (const note of ['حبة الضغط', 'قطرة العين']) await make(first, { ...reminder, time: '11:30', note });
  for (const one of [app, other]) await look(one, 'at it');
  await goOnTo('11:29', app, other);
  await platformIs('slow', { path: '/api/automations/', seconds: 1 });
  await goOnTo('11:30', app, other);
  for (const one of [app, other]) {
    await expect(async () => {
      await one.clock.runFor(5000);
      expect(await timesSaid(one, 'قطرة العين')).toBe(1);
    }).toPass();
  }
  await platformIs('normal');

  const said = [
    'خذ الدواء',
    'ليان: طبيب الأسنان',
    'اتصل بسامر',
    'سقاية الزرع',
    'موعد البنك',
    'غرفة الملخص',
    'حبة الضغط',
    'قطرة العين',
    'الرياضة',
  ];
  for (const one of [app, other]) {
    const times = async () => {
      await one.evaluate(() => window.BexaroPlatform?.syncNow());
      return Promise.all(said.map((text) => timesSaid(one, text)));
    };
    await expect.poll(times).toEqual([1, 1, 1, 1, 1, 1, 1, 1, 0]);
  }
});

test('a reminder is not lost to a wrong clock, a network that was away, a dialog, or an app that ended before it was seen', async () => {
  const ahead = 10 * MINUTES;
  vi.useFakeTimers({ toFake: ['Date'], now: at('08:00') });
  const { phone: mine } = await signedInPhone();
  await make(mine, { action: 'chat_reminder', time: '08:30', note: 'خذ الدواء' });
  await mine.clock.setSystemTime(at('08:00') + ahead);
  let app = await openApp(mine);
  const toast = () => app.locator('#toast');
  await goTo(app, 'مهامي');
  await app.getByRole('button', { name: 'مهمة جديدة' }).click();
  await goOnTo('08:29', app);
  await platformIs('offline');
  const lost = app.waitForEvent('requestfailed', (request) => request.url().endsWith('/automations/due'));
  await goOnTo('08:30', app);
  await lost;
  await platformIs('normal');
  await expect(toast()).toBeEmpty();
  await goOnTo('08:32', app);
  await tells(toast(), 'خذ الدواء');

  // The app starts in an empty conversation.
  await app.evaluate(() => window.BexaroStore.newConversation());
  const startAgain = async () => {
    await app.close();
    app = await openApp(mine);
    await app.clock.runFor(2000);
  };
  await startAgain();
  await expect(toast()).toContainText('خذ الدواء');
  await toast().getByRole('button', { name: 'إغلاق' }).click();
  await startAgain();
  await expect(toast()).toBeEmpty();
  expect(await timesSaid(app, 'خذ الدواء')).toBe(1);
});

test('a tablet that lies open tells of a reminder that a phone has made since', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: at('08:00') });
  const { phone: tablet } = await signedInPhone();
  await tablet.clock.setSystemTime(at('08:00'));
  const lyingOpen = await openApp(tablet);
  await goOnTo('08:10', lyingOpen);
  await make(tablet, { action: 'chat_reminder', kind: 'once', runAt: new Date(at('15:00')), note: 'خذي الخبز' });
  await goOnTo('14:00', lyingOpen);
  await goOnTo('15:00', lyingOpen);
  await tells(lyingOpen.getByRole('log'), 'خذي الخبز');
});

async function make(by: BrowserContext, automation: object): Promise<void> {
  expect(await by.request.post('/api/automations', { data: automation })).toBeOK();
}

/** Lets the time pass until then, for the platform and its phones. */
async function goOnTo(time: string, ...phones: Page[]): Promise<void> {
  const passed = at(time) - Date.now();
  vi.setSystemTime(at(time));
  for (const app of phones) await app.clock.fastForward(passed);
  for (const app of phones) await app.clock.runFor(5000);
}

/** What a leap of the clock has cut off is asked for again a minute later. */
async function tells(place: Locator, text: string): Promise<void> {
  await expect(async () => {
    await place.page().clock.runFor(5000);
    await expect(place).toContainText(text, { timeout: 200 });
  }).toPass();
}

/** In all conversations of a phone. */
function timesSaid(app: Page, text: string): Promise<number> {
  return app.evaluate((words) => {
    const messages = window.BexaroStore.visibleConversations().flatMap((one) => one.messages);
    return messages.filter(({ role, text }) => role === 'bexaro' && text.includes(words)).length;
  }, text);
}
