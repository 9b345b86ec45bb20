/*
 * Follows messages from the composer to the reply, for a guest, a newly registered user and one
 * who writes on during an answer. The replies are read from the log, the stages from the note that
 * stagesUntilDone watches, and the number of turns from the platform.
 */
import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, phone, platformIs, send, signedInPhone, turnsOf } from './app';

test('a guest writes a message and gets the reply', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await send(app, 'مساعدة');
  await expect(app.getByRole('log')).toContainText('أذكّرك، وأكتب قائمة التسوق');
  await expect(app.getByRole('textbox', { name: 'رسالة' })).toBeEmpty();
});

test('who registers by e-mail sees the stages on the way to the reply', async () => {
  const app = await openApp(await phone());
  await app.getByRole('button', { name: 'إنشاء حساب بالبريد' }).click();
  const form = app.locator('form:visible');
  await form.getByLabel('اسمك').fill('سلمى');
  await form.getByLabel('البريد الإلكتروني').fill('salma@example.com');
  await form.getByLabel('كلمة السر').first().fill('a good password');
  await form.getByLabel('اسم النشاط التجاري').fill('مخبز');
  await form.getByRole('button', { name: 'إنشاء حساب' }).click();

  // Not awaited yet: the watching has to run before the message goes out, or the first stages
  // would be missed.
  const stages = stagesUntilDone(app);
  await send(app, 'أرني مراحل');
  expect(await stages).toEqual(['بكسارو يفكّر…', 'أبحث في ملاحظاتك…', 'بكسارو ينفّذ طلبك…', 'اكتمل الرد']);
  await expect(app.getByRole('log')).toContainText('رأيت مراحل هذا الرد');
});

test('the next message, sent by Enter during an answer, is answered after it, and each once', async () => {
  const user = await signedInPhone();
  const app = await openApp(user.phone);
  await goTo(app, 'الإعدادات');
  // Both messages below are sent by Enter, which this switch makes possible.
  await app.getByRole('switch', { name: 'زر الإدخال يرسل الرسالة' }).click();
  await app.getByRole('button', { name: 'رجوع' }).click();

  // The delay keeps the first answer open while the second message is written and sent.
  await platformIs('slow', { seconds: 1, path: '/api/vorla/assistant' });
  const composer = app.getByRole('textbox', { name: 'رسالة' });
  await composer.fill('أرني ترجمة');
  await composer.press('Enter');
  await composer.fill('أرني ذاكرة');
  await composer.press('Enter');
  const log = app.getByRole('log');
  // The s flag lets the dot cross line breaks, so this proves the order of both answers. The
  // counts after it prove that neither message was answered or sent twice.
  await expect(log).toContainText(/Bonjour.*تذكّرت أنك تفضّل الشاي/s);
  await expect(log.getByText('Bonjour')).toHaveCount(1);
  expect(await turnsOf(user.email)).toBe(2);
});

/** The lines that tell what the assistant is doing, as they follow one another. */
function stagesUntilDone(app: Page): Promise<string[]> {
  return app.locator('#engineNote').evaluate(
    (note: HTMLElement) =>
      new Promise((resolve) => {
        // A set keeps the order of first sight and drops a line that is reported again, for
        // instance when only an attribute changed. The line is added before the stage is checked,
        // so the closing one is included.
        const lines = new Set<string>();
        new MutationObserver(() => {
          if (!note.hidden) lines.add(note.textContent ?? '');
          if (note.dataset.stage === 'done') resolve([...lines]);
        }).observe(note, { childList: true, attributes: true });
      }),
  );
}
