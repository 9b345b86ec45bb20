/*
 * Checks what survives when the browser process is killed: messages, drafts, half-typed forms and
 * a save under way. Each test opens the app, writes something, calls endApp and opens a new page
 * on the same profile. endApp first waits until the page's object store has caught up, then kills
 * the process and puts a new browser into the shared variable phone. Pages from before a kill are
 * dead, so tests take a new one from phone each time.
 */
import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium, type Page } from 'playwright';
import { afterEach, beforeEach, test } from 'vitest';
import { storedState } from '../bench/stored-state';
import { chromiumPath } from '../tools/chromium.mjs';
import { address, expect, goTo, look, openForm, STORED_AT, send } from './app';

/*
 * A phone that ends the app without asking: a browser with a profile on disk, which is killed.
 */

let profile: string;
/**
 * Replaced by endApp, so helpers must read it when they are called and not keep an older one.
 */
let phone: BrowserContext;

beforeEach(async () => {
  profile = mkdtempSync(join(tmpdir(), 'bexaro-'));
  phone = await start();
});

afterEach(async () => {
  // The browser has to be gone before its profile is deleted, as it still writes there.
  await phone.close();
  rmSync(profile, { recursive: true });
});

test('every message is there again after the phone ended the app', async () => {
  // The longer the history, the later the device writes it down.
  const app = await openWith(storedState());
  // The full stop keeps the texts apart: without it, number 1 would also be found in number 11,
  // and a lost message could pass.
  const texts = Array.from({ length: 12 }, (_, place) => `رسالة رقم ${place + 1}.`);
  for (const text of texts) {
    await send(app, text);
    await expect(app.getByRole('log')).toContainText(text);
  }
  await endApp();

  const log = (await open(await phone.newPage())).getByRole('log');
  for (const text of texts) await expect(log).toContainText(text);
});

test('a half-written message is there again, and once it was sent it does not come back', async () => {
  const composer = (app: Page) => app.getByRole('textbox', { name: 'رسالة' });
  const app = await openWith(JSON.stringify({ seenLogin: true, tourSeenLocal: true }));
  await composer(app).pressSequentially('عزيزتي رنا، موعدنا');
  // The keys have to rest for a second.
  await app.waitForTimeout(1300);
  await endApp();

  const again = await open(await phone.newPage());
  await expect(composer(again)).toHaveValue('عزيزتي رنا، موعدنا');
  await again.getByRole('button', { name: 'إرسال', exact: true }).click();
  // The answer shows that the message has gone through before the app is ended.
  await expect(again.locator('.msg.bexaro')).toHaveCount(1);
  await endApp();

  const last = await open(await phone.newPage());
  await expect(last.getByRole('log').getByText('عزيزتي رنا، موعدنا')).toHaveCount(1);
  await expect(composer(last)).toHaveValue('');
});

test('half-typed forms are there again for who wrote them, and not what was saved, changed or secret', async () => {
  const on = (path: string) => new URL(path, address).href;
  const email = `${randomUUID()}@example.com`;
  const data = { name: 'ليان', email, password: 'a good password', businessName: 'مخبز' };
  await expect(await phone.request.post(on('/api/auth/register'), { data })).toBeOK();
  // Gives the register an employee, so that there is an entry to change below.
  await phone.request.post(on('/api/vorla/attendance/employees'), { data: { name: 'سامي' } });

  const adjustment = (app: Page) => app.locator('#attAdjAddBtnForm');
  const reason = (app: Page) => adjustment(app).getByLabel('سبب التعديل');
  const openRegister = (app: Page) => send(app, 'افتح سجل الدوام');
  const openTask = async (app: Page) => {
    await goTo(app, 'مهامي');
    await app.locator('#newTaskBtn').click();
    return app.getByRole('dialog');
  };
  const openAgain = async () => {
    // The killed browser had not written the session down yet.
    await phone.request.post(on('/api/auth/login'), { data });
    return open(await phone.newPage());
  };

  const user = { seenLogin: true, tourSeenLocal: true, role: 'user', userName: 'ليان', userEmail: email };
  const app = await openWith(JSON.stringify(user));
  await openRegister(app);
  await openForm(app, 'attAdjAddBtn');
  await reason(app).fill('نسي أن يوقّع');
  // This form changes an existing entry, unlike the adjustment and the task, which are new. After
  // the restart it must stay closed.
  await app.locator('#attEmployees').getByRole('button', { name: 'تعديل' }).click();
  await app.locator('#attEmpAddBtnForm').getByLabel('القسم').fill('المخبز');
  await (await openTask(app)).getByLabel('ملاحظة').fill('رقم الرحلة في البريد');
  await look(app, 'away');
  await look(app, 'at it');
  await expect(app.getByRole('dialog')).toBeVisible();
  await endApp();

  const again = await openAgain();
  // The note comes back, is saved with a title, and must be gone from the form after the next
  // restart.
  const task = await openTask(again);
  await expect(task.getByLabel('ملاحظة')).toHaveValue('رقم الرحلة في البريد');
  await task.getByLabel('مهمة جديدة').fill('السفر');
  await task.getByRole('button', { name: 'حفظ' }).click();
  await again.getByRole('button', { name: 'رجوع' }).click();
  await openRegister(again);
  await expect(reason(again)).toHaveValue('نسي أن يوقّع');
  await expect(again.locator('#attEmpAddBtnForm')).toBeHidden();
  // The restored reason has to be usable too: completed with a time, it is saved and appears in
  // the list.
  await adjustment(again).getByLabel('وقت الحضور').fill('08:00');
  await again.locator('#attAdjAddBtn').click();
  await expect(again.locator('#attAdjustments')).toContainText('نسي أن يوقّع');
  await endApp();

  const last = await openAgain();
  await expect((await openTask(last)).getByLabel('ملاحظة')).toHaveValue('');
  await last.getByRole('dialog').getByLabel('ملاحظة').fill('لا يخصّ غيري');
  await phone.clearCookies();
  await last.evaluate(() => window.BexaroBridge.setRole('guest'));
  await last.getByRole('button', { name: 'رجوع' }).click();
  await last.locator('#guestChatNotice').click();
  await last.locator('#loginEmailSigninToggle').click();
  await last.locator('#loginPass').fill('a good password');
  await look(last, 'away');
  const kept = await last.evaluate(() => JSON.stringify(localStorage));
  // The note shows that half-typed text does reach the storage, so the missing password below
  // means something.
  expect(kept).toContain('لا يخصّ غيري');
  expect(kept).not.toContain('a good password');
  await endApp();

  const others = await open(await phone.newPage());
  // The first user's note is still on this device, but another account must not see it.
  await others.evaluate(() => window.BexaroBridge.setRole('user', 'عمر', 'omar@example.com'));
  await expect((await openTask(others)).getByLabel('ملاحظة')).toHaveValue('');
});

test.each([
  { what: 'had not gone out stands in its form again', arrives: false },
  { what: 'the account has is not offered again', arrives: true },
])('of what was being saved when the phone ended the app, what $what', async ({ arrives }) => {
  const on = (path: string) => new URL(path, address).href;
  const email = `${randomUUID()}@example.com`;
  const data = { name: 'ليان', email, password: 'a good password', businessName: 'مخبز' };
  await expect(await phone.request.post(on('/api/auth/register'), { data })).toBeOK();
  const name = (app: Page) => app.locator('#hoAddBtnForm').getByLabel('اسم الطلب');

  const user = { seenLogin: true, tourSeenLocal: true, role: 'user', userName: 'ليان', userEmail: email };
  const app = await openWith(JSON.stringify(user));
  await goTo(app, 'الحياة اليومية');
  // The list has to be loaded first, because the route below also catches requests that read it.
  await expect(app.locator('#hoList')).toContainText('لا طلبات بعد');
  await openForm(app, 'hoAddBtn');
  await name(app).fill('أسطوانة غاز');
  let isSent = false;
  await app.route('**/household-orders', async (route) => {
    // The page gets no answer in either case. With arrives the request still reaches the platform,
    // so the account has the order while the app cannot know. isSent is set after that, which
    // keeps the kill from coming too early.
    if (arrives) await route.fetch();
    isSent = true;
  });
  await app.locator('#hoAddBtn').click();
  await expect.poll(() => isSent).toBe(true);
  await look(app, 'away');
  await endApp();

  // The killed browser had not written the session down yet.
  await phone.request.post(on('/api/auth/login'), { data });
  const again = await open(await phone.newPage());
  await goTo(again, 'الحياة اليومية');
  await expect(again.locator('#hoList')).toContainText(arrives ? 'أسطوانة غاز' : 'لا طلبات بعد');
  // The order is in exactly one place: in the list if it arrived, otherwise in the form.
  await expect(name(again)).toHaveValue(arrives ? '' : 'أسطوانة غاز');
});

async function start(): Promise<BrowserContext> {
  // The same folder each time, so a new browser finds what the killed one had written to disk.
  return chromium.launchPersistentContext(profile, {
    executablePath: chromiumPath(),
    viewport: { width: 360, height: 740 },
    reducedMotion: 'reduce',
  });
}

async function openWith(stored: string): Promise<Page> {
  const app = await phone.newPage();
  // Storage belongs to an address, so a page from there must be open before it can be filled. The
  // app is loaded afterwards and starts with this state.
  await app.goto(new URL('/local/', address).href);
  await app.evaluate(([key, text]) => localStorage.setItem(key, text), [STORED_AT, stored] as const);
  return open(app);
}

async function open(app: Page): Promise<Page> {
  await app.goto(address);
  await expect(app.locator('#splash')).toHaveCount(0);
  return app;
}

async function endApp(): Promise<void> {
  // Listens before the kill, so the closing cannot be missed.
  const ended = new Promise((resolve) => phone.once('close', resolve));
  const session = await phone.browser()?.newBrowserCDPSession();
  const running = await session?.send('SystemInfo.getProcessInfo');
  // A moment on a phone, and on a busy machine as long as it takes.
  await expect.poll(() => phone.pages().at(-1)?.evaluate(isAllKept)).toBe(true);
  const { id } = running?.processInfo.find(({ type }) => type === 'browser') ?? {};
  // SIGKILL leaves the browser no chance to write anything more. Without a process id, Number
  // gives NaN and the call throws.
  process.kill(Number(id), 'SIGKILL');
  // A new browser cannot use the profile while the old one still holds it.
  await ended;
  phone = await start();
}

/** Whether the object store has taken over what the last frame has left to save. */
function isAllKept(): Promise<boolean> {
  return new Promise((resolve) => {
    const opening = indexedDB.open('bexaro-vorla-v2-copy');
    // The next frame and the timer after it let work that was put off until then run first.
    opening.onsuccess = () =>
      requestAnimationFrame(() =>
        setTimeout(() => {
          const asked = opening.result.transaction('state').objectStore('state').get('mark');
          asked.onsuccess = () => {
            opening.result.close();
            // Saving counts up a mark on both sides. With 7 in localStorage and 6 in the object
            // store this is false and the poll asks again; at 7 the copy has caught up. A store
            // that has no mark yet also gives false.
            resolve(asked.result >= Number.parseInt(localStorage.getItem('bexaro.vorla.v2.mark') ?? '', 10));
          };
        }),
      );
  });
}
