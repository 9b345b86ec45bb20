/*
 * Signs people in and out on a simulated phone and checks what stays of it: through a provider's
 * page in the browser, with a password and a code, over a restart, and while the platform is
 * offline or asleep. A phone is a browser context and the app is a page in it, so closing the page
 * and opening another is a restart that keeps cookies and storage. The platform's mood is set from
 * outside by platformIs and has to be put back to normal before a test relies on its answers
 * again.
 */
import type { Page } from 'playwright';
import { test } from 'vitest';
import { errors, expect, goTo, openApp, phone, platformIs, send, signedInPhone } from './app';

const who = (app: Page) => app.evaluate(() => window.BexaroStore.state.userEmail);

test.each(['Google', 'Facebook', 'Github'])('somebody signs in through the browser with %s', async (provider) => {
  const device = await phone();
  const app = await openApp(device);
  // The wait begins before the click and is awaited after it, or a page that opens at once would
  // be missed.
  const opening = device.waitForEvent('page');
  await app.locator(`#login${provider}`).click();
  const browser = await opening;
  await browser.getByRole('button', { name: 'Layla' }).click();
  await expect(app.getByText('تم الدخول بنجاح')).toBeVisible();
  expect(await who(app)).toBe(`layla.${provider.toLowerCase()}@example.com`);
});

test('with a password and a code somebody signs in, stays so over a restart, and leaves neither on the phone', async () => {
  const device = await phone({ seenLogin: true });
  const { accounts } = await (await device.request.get('/local/accounts')).json();
  const { email, password, code } = accounts.find((account: { code?: string }) => account.code);
  let app = await openApp(device);
  const signIn = (proof: { password: string; code: string }) =>
    app.evaluate((typed) => window.BexaroPlatform?.login(typed.email, typed.password, typed.code), { email, ...proof });
  // A rejection becomes its text here instead of ending the test, because that text is searched
  // for secrets below as well.
  const refusal = await signIn({ password: 'a wrong password', code }).catch(String);
  expect(await signIn({ password, code })).toEqual({ ok: true, role: 'client' });
  await app.close();
  app = await openApp(device);
  expect(await app.evaluate(() => window.BexaroPlatform?.checkSessionSignedIn())).toMatchObject({
    signedIn: true,
    email,
  });
  // Without the indexedDB option only cookies and localStorage would be listed. Cookies are left
  // out of the search, as only origins is taken.
  const { origins } = await device.storageState({ indexedDB: true });
  const left = JSON.stringify([origins, refusal]);
  // The address has to be found first, so that the search for secrets does not pass on an empty
  // record.
  expect(left).toContain(email);
  for (const secret of [password, code, 'a wrong password']) expect(left).not.toContain(secret);
});

test('the phone may close the app while its user is in the browser', async () => {
  const device = await phone({ seenLogin: true });
  const app = await openApp(device);
  const opening = device.waitForEvent('page');
  await app.evaluate(() => window.BexaroPlatform?.loginWithGoogle());
  const browser = await opening;
  // With the app's page gone, only the browser page is left to take up the sign-in, and it turns
  // into the app itself.
  await app.close();
  await browser.getByRole('button', { name: 'Omar' }).click();
  await expect(browser.locator('#toast.show')).toContainText('دخلت بحساب omar.google@example.com');
  await browser.locator('#splash').waitFor({ state: 'detached' });
  await expect(browser.locator('#toast.show')).toContainText('omar.google@example.com');
});

test('who signs out while the platform is away stays signed out when it is back', async () => {
  const { phone: device, email } = await signedInPhone();
  let app = await openApp(device);
  expect(await who(app)).toBe(email);
  await platformIs('offline');
  expect(await app.evaluate(() => window.BexaroPlatform?.logout())).toMatchObject({ platformUnreachable: true });
  await platformIs('normal');
  await app.close();
  app = await openApp(device);
  const check = () => app.evaluate(() => window.BexaroPlatform?.checkSessionSignedIn());
  expect(await check()).toEqual({ signedIn: false, unknown: false });
  expect(await who(app)).toBe('');
  // Emptied in place: an imported binding cannot be reassigned, and ./app holds the same array.
  errors.splice(0);
});

test('a sign-out that the phone broke off is carried out at the next start', async () => {
  const { phone: device } = await signedInPhone();
  let app = await openApp(device);
  await send(app, 'بيني وبينك');
  await goTo(app, 'مهامي');
  await app.locator('#newTaskBtn').click();
  await app.getByRole('dialog').getByLabel('ملاحظة').fill('نصف ملاحظة');
  await platformIs('asleep');
  // The void keeps the promise from being returned, so evaluate does not wait for a sign-out that
  // hangs on the sleeping platform, and the page closes in the middle of it.
  await app.evaluate(() => void window.BexaroPlatform?.logout());
  await app.close();
  app = await openApp(device);
  await expect(app.getByRole('button', { name: 'المتابعة كضيف' })).toBeVisible();
  expect(await app.evaluate(() => JSON.stringify([window.BexaroStore.state, localStorage]))).not.toMatch(
    /بيني وبينك|نصف ملاحظة/,
  );
  await platformIs('normal');
  await app.evaluate(() => window.BexaroPlatform?.checkSessionSignedIn());
  expect((await device.request.get('/api/auth/me')).status()).toBe(401);
  errors.splice(0);
});

test('a film goes to the platform and comes back', async () => {
  const { phone: device } = await signedInPhone();
  const app = await openApp(device);
  const sent = await app.evaluate(async () => {
    const platform = window.BexaroPlatform;
    // A period of 251 does not fit blocks of a power of two: byte 0 is 0 but byte 65536 is 25, so
    // swapped or repeated blocks would show.
    const film = new Uint8Array(8 * 1024 * 1024).map((_, index) => index % 251);
    film.set([0, 0, 0, 24, 102, 116, 121, 112]);
    const file = await platform?.uploadFile(new Blob([film]), 'film.mp4');
    const back = await platform?.fetchFileBytes(file?.url ?? '');
    const bytes = atob(back?.base64 ?? '');
    // Compared inside the page, so that only the verdict and not eight megabytes crosses to the
    // test. An absent answer decodes to no bytes and fails on the length.
    const same = bytes.length === film.length && film.every((byte, index) => bytes.charCodeAt(index) === byte);
    return { size: file?.size, mime: back?.mime, same, deleted: await platform?.deleteSessionFile(file?.id ?? '') };
  });
  expect(sent).toEqual({ size: 8 * 1024 * 1024, mime: 'video/mp4', same: true, deleted: true });
});
