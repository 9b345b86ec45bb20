/*
 * Checks that an account's data follows it from phone to phone, and what happens when the account
 * may not write. Each test prepares a phone with a state of its own, signs it in by a request
 * whose cookie the app's pages share, and then watches the sync requests beside the screen.
 */
import { randomUUID } from 'node:crypto';
import { test } from 'vitest';
import { expect, goTo, openApp, phone } from './app';

test('what a guest wrote and chose is on every phone of the account that they open', async () => {
  const first = await phone({ seenLogin: true, lang: 'en' });
  const app = await openApp(first);
  await say('Hello as a guest');
  const account = { name: 'Salma', email: `${randomUUID()}@example.com`, password: 'a good password' };
  await first.request.post('/api/auth/register', { data: { ...account, businessName: 'Bakery' } });
  // The cookie from registering is already there, so the reloaded app finds itself signed in and
  // takes the guest's conversation along.
  await app.reload();
  // A round follows each answer. The language goes out once the account's own would have come.
  const round = app.waitForResponse((response) => response.request().postData()?.includes('"settings"') === true);
  await say('Hello again');
  await round;

  const second = await phone({ seenLogin: true });
  await second.request.post('/api/auth/login', { data: account });
  const other = await openApp(second);
  // This phone was given no language of its own, so the English name shows that the setting has
  // come with the account.
  await other.getByRole('button', { name: 'Menu' }).click();
  await other.getByRole('button', { name: 'Hello as a guest' }).first().click();
  // Two messages and an answer to each.
  await expect(other.getByRole('log').locator('.msg')).toHaveCount(4);

  // Returns only when one more finished answer is there. The typing sign is left out, or it would
  // be counted as the answer.
  async function say(text: string): Promise<void> {
    const answers = app.getByRole('log').locator('.msg.bexaro:not(.typing)');
    const before = await answers.count();
    await app.getByRole('textbox', { name: 'Message' }).fill(text);
    await app.getByRole('button', { name: 'Send', exact: true }).click();
    await expect(answers).toHaveCount(before + 1);
  }
});

test('an account that may only read gets what is new, and keeps its own changes here', async () => {
  const reader = await phone({ seenLogin: true, memory: [{ text: 'أسكن في إربد' }] as never });
  const { accounts } = await (await reader.request.get('/local/accounts')).json();
  const data = accounts.find(({ email }: { email: string }) => email.startsWith('read-only'));
  await reader.request.post('/api/auth/login', { data });
  // Set up before the app opens, because the push may follow at once.
  const refused = reader.waitForEvent('response', (response) => response.url().endsWith('/sync/push'));
  const app = await openApp(reader);
  expect((await refused).status()).toBe(403);
  await goTo(app, 'محادثاتي');
  // The one change still waiting is the memory the phone began with: the refusal must not drop it.
  await expect(app.getByText(/المزامنة السحابية مفعّلة.*تغيير واحد بانتظار المزامنة/)).toBeVisible();
});
