import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, phone, send, signedInPhone } from './app';

const tap = (app: Page, name: string | RegExp) => app.getByRole('button', { name, exact: true }).first().click();

async function openFromDrawer(app: Page, name: string): Promise<void> {
  await goTo(app, name);
}

test('a picked file is still there after a reload, and opens where it can do no harm', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await openFromDrawer(app, 'المكتبة');
  const buffer = Buffer.from('<script>document.title = localStorage.length</script>');
  await app.locator('#libraryInput').setInputFiles([
    { name: 'ملاحظات.txt', mimeType: 'text/plain', buffer },
    { name: 'صفحة.html', mimeType: 'text/html', buffer },
  ]);
  await expect(app.locator('#libraryList .row')).toHaveCount(2);
  await app.reload();
  await app.clock.runFor(3600);
  await openFromDrawer(app, 'المكتبة');
  const open = (name: string) => app.locator('#libraryList .row', { hasText: name }).getByText('فتح').click();
  const saved = app.waitForEvent('download');
  await open('صفحة.html');
  expect((await saved).suggestedFilename()).toBe('صفحة.html');
  const [shown] = await Promise.all([app.context().waitForEvent('page'), open('ملاحظات.txt')]);
  await expect(shown.locator('body')).toContainText('<script>');
  // Of the two files only one has opened a page.
  expect(app.context().pages()).toHaveLength(2);
});

test('a new file stands below its button, and both in view, however many there are', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await openFromDrawer(app, 'المكتبة');
  await expect(app.locator('#drawerScrim')).toBeHidden();
  for (const name of 'abcdefgh') {
    await app.locator('#libraryInput').setInputFiles({ name, mimeType: 'text/plain', buffer: Buffer.from(name) });
    await expect(app.locator('#libraryList .row').first()).toContainText(name);
  }
  await expect(app.locator('#uploadBtn')).toBeInViewport({ ratio: 1 });
});

test('a conversation leaves as a file, is deleted for good, and comes back from the file', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await send(app, 'كم سعر البندورة اليوم؟');
  await openFromDrawer(app, 'محادثاتي');
  await tap(app, /^إجراءات المحادثة/);
  await tap(app, 'تصدير');
  const saved = app.waitForEvent('download');
  await tap(app, 'JSON (قابل للاستيراد)');
  const file = await (await saved).path();
  await tap(app, /^إجراءات المحادثة/);
  await tap(app, 'انقل إلى السلة');
  await app.locator('.modal').getByRole('button', { name: 'انقل إلى السلة' }).click();
  await expect(app.locator('#chatsList .row')).toHaveCount(0);
  await openFromDrawer(app, 'سلة المحذوفات');
  await tap(app, 'إفراغ السلة');
  await app.locator('.modal').getByRole('button', { name: 'إفراغ السلة' }).click();
  await expect(app.locator('#trashList')).toContainText('السلة فارغة.');
  await openFromDrawer(app, 'محادثاتي');
  await app.locator('#chatImportInput').setInputFiles(file);
  await app.locator('#chatSearch').fill('البندورة');
  await app.locator('#chatsList .row-open').click();
  await expect(app.locator('#chatLog')).toContainText('كم سعر البندورة اليوم؟');
});

test('a conversation made private while the platform can’t be reached becomes private there too', async () => {
  const { phone: user } = await signedInPhone();
  const app = await openApp(user);
  await send(app, 'خطة العيد');
  await openFromDrawer(app, 'محادثاتي');
  await tap(app, 'فحص المزامنة');
  await expect(app.locator('#toast')).toContainText('المزامنة السحابية مفعّلة');
  const answers: string[] = [];
  app.on('response', async (response) => {
    if (response.url().endsWith('/visibility')) answers.push(`${response.status()} ${response.request().postData()}`);
  });
  await tap(app, /^إجراءات المحادثة/);
  await tap(app, 'اجعله عاماً');
  await expect.poll(() => answers).toEqual(['200 {"visibility":"public"}']);
  await user.route('**/visibility', (route) => route.abort());
  await tap(app, /^إجراءات المحادثة/);
  await tap(app, 'اجعله خاصاً');
  await expect(app.locator('#toast')).toContainText('التغيير محفوظ على الجهاز فقط');
  await user.unroute('**/visibility');
  await app.reload();
  await app.clock.runFor(3600);
  await expect.poll(() => answers.at(-1)).toBe('200 {"visibility":"private"}');
});
