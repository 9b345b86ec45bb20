/*
 * Runs the app in Chromium with a virtual authenticator, so that a test decides when the device
 * recognises its owner. The first test takes one page through the life of the wipe's protection:
 * confirming by the authenticator, being refused, setting a PIN, using it, and finally wiping;
 * each step relies on what the earlier ones left behind. The second uses the same authenticator
 * for the control panel and holds back the platform's answer about the role, to see what is shown
 * and how often the owner is asked meanwhile.
 */
import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, phone, STORED_AT } from './app';

/**
 * The button that starts the wipe and the one in the dialog that carries it out share this name,
 * so each use is scoped to main or to the dialog.
 */
const WIPE = { name: 'المسح الشامل', exact: true };

/** The device's own authenticator, and whether its owner holds the phone. */
async function authenticator(app: Page) {
  // A DevTools session exists only in Chromium, so these tests can't run in another browser
  // engine.
  const devtools = await app.context().newCDPSession(app);
  await devtools.send('WebAuthn.enable');
  const { authenticatorId } = await devtools.send('WebAuthn.addVirtualAuthenticator', {
    options: {
      protocol: 'ctap2',
      transport: 'internal',
      hasResidentKey: true,
      hasUserVerification: true,
      isUserVerified: true,
      automaticPresenceSimulation: true,
    },
  });
  // Only an assertion is counted; creating a credential raises a different event.
  let answers = 0;
  devtools.on('WebAuthn.credentialAsserted', () => answers++);
  return {
    /** How often it has confirmed its owner. */
    asked: () => answers,
    // With false the authenticator still responds, but the check of its user fails, as in a
    // stranger's hands.
    ownerIsThere: (isUserVerified: boolean) =>
      devtools.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified }),
    credentials: async () => (await devtools.send('WebAuthn.getCredentials', { authenticatorId })).credentials,
  };
}

test('only the phone’s owner wipes it: by the authenticator, or by the PIN in its place', async () => {
  const tasks = [{ id: 't1', title: 'خبز', done: false }] as never;
  const app = await openApp(await phone({ seenLogin: true, tasks }));
  const { ownerIsThere, credentials } = await authenticator(app);
  const dialog = app.getByRole('dialog');
  const wipe = () => app.getByRole('main').getByRole('button', WIPE).click();
  await goTo(app, 'بيت بكسارو');
  await app.getByRole('button', { name: 'مكتب الخصوصية' }).click();

  // Choosing the protection wipes nothing by itself: the task is still counted in the question
  // further down.
  await wipe();
  await dialog.getByRole('button', { name: 'بصمة الجهاز أو رمزه' }).click();
  await expect(dialog).toBeHidden();
  // The control panel asks for a credential that the authenticator finds by itself.
  expect(await credentials()).toMatchObject([{ isResidentCredential: true }]);

  // Without the owner, neither the wipe nor a change of the PIN gets as far as a dialog.
  await ownerIsThere(false);
  await wipe();
  await expect(app.getByText('تعذّر التحقق بالبصمة')).toBeVisible();
  await expect(dialog).toBeHidden();
  await app.getByRole('button', { name: 'تعيين الرمز المحلي أو تغييره' }).click();
  await expect(app.getByText('بقيت الحماية كما هي')).toBeVisible();

  await ownerIsThere(true);
  await app.getByRole('button', { name: 'تعيين الرمز المحلي أو تغييره' }).click();
  await dialog.getByLabel('أدخل الرمز المحلي').fill('2468');
  await dialog.getByLabel('أدخل الرمز مرة ثانية').fill('2468');
  await dialog.getByRole('button', { name: 'حفظ' }).click();

  // The owner stays away, so only the PIN can open the question: 1357 closes the dialog, while
  // 2468 leaves one open.
  await ownerIsThere(false);
  for (const [pin, question] of [
    ['1357', false],
    ['2468', true],
  ] as const) {
    await wipe();
    await dialog.getByLabel('أدخل الرمز المحلي').fill(pin);
    await dialog.getByRole('button', { name: 'حفظ' }).click();
    await expect(dialog).toHaveCount(question ? 1 : 0);
  }
  // The count of dialogs can't tell the PIN entry from the question; this text can, and it shows
  // that the one task is still there.
  await expect(dialog).toContainText(/مهامي\s*1/);
  await dialog.getByRole('button', { name: 'إلغاء' }).click();

  await app.getByRole('button', { name: 'رجوع', exact: true }).click();
  const protection = app.getByRole('switch', { name: 'حماية المسح الشامل' });
  await protection.click();
  await dialog.getByRole('button', { name: 'إلغاء' }).click();
  // Cancelling must leave the protection switched on.
  await expect(protection).toBeChecked();
  await app.getByRole('button', { name: 'مكتب الخصوصية' }).click();
  // The fallback keeps this a string when the key is gone, so the same check works after the wipe.
  const stored = () => app.evaluate((key) => localStorage.getItem(key) ?? '', STORED_AT);
  expect(await stored()).toContain('خبز');

  await ownerIsThere(true);
  await wipe();
  await dialog.getByRole('button', WIPE).click();
  await expect(app.getByText('تم المسح الشامل')).toBeVisible();
  expect(await stored()).not.toContain('خبز');
  // The PIN outlives the wipe.
  expect(await app.evaluate(() => window.BexaroWipeGate.isWipePinSet())).toBe(true);
});

test('the authenticator that guards the wipe lets an administrator into the control panel, asked once', async () => {
  const device = await phone({ seenLogin: true, role: 'admin', userName: 'Salma', userEmail: 'salma@example.com' });
  // The route reads this variable at every request, so assigning a new promise later holds back
  // the answers from then on.
  let platformAnswers = Promise.resolve();
  await device.route('**/api/auth/me', async (me) => {
    await platformAnswers;
    await me.fulfill({ json: { user: { role: 'admin', name: 'Salma' } } });
  });
  const app = await openApp(device);
  const { ownerIsThere, asked } = await authenticator(app);
  const panel = app.locator('#adminBody');
  const enter = async () => {
    await goTo(app, 'بيت بكسارو');
    await app.getByRole('button', { name: 'لوحة التحكم' }).click();
  };
  await enter();
  await expect(panel).toContainText('لم تُسجَّل هنا بعد');
  await panel.getByRole('button', { name: 'سجّل بصمة الجهاز أو رمزه' }).click();
  await expect(panel).toContainText('أنت داخل كأدمن');
  expect(asked()).toBe(1);

  let answer = () => {};
  // The executor runs at once, so answer is already the real resolver when the page next asks.
  platformAnswers = new Promise((resolve) => {
    answer = resolve;
  });
  await enter();
  await app.locator('#menuBtn').click();
  await app.locator('#langBtn').click();
  await app.getByRole('button', { name: 'English' }).click();
  await app.getByRole('button', { name: 'Back', exact: true }).click();
  await app.getByRole('button', { name: 'Control panel' }).click();
  // Until the platform has confirmed the role, the panel shows nothing, even to a confirmed owner.
  await expect(panel).toBeEmpty();
  answer();
  await expect(panel).toContainText('Signed in as admin');
  // One confirmation from the registration and one more here, although the panel was opened twice
  // while the answer was pending.
  expect(asked()).toBe(2);

  await ownerIsThere(false);
  await panel.getByRole('button', { name: 'View the app as a normal user' }).click();
  await expect(panel).toContainText('did not recognise you');
  await expect(panel.getByRole('heading')).toHaveCount(0);
});
