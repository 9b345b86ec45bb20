import { readFileSync } from 'node:fs';
import type { Page } from 'playwright';
import { test } from 'vitest';
import { errors, expect, goTo, openApp, phone, platformIs, send, signedInPhone, turnsOf } from './app';

const FILES = '/api/vorla/files';
const clip = readFileSync('local/platform/assistant/clip.webm');

test('a photo whose upload a reload broke off goes again, reaches the assistant, and is saved from the viewer', async () => {
  const user = await signedInPhone();
  const app = await openApp(user.phone);
  const photo = await app.screenshot();
  await platformIs('slow', { seconds: 600, path: FILES });
  await choose(app, 'الصور', { name: 'قطة.png', mimeType: 'image/png', buffer: photo });
  await expect(app.locator('.attach-card')).toContainText('جارٍ رفع المرفق');
  await app.close();
  await platformIs('normal');

  const again = await openApp(user.phone);
  await again.getByRole('button', { name: 'ملف واحد لم يُرفع' }).click();
  await again.locator('.attach-card').getByRole('button', { name: 'إعادة المحاولة' }).dblclick();
  await expect(again.locator('.attach-card')).toContainText('أُرسل إلى المنصة');
  const { files } = await (await user.phone.request.get(FILES)).json();
  expect(files).toHaveLength(1);
  await send(again, 'ما هذه؟');
  await expect(again.getByRole('log')).toContainText('وصلني: قطة.png');
  await expect(again.locator('.attach-card')).toHaveCount(0);

  await again.getByRole('img', { name: 'قطة.png' }).click();
  const viewer = again.getByRole('dialog', { name: 'قطة.png' });
  const download = again.waitForEvent('download');
  await viewer.getByRole('button', { name: 'تنزيل' }).click();
  expect(readFileSync(await (await download).path())).toEqual(photo);
  await again.keyboard.press('Escape');
  await expect(viewer).toHaveCount(0);
});

test('a file whose answer got lost is on the platform once, also when the clock was put forward', async () => {
  const user = await signedInPhone();
  const app = await openApp(user.phone);
  const photo = await app.screenshot();
  const listed = async () => (await (await user.phone.request.get(FILES)).json()).files;
  await platformIs('losing', { path: FILES, count: 1 });
  await app.clock.setSystemTime(Date.now() + 3_600_000);
  await choose(app, 'الصور', { name: 'قطة.png', mimeType: 'image/png', buffer: photo });
  await expect(app.locator('.attach-card')).toContainText('أُرسل إلى المنصة');
  expect(await listed()).toHaveLength(1);
});

test('a file that was not sent takes no older one of its name for itself', async () => {
  const user = await signedInPhone();
  const app = await openApp(user.phone);
  const photo = await app.screenshot();
  const older = { headers: { 'Content-Type': 'image/png' }, data: photo };
  expect(await user.phone.request.post(`${FILES}?name=${encodeURIComponent('قطة.png')}`, older)).toBeOK();
  // The phone knows the platform's time to the second only.
  await app.waitForTimeout(2000);
  await platformIs('refusing', { path: FILES });
  await choose(app, 'الصور', { name: 'قطة.png', mimeType: 'image/png', buffer: photo });
  await app.getByRole('button', { name: 'ملف واحد لم يُرفع' }).click();
  await platformIs('normal');
  await app.locator('.attach-card').getByRole('button', { name: 'إعادة المحاولة' }).click();
  await expect(app.locator('.attach-card')).toContainText('أُرسل إلى المنصة');
  expect((await (await user.phone.request.get(FILES)).json()).files).toHaveLength(2);
});

test('a question sent at once waits for its video, which plays on while the conversation is drawn again', async () => {
  const app = await openApp((await signedInPhone()).phone);
  await platformIs('slow', { seconds: 1, path: FILES });
  await choose(app, 'الفيديو', { name: 'clip.webm', mimeType: 'video/webm', buffer: clip });
  const video = app.locator('#chatLog video[src^=blob]');
  await video.evaluate(async (element: HTMLVideoElement) => {
    element.loop = true;
    await element.play();
  });
  await send(app, 'ماذا يحدث هنا؟');
  await expect(app.getByRole('log')).toContainText('وصلني: clip.webm');
  expect(await video.evaluate((element: HTMLVideoElement) => [element.paused, element.loop])).toEqual([false, true]);
});

test('two photos go up one after the other, and a reply whose answer is stuck comes after a minute, whole and once', async () => {
  const { phone: onPhone, email } = await signedInPhone();
  const app = await openApp(onPhone);
  const buffer = await app.screenshot();
  /** What was begun and what ended, in its order. */
  const uploads: string[] = [];
  await onPhone.route(`**${FILES}?*`, async (route) => {
    const name = new URL(route.request().url()).searchParams.get('name') ?? '';
    uploads.push(name);
    const response = await route.fetch();
    uploads.push(name);
    await route.fulfill({ response });
  });
  /** The account has the answer, and the phone waits for it. */
  const isAnswered = new Promise<void>((resolve) => {
    void onPhone.route('**/api/vorla/assistant', (route) => void route.fetch().then(() => resolve()), { times: 1 });
  });
  for (const name of ['قطة.png', 'فاتورة.png']) await choose(app, 'الصور', { name, mimeType: 'image/png', buffer });
  await send(app, 'أرني ترجمة');
  await isAnswered;
  expect(uploads).toEqual(['قطة.png', 'قطة.png', 'فاتورة.png', 'فاتورة.png']);
  await expect(app.locator('#sendBtn')).toBeDisabled();

  await app.clock.runFor(61_000);
  await expect(app.locator('#sendBtn')).toBeEnabled();
  const answer = app.locator('#chatLog .msg', { hasText: 'Bonjour' });
  await expect(answer).toHaveCount(1);
  await expect(answer).toContainText('الفرنسية');
  await expect(app.locator('.attach-card')).toHaveCount(0);
  expect(await turnsOf(email)).toBe(1);
});

test('a guest keeps a link, and learns that it goes with their sign-in', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await app.getByRole('button', { name: 'إرفاق ملف' }).click();
  await app.getByRole('menuitem', { name: 'رابط' }).click();
  const address = app.getByRole('textbox', { name: 'رابط' });
  await address.fill('ftp://example.com');
  await address.press('Enter');
  await expect(app.getByText('الرابط غير صالح')).toBeVisible();
  await address.fill('https://example.com/menu');
  await address.press('Enter');
  await expect(app.getByRole('dialog')).toContainText('سجّل الدخول أولاً');
  await app.getByRole('dialog').getByRole('button', { name: 'إغلاق' }).click();
  await expect(app.getByRole('log').getByRole('link')).toHaveAttribute('href', 'https://example.com/menu');
});

test('a file deleted in the library is gone from the account too, also when its conversation went first', async () => {
  const user = await signedInPhone();
  const app = await openApp(user.phone);
  const photo = await app.screenshot();
  for (const name of ['قطة.png', 'فاتورة.png']) {
    await choose(app, 'الصور', { name, mimeType: 'image/png', buffer: photo });
    await expect(app.locator('.attach-card', { hasText: name })).toContainText('أُرسل إلى المنصة');
  }
  const stored = async () => (await (await user.phone.request.get(FILES)).json()).files.map(({ name }: File) => name);
  const remove = async (name: string) => {
    await app
      .locator('#libraryList')
      .getByRole('button', { name: `حذف: ${name}` })
      .click();
    await app.locator('.modal .danger').click();
  };
  await goTo(app, 'المكتبة');
  await platformIs('refusing', { path: FILES });
  await remove('قطة.png');
  await expect(app.locator('#toast')).toContainText('تعذّر حذف نسخة الملف من حسابك');
  await expect(app.locator('#libraryList .row')).toHaveCount(2);
  // The copy goes now, and nobody hears of it.
  await platformIs('losing', { path: `${FILES}/` });
  await app.locator('#toast').getByRole('button', { name: 'إعادة المحاولة' }).click();
  await expect(app.locator('#libraryList .row:not(.left)')).toHaveCount(1);
  expect(await stored()).toEqual(['فاتورة.png']);
  await platformIs('normal');

  await app.evaluate(() => {
    for (const { id } of [...window.BexaroStore.state.conversations]) window.BexaroStore.trashConversation(id, true);
  });
  await remove('فاتورة.png');
  await expect(app.locator('#libraryList .row:not(.left)')).toHaveCount(0);
  expect(await stored()).toEqual([]);
  expect(errors.splice(0).join()).toContain('server delete unconfirmed');
});

test('a file is deleted from the account by any of its phones, and no question there asks for it again', async () => {
  const user = await signedInPhone();
  const app = await openApp(user.phone);
  const old = { headers: { 'Content-Type': 'text/plain' }, data: 'من هاتف قديم' };
  expect(await user.phone.request.post(`${FILES}?name=old.txt`, old)).toBeOK();
  await choose(app, 'الصور', { name: 'قطة.png', mimeType: 'image/png', buffer: await app.screenshot() });
  await expect(app.locator('.attach-card')).toContainText('أُرسل إلى المنصة');
  await app.getByRole('tab', { name: 'الملفات' }).first().click();
  const remove = async (name: string) => {
    await app
      .locator('#dockPanel')
      .getByRole('button', { name: `حذف: ${name}` })
      .last()
      .click();
    await app.locator('.modal .danger').click();
  };
  await platformIs('refusing', { path: `${FILES}/` });
  await remove('old.txt');
  await expect(app.locator('#toast')).toContainText('تعذّر حذف الملف من حسابك');
  await platformIs('normal');
  await remove('old.txt');
  await remove('قطة.png');
  await expect.poll(async () => (await (await user.phone.request.get(FILES)).json()).files).toEqual([]);
  await expect(app.locator('.attach-card')).toHaveCount(0);
  expect(errors.splice(0).join()).toContain('server delete unconfirmed');
});

test('a photo from another phone is fetched once, and leaves this one when it was deleted on the account', async () => {
  const { phone: first, email } = await signedInPhone();
  const app = await openApp(first);
  await choose(app, 'الصور', { name: 'قطة.png', mimeType: 'image/png', buffer: await app.screenshot() });
  await expect(app.locator('.attach-card')).toContainText('أُرسل إلى المنصة');
  await app.evaluate(() => window.BexaroPlatform?.syncNow());

  const second = await phone({ seenLogin: true });
  expect(await second.request.post('/api/auth/login', { data: { email, password: 'a good password' } })).toBeOK();
  const other = await openApp(second);
  const shown = other.getByRole('log').getByRole('img', { name: 'قطة.png' });
  const width = () => shown.evaluate((picture: HTMLImageElement) => picture.naturalWidth);
  await expect.poll(width).toBe(360);
  const [file] = (await (await first.request.get(FILES)).json()).files;
  expect(await first.request.delete(`${FILES}/${file.id}`)).toBeOK();
  await other.reload();
  await expect.poll(width).toBe(360);
  await expect(async () => {
    await other.reload();
    await expect(other.getByRole('log')).toContainText('تعذّر تحميل المرفق', { timeout: 1000 });
  }).toPass();
  expect(errors.splice(0).join()).toContain(file.id);
});

async function choose(
  app: Page,
  kind: string,
  file: { name: string; mimeType: string; buffer: Buffer },
): Promise<void> {
  await app.getByRole('button', { name: 'إرفاق ملف' }).click();
  const chooser = app.waitForEvent('filechooser');
  await app.getByRole('menuitem', { name: kind }).click();
  await (await chooser).setFiles(file);
}

/** Picks a file as a user does: by the menu, and then in the phone's own chooser. */
