import type { BrowserContext, Page } from 'playwright';
import { afterEach, test, vi } from 'vitest';
import { expect, goTo, openApp, phone, send, signedInPhone } from './app';

/* The platform and both phones go by a clock that the tests move. */

const at = (time: string) => new Date(`2027-03-10T${time}+03:00`);

afterEach(() => {
  vi.useRealTimers();
});

test('of two phones the one in use tells of every reminder at its time, wherever in the app somebody is, and once', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: at('08:00') });
  const { phone: first, email } = await signedInPhone();
  const second = await phone({ seenLogin: true, role: 'user', userName: 'Salma', userEmail: email });
  const proof = { email, password: 'a good password' };
  expect(await second.request.post('/api/auth/login', { data: proof })).toBeOK();
  await make(first, { action: 'chat_reminder', time: '08:30', note: 'خذ الدواء' });
  await make(first, { action: 'chat_reminder', time: '07:00', note: 'الرياضة' });
  await make(first, { action: 'chat_reminder', kind: 'once', runAt: at('10:00'), note: 'اتصل بسامر' });
  await make(first, { action: 'chat_reminder', kind: 'once', runAt: at('10:00'), note: 'سقاية الزرع' });
  await make(first, { action: 'morning_summary', time: '11:00' });

  for (const one of [first, second]) await one.clock.setSystemTime(at('08:00'));
  const app = await openApp(first);
  const other = await openApp(second);
  await look(other, 'away');
  const move = async (time: string) => {
    vi.setSystemTime(at(time));
    for (const one of [app, other]) {
      await one.clock.setSystemTime(at(time));
      await one.clock.runFor(5000);
    }
  };
  const [log, toast] = [app.getByRole('log'), app.locator('#toast')];

  await move('08:29');
  await expect(log).not.toContainText('الدواء');
  await move('08:30');
  await expect(log).toContainText('خذ الدواء');
  await expect(toast).not.toContainText('الدواء');

  // The platform makes this one by itself.
  await send(app, 'افتح مواعيد الأولاد');
  await app.getByLabel('اسم الطفل').fill('ليان');
  await app.getByLabel('عنوان الموعد').fill('طبيب الأسنان');
  await app.getByLabel('التاريخ').fill('2027-03-10');
  await app.getByLabel('الوقت').fill('09:00');
  await app.getByRole('button', { name: 'أضف الموعد' }).click();
  await expect(toast).toContainText('سيذكّرك');
  await goTo(app, 'مهامي');
  await move('09:00');
  await expect(toast).toContainText('ليان: طبيب الأسنان');
  await toast.getByRole('button', { name: 'افتح المحادثة' }).click();
  await expect(log.getByText('ليان: طبيب الأسنان')).toBeInViewport();

  // Hours later somebody takes up the other phone.
  await look(app, 'away');
  await goTo(other, 'مهامي');
  await move('10:30');
  await look(other, 'at it');
  await expect(other.locator('#toast')).toContainText('اتصل بسامر · سقاية الزرع');
  await other.locator('#toast').getByRole('button', { name: 'إغلاق' }).click();
  await look(other, 'away');
  await look(app, 'at it');
  await move('10:31');

  // Who reads older messages is told as well.
  await move('11:00');
  await expect(log).toContainText('الملخص الصباحي');
  for (const one of [app, other]) {
    await one.evaluate(() => window.BexaroPlatform?.syncNow());
    for (const said of ['خذ الدواء', 'ليان: طبيب الأسنان', 'اتصل بسامر', 'سقاية الزرع', 'الملخص الصباحي']) {
      expect(await timesSaid(one, said)).toBe(1);
    }
    expect(await timesSaid(one, 'الرياضة')).toBe(0);
  }
});

/** In all conversations of a phone. */
function timesSaid(app: Page, text: string): Promise<number> {
  return app.evaluate((words) => {
    const messages = window.BexaroStore.visibleConversations().flatMap((one) => one.messages);
    return messages.filter(({ role, text }) => role === 'bexaro' && text.includes(words)).length;
  }, text);
}

async function make(by: BrowserContext, automation: object): Promise<void> {
  expect(await by.request.post('/api/automations', { data: automation })).toBeOK();
}

/** Somebody takes up the phone, or puts it away. */
async function look(app: Page, how: 'at it' | 'away'): Promise<void> {
  await app.evaluate((isAway) => {
    Object.defineProperty(document, 'hidden', { value: isAway, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, how === 'away');
}
