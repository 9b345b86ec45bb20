/*
 * Follows people through the app's own buttons as they sign in, change accounts, go on as guests
 * and sign out, and checks whose data is where afterwards. The browser that the app opens is a
 * second page of the same context, so both share cookies, and requests made through the context
 * act with the session of that phone. Several tests let something arrive late or fail on purpose,
 * then compare what the app shows with what the platform itself holds.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, phone, platformIs, send, signedInPhone } from './app';

const GOOGLE = { name: 'المتابعة بحساب Google' };

/**
 * Waits and clicks together, since the page may open before the click has returned.
 */
async function goToBrowser(app: Page): Promise<Page> {
  const [browser] = await Promise.all([app.context().waitForEvent('page'), app.getByRole('button', GOOGLE).click()]);
  return browser;
}

async function openRoom(app: Page, name: string): Promise<void> {
  await goTo(app, 'بيت بكسارو');
  await app.getByRole('main').getByRole('button', { name }).first().click();
}

test('Google signs a guest in, also one who came back without finishing at first', async () => {
  const app = await openApp(await phone());
  const givenUp = await goToBrowser(app);
  await expect(app.getByText('فُتح المتصفح')).toBeVisible();
  await givenUp.close();
  // The return to the app is played by hand with a focus event, upon which the app has to say that
  // no session has arrived.
  await app.evaluate(() => window.dispatchEvent(new Event('focus')));
  await expect(app.locator('#loginGoogleStatus')).toContainText('لم تصل الجلسة إلى التطبيق بعد');

  const browser = await goToBrowser(app);
  await browser.getByRole('button', { name: 'Layla' }).click();
  await expect(app.getByRole('textbox', { name: 'رسالة' })).toBeVisible();
  await openRoom(app, 'الحساب');
  await expect(app.getByRole('button', { name: 'تسجيل الخروج' })).toBeVisible();
  await expect(app.getByRole('button', { name: 'إنشاء حساب' })).toHaveCount(0);
});

test('two accounts and a guest on one phone: whose app it is is said, and nobody’s words reach another', async () => {
  const user = await phone({ seenLogin: true });
  const salma = { email: `${randomUUID()}@example.com`, password: 'a good password' };
  expect(
    await user.request.post('/api/auth/register', { data: { ...salma, name: 'Salma', businessName: 'B' } }),
  ).toBeOK();
  // Registering through the context also signs this phone in. Dropping the cookies leaves an
  // account that exists and a phone that starts as a guest.
  await user.clearCookies();
  const app = await openApp(user);
  const says = (text: string) => expect(app.locator('#toast')).toContainText(text);

  await send(app, 'خبز للجارة');
  await app.getByRole('button', { name: 'تتحدث الآن كضيف' }).click();
  // This page stays open while Salma signs in by mail, and is finished only afterwards. Its late
  // result must not take her place.
  const givenUp = await goToBrowser(app);
  await app.getByRole('button', { name: 'الدخول بالبريد' }).click();
  await app.getByLabel('البريد الإلكتروني').first().fill(salma.email);
  await app.getByLabel('كلمة السر').first().fill(salma.password);
  await app.getByRole('button', { name: 'تسجيل الدخول', exact: true }).click();
  // The guest's words go over to the first account that signs in here. The end of the test makes
  // sure that they go no further.
  await expect(app.getByText('خبز للجارة')).toBeVisible();
  await givenUp.getByRole('button', { name: 'Omar' }).click();
  await says(`ما زلت داخلاً بحساب ${salma.email}`);

  await app.evaluate(() => window.BexaroPlatform?.openGoogleConnect('calendar.read'));
  // Gets a code for signing Omar in, without the app. From an address that ends in "?code=abc",
  // the part after the question mark gives "abc".
  const { back } = await (await user.request.post('/api/auth/google', { data: { choice: 'omar' } })).json();
  const code = new URLSearchParams(back.split('?')[1]).get('code');
  // Hands that code to the app as the answer to the calendar connection begun above. It belongs to
  // another account, so the connection must fail and Salma must stay signed in.
  await app.evaluate((given) => window.BexaroBridge.onGoogleOAuthReturn('ok', '', given), code ?? '');
  await says('لم يكتمل الربط');
  expect(await app.evaluate(() => window.BexaroStore.state.userEmail)).toBe(salma.email);

  await openRoom(app, 'الحساب');
  const [browser] = await Promise.all([
    user.waitForEvent('page'),
    app.getByRole('button', { name: 'الدخول بواسطة Facebook' }).click(),
  ]);
  await browser.getByRole('button', { name: 'Layla' }).click();
  await says('دخلت بحساب layla.facebook@example.com');
  // Runs the page's timers on by ten seconds without real waiting, after which the same toast has
  // to speak of Salma's conversations.
  await app.clock.runFor(10_000);
  await says(`محادثات ${salma.email}`);
  await app.getByRole('button', { name: 'حسناً' }).click();
  await app.getByRole('button', { name: 'رجوع', exact: true }).click();
  await app.getByRole('button', { name: 'رجوع', exact: true }).click();
  await expect(app.getByRole('log')).not.toContainText('خبز');
  // Asked with the phone's cookies, thus as Layla: the guest's words must be missing from her
  // account too, not just from the screen.
  expect(await (await user.request.get('/api/vorla/sync/pull')).text()).not.toContain('خبز');
});

test('who has forgotten the password is led to the platform’s page for that', async () => {
  const app = await openApp(await phone());
  await app.getByRole('button', { name: 'الدخول بالبريد' }).click();
  const [browser] = await Promise.all([
    app.context().waitForEvent('page'),
    app.getByRole('button', { name: 'نسيت كلمة السر؟' }).click(),
  ]);
  await expect(browser).toHaveURL(/\/login\?forgot=1$/);
  await expect(browser.getByRole('heading')).toContainText('نسيت كلمة السر؟');
});

test('a platform that wakes late opens no browser for who has gone on as a guest', async () => {
  const user = await phone();
  // Four seconds leave time to choose the guest's way while the sign-in is still waiting for the
  // platform.
  await platformIs('asleep', { seconds: 4 });
  const app = await openApp(user);
  await app.getByRole('button', GOOGLE).click();
  await expect(app.locator('#loginGoogle')).toHaveText('جاري الاتصال…');
  await app.getByRole('button', { name: 'المتابعة كضيف' }).click();
  // The late answer has to be in before the pages are counted. Earlier, a single page would prove
  // nothing.
  await app.waitForResponse(/mobile-exchange/);
  await expect(app.getByText('متصل', { exact: true })).toBeVisible();
  expect(user.pages()).toHaveLength(1);
  await expect(app.getByRole('dialog')).toHaveCount(0);
});

test('who signs out leaves nothing on the phone, and loses nothing', async () => {
  const { phone: user, email } = await signedInPhone();
  // Keeps the message below from reaching the account while it is written, so that it can get
  // there only once the platform is normal again, at the latest on signing out.
  await platformIs('refusing', { path: '/api/vorla/sync' });
  const app = await openApp(user);
  await app.evaluate(() => {
    const { state, newConversation, addMessage } = window.BexaroStore;
    // A theme other than the dark one expected after the sign-out, which shows that settings are
    // reset as well.
    state.theme = 'light';
    addMessage(newConversation().id, 'user', 'وصفة الخبز');
  });
  await app.getByRole('textbox', { name: 'رسالة' }).fill('سر لم يُرسل');
  await platformIs('normal');
  await openRoom(app, 'الحساب');
  await app.getByRole('button', { name: 'تسجيل الخروج' }).click();

  await expect(app.getByText('تم تسجيل الخروج')).toBeVisible();
  await expect(app.locator('html')).toHaveAttribute('data-theme', 'dark');
  expect(await app.evaluate(() => JSON.stringify({ ...localStorage }))).not.toMatch(/وصفة|لم يُرسل/);
  expect((await user.request.get('/api/auth/me')).status()).toBe(401);
  await app.getByRole('button', { name: 'المتابعة كضيف' }).click();
  await expect(app.getByRole('textbox', { name: 'رسالة' })).toHaveValue('');

  // The phone's session has ended, so the account is entered anew to see that the message had
  // reached it before the data was wiped.
  await user.request.post('/api/auth/login', { data: { email, password: 'a good password' } });
  expect(await (await user.request.get('/api/vorla/sync/pull')).text()).toContain('وصفة الخبز');
});

test('what was decided while the line was gone is on the account before its user has signed out', async () => {
  const { phone: user } = await signedInPhone();
  const app = await openApp(user);
  await send(app, 'وصفة الخبز');
  // Waits until the conversation itself is synced, so that only the three decisions are still open
  // when the line breaks.
  await expect.poll(() => app.evaluate(() => window.BexaroStore.collectSyncChanges().changes.length)).toBe(0);
  const decisions = /(visibility|dialect|expert-consent)$/;
  // An aborted request fails like a lost connection, without any status from the platform.
  await user.route(decisions, (route) => route.abort());
  await goTo(app, 'محادثاتي');
  await app.getByRole('button', { name: 'إجراءات المحادثة: وصفة الخبز' }).click();
  await app.getByRole('button', { name: 'اجعله عاماً' }).click();
  await goTo(app, 'الخبراء');
  await app.getByRole('button', { name: 'الرفض', exact: true }).click();
  await goTo(app, 'بيت بكسارو');
  await app.locator('#textDialectSelect').selectOption('syrian');
  await expect(app.locator('#toast')).toContainText('تعذّر');

  await user.unroute(decisions);
  const heard: string[] = [];
  // Counts only what got an answer, and only PATCH, so reads of the same addresses stay out.
  user.on('response', (response) => {
    if (decisions.test(response.url()) && response.request().method() === 'PATCH')
      heard.push(response.request().postData() ?? '');
  });
  await app.getByRole('main').getByRole('button', { name: 'الحساب' }).first().click();
  await app.getByRole('button', { name: 'تسجيل الخروج' }).click();
  await expect(app.getByText('تم تسجيل الخروج')).toBeVisible();
  // Read without polling: all three must have been answered by the time the sign-out is announced.
  // They may arrive in any order, hence the sorting.
  expect(heard.sort()).toEqual(['{"dialect":"syrian"}', '{"granted":false}', '{"visibility":"public"}']);
});
