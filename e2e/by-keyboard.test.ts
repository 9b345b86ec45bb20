/*
 * Walks through one long session, from signing up to signing out, with Tab, Enter, arrows and
 * typing. Each step starts where the last one left the focus, so the order matters, and a control
 * that drops the focus shows up as a later name that is not reached. The helper to presses Tab
 * until focusedName gives the wanted beginning; press and write build on it.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, linkMailbox, openApp, phone } from './app';

/** Nobody goes through more controls than these on the way to one. */
const MOST_STEPS = 60;

test('the ten most usual things are done by the keys alone', { timeout: 120_000 }, async () => {
  const app = await openApp(await phone());
  const to = async (name: string) => {
    for (let step = 0; step < MOST_STEPS; step++) {
      // Tab comes before the look, so a control that already has the focus is not found at once.
      // That is why the name, focused after signing up, is typed without this helper.
      await app.keyboard.press('Tab');
      if ((await focusedName(app)).startsWith(name)) return;
    }
    throw new Error(`No key leads to “${name}”`);
  };
  const press = async (name: string) => {
    await to(name);
    await app.keyboard.press('Enter');
  };
  const write = async (name: string, text: string) => {
    await to(name);
    await app.keyboard.type(text);
  };
  const openFromMenu = async (entry: string) => {
    await press('القائمة');
    await press(entry);
  };

  // Signing up leads to the name.
  await press('إنشاء حساب');
  await app.keyboard.type('سلمى');
  // A new address for each run, so an account from an earlier run is not in the way.
  await write('البريد الإلكتروني', `${randomUUID()}@example.com`);
  await write('كلمة السر', 'a good password');
  await write('اسم النشاط', 'مخبز');
  await app.keyboard.press('Enter');
  await expect(app.getByRole('textbox', { name: 'رسالة' })).toBeVisible();

  await write('رسالة', 'مساعدة');
  await press('إرسال');
  await expect(app.getByRole('log')).toContainText('أذكّرك، وأكتب قائمة التسوق');

  await press('إرفاق ملف');
  // Waiting has to begin before the key is pressed, or the chooser could open unnoticed.
  const choosing = app.waitForEvent('filechooser');
  await press('الصور');
  await (await choosing).setFiles({ name: 'قطة.png', mimeType: 'image/png', buffer: await app.screenshot() });
  await write('رسالة', 'ما هذه؟');
  await press('إرسال');
  await expect(app.getByRole('log')).toContainText('وصلني: قطة.png');

  await press('الأهداف');
  await press('إنشاء هدف');
  await write('عنوان الهدف', 'المشي');
  await app.keyboard.press('Enter');
  await expect(app.locator('#dockPanel .goal-row')).toContainText('المشي');

  await openFromMenu('الحياة اليومية');
  await press('أضف مصروفاً');
  await write('الفئة', 'طحين');
  // An Arabic digit, which the form has to take as an amount.
  await write('المبلغ', '٣');
  await app.keyboard.press('Enter');
  await expect(app.locator('#roomBody .list-row', { hasText: 'طحين' })).toBeVisible();

  await linkMailbox(app.context());
  await openFromMenu('محادثة جديدة');
  await write('رسالة', 'أرني طلب تنفيذ');
  await press('إرسال');
  await expect(app.getByRole('log')).toContainText('ديوان الموافقات');
  await openFromMenu('محادثاتي');
  // The earlier conversation goes by its first message. Opening it must also bring the focus into
  // its log.
  await press('مساعدة');
  await expect(app.getByRole('log', { name: 'مساعدة' })).toBeFocused();

  await openFromMenu('ديوان الموافقات');
  const papers = app.locator('#apprPlatformList').getByRole('article');
  await expect(papers).toHaveCount(2);
  await press('هذه المرة فقط');
  // Waits until one paper is left, since the check of the focus needs a single match.
  await expect(papers).toHaveCount(1);
  // A further press would approve something else.
  await expect(papers).toBeFocused();

  await openFromMenu('الدعم');
  await press('تذكرة جديدة');
  await write('العنوان', 'ألوان أهدأ');
  await write('نص التذكرة', 'الأخضر قوي.');
  await press('أنشئ التذكرة وأرسلها');
  await expect(app.locator('#supportSummary')).toContainText('ألوان أهدأ');

  await press('التسهيلات');
  await press('تسهيلات الاستخدام');
  await to('حجم الخط');
  await app.keyboard.press('ArrowDown');
  await expect(app.locator('html')).toHaveAttribute('data-font-scale', '125');
  await openFromMenu('اللغة');
  await press('English');
  await expect(app.locator('html')).toHaveAttribute('dir', 'ltr');

  // From here on the controls have English names, while the user's own name stays as it was typed.
  await press('Menu');
  await press('سلمى');
  await press('Sign out');
  await expect(app.locator('body')).toHaveAttribute('data-screen', 'login');
});

function focusedName(app: Page): Promise<string> {
  return app.evaluate(() => {
    const control = document.activeElement as HTMLInputElement;
    // The label counts before the control's own text, and an aria-label before both. Marks hidden
    // from screen readers are taken out of a copy, so the page itself stays unchanged.
    const shown = (control.labels?.[0] ?? control).cloneNode(true) as HTMLElement;
    for (const mark of shown.querySelectorAll('[aria-hidden=true]')) mark.remove();
    return control.ariaLabel ?? shown.textContent?.trim() ?? '';
  });
}
