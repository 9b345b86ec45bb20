import { test } from 'vitest';
import type { AppState } from '../src/store/app-state';
import { expect, goTo, openApp, phone, send, signedInPhone } from './app';

test('English and the light theme follow at once, and the next start is light from its first paint', async () => {
  const user = await phone({ seenLogin: true });
  const app = await openApp(user);
  const page = app.locator('html');

  await goTo(app, 'اللغة');
  await app.getByRole('button', { name: 'English' }).click();
  await expect(page).toHaveAttribute('dir', 'ltr');
  await expect(app.getByRole('textbox', { name: 'Message' })).toBeVisible();
  await expect(app.getByRole('main')).not.toContainText(/[\u0621-\u064a]/);

  await app.getByRole('button', { name: 'Menu' }).click();
  await app.getByRole('button', { name: 'Settings' }).click();
  await app.getByRole('button', { name: 'Voice and appearance room' }).click();
  await app.getByRole('button', { name: 'Light' }).click();
  await expect(app.locator('body')).toHaveCSS('background-color', 'rgb(246, 245, 241)');

  // Nothing but the page itself: neither its script nor its style sheet has come yet.
  await user.route(/\/assets\//, () => {});
  const next = await user.newPage();
  await next.goto('', { waitUntil: 'commit' });
  await expect(next.locator('html')).toHaveAttribute('data-theme', 'light');
});

test('on its side, a phone leaves the dock and the way to hang up in sight, also with the largest text', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await app.setViewportSize({ width: 640, height: 320 });
  await app.evaluate(
    "BexaroStore.state.settings.micConsent = true; document.documentElement.dataset.fontScale = '150'",
  );
  await expect(app.getByRole('tab').first()).toBeInViewport({ ratio: 1 });
  await app.evaluate('BexaroBridge.openCall()');
  await expect(app.locator('#callEnd')).toBeInViewport({ ratio: 1 });
  // Beside another app.
  await app.setViewportSize({ width: 320, height: 484 });
  await expect(app.locator('#callEnd')).toBeInViewport({ ratio: 1 });
});

test('above the keyboard stands the message that one answers, and not what follows it', async () => {
  const customButtons = [{ id: 'local-1', name: 'الأسعار', action: { kind: 'send', text: 'كم السعر؟' } }];
  const app = await openApp(await phone({ seenLogin: true, customButtons } as unknown as Partial<AppState>));
  await send(app, 'مرحباً');
  await expect(app.locator('#customButtonsStrip')).toBeVisible();
  await app.locator('#composerInput').focus();
  await app.setViewportSize({ width: 360, height: 440 });
  await expect(app.locator('#customButtonsStrip')).toBeHidden();
});

test('on a small phone an urgent alert leaves the way to send in sight above the keyboard', async () => {
  const { phone: user } = await signedInPhone();
  const appointment = { expertId: 'business', task: 'قارن أسعار الطحين' };
  expect(await user.request.post('/api/vorla/expert-appointments', { data: appointment })).toBeOK();
  const app = await openApp(user);
  await send(app, 'مرحباً');
  await expect(app.locator('#urgentAlertBanner')).toBeVisible();
  await app.locator('#composerInput').fill('كم سعر الطحين؟');
  await app.setViewportSize({ width: 360, height: 260 });
  await expect(app.getByRole('button', { name: 'إرسال', exact: true })).toBeInViewport({ ratio: 1 });
});

test('paper shows the panel that is open in place of the conversation, how much more a list holds, and a quiz with its choices', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await app.evaluate("for (const id of 'abcdef') BexaroStore.state.goals.push({ id, title: id })");
  await app.emulateMedia({ media: 'print' });
  await expect(app.locator('#homeScroll')).toBeVisible();
  await app.evaluate("document.querySelector('[data-dock=goals]').click()");
  await expect(app.locator('#dockPanel')).toBeVisible();
  await expect(app.locator('#homeScroll')).toBeHidden();
  await expect(app.getByRole('button')).toHaveText(['عرض المزيد (1)']);

  await app.emulateMedia({ media: 'screen' });
  await goTo(app, 'التعلّم');
  await app.getByRole('button', { name: /خطواتك الأولى/ }).click();
  await app.getByRole('button', { name: 'ابدأ الاختبار' }).click();
  await app.emulateMedia({ media: 'print' });
  await expect(app.getByRole('radio').first()).toBeVisible();
  await expect(app.getByRole('button')).toHaveCount(0);
});

test('what is marked by hand is copied without the colours of the page, and with the blank behind the mark of a list', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await send(app, '- حليب');
  await app.locator('.msg.user .text').selectText();
  const copied = await app.evaluate(() => {
    const clipboardData = new DataTransfer();
    document.body.dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }));
    return clipboardData.types.map((type) => [type, clipboardData.getData(type)]);
  });
  expect(copied).toEqual([['text/plain', '- حليب']]);
});

test('high contrast leaves the icons in sight, under a mouse and in the user’s own message', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await send(app, 'مرحباً');
  await app.evaluate("document.documentElement.classList.add('high-contrast')");
  await app.locator('#micBtn').hover();
  // By the keyboard.
  await app.keyboard.press('Tab');
  await app.locator('.msg.user .menu-door').focus();
  for (const theme of ['dark', 'light']) {
    await app.evaluate(`document.documentElement.dataset.theme = '${theme}'`);
    for (const button of ['#micBtn:hover', '.menu-door:focus-visible']) {
      const [icon, ground] = await app.locator(button).evaluate((part) => {
        const { color, backgroundColor } = getComputedStyle(part);
        return [color, backgroundColor];
      });
      expect(icon).not.toBe(ground);
    }
  }
});
