import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, phone, send } from './app';

const composer = (app: Page) => app.getByRole('textbox', { name: 'رسالة' });
const titles = (app: Page) =>
  app.evaluate(() => {
    const { visibleConversations } = window.BexaroStore;
    return visibleConversations().flatMap(({ title }) => title || []);
  });

async function signIn(app: Page, name: string): Promise<void> {
  const [browser] = await Promise.all([app.context().waitForEvent('page'), app.locator('#loginGoogle').click()]);
  await browser.getByRole('button', { name }).click();
  await expect(composer(app)).toBeVisible();
}

test('what a guest wrote is found on the account’s next phone, and not by who gets this one', async () => {
  const app = await openApp(await phone());
  await app.getByRole('button', { name: 'المتابعة كضيف' }).click();
  const written = ['وصفة الخبز', 'خطة السفر'];
  for (const text of written) {
    await app.evaluate(() => window.BexaroStore.newConversation());
    await send(app, text);
    await expect(app.locator('#chatLog .msg')).toHaveCount(2);
  }
  await composer(app).pressSequentially('لم يُرسل بعد');
  await app.locator('#guestChatNotice').click();
  await signIn(app, 'Layla');
  await expect(composer(app)).toHaveValue('لم يُرسل بعد');

  await goTo(app, 'بيت بكسارو');
  await app.getByRole('main').getByRole('button', { name: 'الحساب' }).first().click();
  await app.evaluate(() => window.BexaroStore.state.appointments.push({ title: 'الطبيب' } as never));
  await app.locator('#logout').click();
  await expect(app.getByRole('dialog')).toHaveText(/على هذا الهاتف:\s*مواعيد بكسارو\s*1\s*إلغاء/);
  await app.getByRole('dialog').getByRole('button', { name: 'تسجيل الخروج' }).click();

  const next = await openApp(await phone());
  await signIn(next, 'Layla');
  await expect.poll(async () => (await titles(next)).sort()).toEqual(written.toSorted());
  await signIn(app, 'Omar');
  await expect(composer(app)).toHaveValue('');
  expect(await titles(app)).toEqual([]);
  expect(await app.evaluate(() => JSON.stringify(window.BexaroStore.state))).not.toMatch(/وصفة|الطبيب/);
});
