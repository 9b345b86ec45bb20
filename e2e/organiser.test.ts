import type { Page } from 'playwright';
import { test } from 'vitest';
import type { AppSettings, Conversation } from '../src/store/app-state';
import { expect, goTo, openApp, phone, signedInPhone } from './app';

const panel = (app: Page) => app.locator('#dockPanel');
const tap = (app: Page, name: string) => app.getByRole('button', { name, exact: true }).click();

async function addGoal(app: Page, title: string): Promise<void> {
  await tap(app, 'إنشاء هدف');
  await app.getByRole('textbox', { name: 'عنوان الهدف' }).fill(title);
  await tap(app, 'حفظ');
}

async function openScreen(app: Page, name: string): Promise<void> {
  await goTo(app, name);
}

test('goals and tasks that a lost answer or no network held up are on the second phone once', async () => {
  const { phone: first, email } = await signedInPhone();
  const app = await openApp(first);
  await app.getByRole('tab', { name: 'الأهداف' }).click();
  await first.route('**/api/vorla/goals', async (route) => {
    if (route.request().method() === 'POST') await route.fetch();
    await route.abort();
  });
  await addGoal(app, 'المشي كل يوم');
  await app.getByRole('button', { name: 'التقدم +10: المشي كل يوم' }).click();
  await expect(panel(app)).toContainText('التقدم: 10%');
  await first.setOffline(true);
  await openScreen(app, 'مهامي');
  await tap(app, 'مهمة جديدة');
  await app.getByRole('textbox', { name: 'مهمة جديدة' }).fill('دفع فاتورة الكهرباء');
  await tap(app, 'حفظ');
  await tap(app, 'تمت: دفع فاتورة الكهرباء');
  await app.getByRole('textbox', { name: 'الدليل' }).fill('رقم الوصل 77');
  await tap(app, 'حفظ');
  await first.unroute('**/api/vorla/goals');
  await first.setOffline(false);
  await app.reload();
  await app.clock.runFor(3600);

  const second = await phone({ seenLogin: true, role: 'user', userName: 'Salma', userEmail: email });
  await second.addCookies(await first.cookies());
  const other = await openApp(second);
  await expect(async () => {
    await other.reload();
    await other.clock.runFor(3600);
    await other.getByRole('tab', { name: 'الأهداف' }).click();
    await expect(panel(other).locator('.goal-row')).toHaveCount(1, { timeout: 1000 });
    await expect(panel(other)).toContainText('التقدم: 10%', { timeout: 1000 });
    await openScreen(other, 'مهامي');
    await expect(other.locator('#tasksList .row')).toHaveCount(1, { timeout: 1000 });
    await expect(other.locator('#tasksList')).toContainText('رقم الوصل 77', { timeout: 1000 });
  }).toPass({ timeout: 20_000 });
});

test('above the keyboard a panel’s field and its buttons work, and the conversation stays in view', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await app.getByRole('tab', { name: 'المزيد' }).click();
  await panel(app).getByRole('button', { name: 'ترجمة' }).click();
  await app.locator('#translateInput').click();
  await app.setViewportSize({ width: 360, height: 430 });
  await app.locator('#translateInput').fill('صباح الخير');
  expect((await app.locator('#homeScroll').boundingBox())?.height).toBeGreaterThan(90);
  await tap(app, 'ترجم');
  await expect(app.locator('#chatLog')).toContainText('ترجم صباح الخير إلى الإنجليزية');
  await expect(panel(app)).toBeHidden();
});

test.each([
  [360, 360],
  [360, 560],
  [360, 640],
  [640, 360],
])('in a view of %i by %i the end of every panel is in reach, with large text and files that wait', async (...size) => {
  const file = { text: 'https://example.com/menu', role: 'user', status: 'need-login' };
  const attach = { libraryId: null, name: file.text, type: 'text/uri-list', size: 0 };
  const messages = ['a', 'b'].map((id) => ({ ...file, id, clientId: id, attach: { ...attach, pendingUid: id } }));
  const conversations = [{ id: 'c', title: 'قائمة', ownerEmail: '', messages }] as unknown as Conversation[];
  const settings = { fontScale: 150 } as AppSettings;
  const app = await openApp(await phone({ seenLogin: true, settings, conversations, activeConversationId: 'c' }));
  const [width, height] = size;
  await app.setViewportSize({ width, height });
  for (const name of ['الأهداف', 'المزيد']) {
    await app.getByRole('tab', { name }).click();
    await expect(panel(app).getByRole('heading').first()).toBeInViewport();
    await app.mouse.move(width / 2, height - 30);
    for (let turn = 0; turn < 4; turn++) await app.mouse.wheel(0, 1000);
    await expect(panel(app).getByRole('button').last()).toBeInViewport({ ratio: 1 });
    for (let turn = 0; turn < 4; turn++) await app.mouse.wheel(0, -1000);
  }
});

test('of many photos only those in view are read', async () => {
  const app = await openApp(await phone({ seenLogin: true }));
  await app.evaluate(async () => {
    const bytes = await (
      await fetch('data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==')
    ).blob();
    for (let number = 0; number < 60; number++) {
      await window.BexaroStore.libraryAdd(new File([bytes], `${number}.gif`, { type: 'image/gif' }));
    }
  });
  await app.getByRole('tab', { name: 'الملفات' }).click();
  await app.getByRole('tab', { name: 'الوسائط' }).click();
  await expect(app.locator('.media-tile')).toHaveCount(60);
  await expect(app.locator('.media-tile img').first()).toBeVisible();
  expect(await app.locator('.media-tile img').count()).toBeLessThan(20);
  await app.locator('.media-tile').last().scrollIntoViewIfNeeded();
  await expect(app.locator('.media-tile img').last()).toHaveAttribute('src', /^blob:/);
  await goTo(app, 'الصور');
  // The last ones are drawn after the first.
  await expect(app.locator('#photosList .media-tile')).toHaveCount(60);
  await app.locator('#photosList .media-tile').last().click();
  await expect(app.locator('#mediaViewer img')).toHaveAttribute('alt', '0.gif');
});
