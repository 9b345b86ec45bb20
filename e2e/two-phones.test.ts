import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, phone, send, signedInPhone } from './app';

test('an account’s two phones show the same conversation, and the same theme from the next start on', async () => {
  const { phone: first, email } = await signedInPhone();
  const second = await phone({ seenLogin: true, role: 'user', userName: 'Salma', userEmail: email });
  const proof = { email, password: 'a good password' };
  expect(await second.request.post('/api/auth/login', { data: proof })).toBeOK();

  const app = await openApp(first);
  await send(app, 'مرحبا من الهاتف');
  await expect.poll(() => waiting(app)).toBe(0);
  const other = await openApp(second);
  await expect.poll(() => messagesOf(other, 'مرحبا من الهاتف')).toEqual(await messagesOf(app, 'مرحبا من الهاتف'));

  await other.evaluate(() => {
    window.BexaroStore.state.theme = 'light';
    return window.BexaroPlatform?.syncNow();
  });
  await app.close();
  await expect((await openApp(first)).locator('html')).toHaveAttribute('data-theme', 'light');
});

/** The changes that the phone still has to send, among them the message that is not answered yet. */
function waiting(app: Page): Promise<number> {
  return app.evaluate(() => window.BexaroStore.collectSyncChanges().changes.length);
}

/** What stands in the conversation that begins so. */
function messagesOf(app: Page, title: string) {
  return app.evaluate((name) => {
    const conversation = window.BexaroStore.visibleConversations().find((one) => one.title === name);
    return conversation?.messages.map(({ role, text, createdAt }) => ({ role, text, createdAt }));
  }, title);
}
