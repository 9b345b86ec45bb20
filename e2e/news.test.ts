import { randomUUID } from 'node:crypto';
import type { BrowserContext, Page } from 'playwright';
import { test } from 'vitest';
import { expect, goTo, openApp, phone, platformIs, signedInPhone } from './app';

test('a card whose answer was lost is there once, becomes one task, and stays with its account', async () => {
  const { phone: user } = await signedInPhone();
  await platformIs('normal', { browser: 'active' });
  const app = await openNews(user);
  await expect(app.locator('#newsBrowserBox')).toContainText('جلسة متصفح نشطة');

  await platformIs('losing', { path: '/api/vorla/news', count: 1 });
  await app.getByLabel('عنوان الخبر').fill('معرض الخبز');
  await app.getByRole('button', { name: 'إضافة البطاقة' }).click();
  const cards = app.locator('.news-card');
  await expect(cards).toHaveCount(1);
  await expect(app.locator('#newsBrowserBox')).toContainText('جلسة متصفح نشطة');

  await cards.getByRole('button', { name: 'لنقم بذلك' }).dblclick();
  await expect(cards).toContainText('صارت مهمة بقائمة مهامك');
  await app.reload();
  await app.clock.runFor(4000);
  await openDrawer(app, 'مهامي');
  await expect(app.locator('#tasksList .list-row')).toHaveCount(1);
  await openDrawer(app, 'الأخبار');
  await expect(cards).toHaveCount(1);
  await app.evaluate("BexaroBridge.setRole('guest')");
  await openDrawer(app, 'الأخبار');
  await expect(app.locator('#newsList')).toHaveText(/لا بطاقات أخبار بعد/);
});

test("a deadline is typed in the phone's time, shown in Amman's, and a guest finds it again", async () => {
  const guest = await phone({ seenLogin: true }, 'Europe/Berlin');
  const app = await openNews(guest);
  await app.getByLabel('عنوان الخبر').fill(randomUUID());
  await app.getByLabel('المهلة').fill('2099-01-05T09:30');
  await app.getByRole('button', { name: 'إضافة البطاقة' }).click();
  await app.locator('.news-card').waitFor();
  await app.close();
  const card = (await openNews(guest)).locator('.news-card');
  await card.getByRole('button', { name: 'معلومات' }).click();
  await expect(card).toContainText('05/01/2099 11:30 بتوقيت عمّان');

  // What is deleted keeps its place, and takes no more comments.
  await card.getByRole('button', { name: 'مناقشة' }).click();
  await expect(card.getByRole('textbox')).toBeVisible();
  await card.getByRole('button', { name: 'حذف البطاقة' }).click();
  await card.page().locator('.modal .danger').click();
  await expect(card).toHaveClass(/deleted/);
  await expect(card.locator('form')).toBeHidden();
});

async function openNews(on: BrowserContext): Promise<Page> {
  const app = await openApp(on);
  await openDrawer(app, 'الأخبار');
  return app;
}

async function openDrawer(app: Page, entry: string): Promise<void> {
  await goTo(app, entry);
}
