import { readFileSync } from 'node:fs';
import { test } from 'vitest';
import { expect, goTo, openApp, phone, send, signedInPhone } from './app';

test('a new phone has what the last one had, and of what was deleted there for good no word is left', async () => {
  const { phone: old, email } = await signedInPhone();
  const app = await openApp(old);
  const photo = { name: 'قطة.png', mimeType: 'image/png', buffer: await app.screenshot() };
  await app.locator('#attachInput').setInputFiles(photo);
  await expect(app.locator('.attach-card')).toContainText('أُرسل إلى المنصة');
  await goTo(app, 'محادثة جديدة');
  await send(app, 'سرّ العائلة');
  await expect(app.getByRole('log').locator('.msg.bexaro:not(.typing)')).toHaveCount(1);
  await goTo(app, 'محادثاتي');
  const saved = { messages: [{ role: 'user', text: 'وصفة الجدّة' }], title: 'وصفات' };
  await app.locator('#chatImportInput').setInputFiles({
    name: 'chats.json',
    mimeType: 'application/json',
    buffer: Buffer.from(JSON.stringify({ conversations: [saved] })),
  });
  await app.getByRole('button', { name: 'إجراءات المحادثة: سرّ العائلة' }).click();
  await app.getByRole('button', { name: 'انقل إلى السلة' }).click();
  await app.locator('.modal').getByRole('button', { name: 'انقل إلى السلة' }).click();
  await goTo(app, 'سلة المحذوفات');
  await app.getByRole('button', { name: 'حذف نهائي: سرّ العائلة' }).click();
  await app.locator('.modal .danger').click();
  // Nobody touches it any more.
  const kept = async () => (await old.request.get('/api/vorla/my-data')).text();
  await expect.poll(kept).not.toContain('سرّ العائلة');
  await app.close();

  const due = { action: 'chat_reminder', kind: 'once', runAt: new Date(Date.now() - 1000), note: 'خذي الدواء' };
  expect(await old.request.post('/api/automations', { data: due })).toBeOK();
  const fresh = await phone({ seenLogin: true });
  expect(await fresh.request.post('/api/auth/login', { data: { email, password: 'a good password' } })).toBeOK();
  const next = await openApp(fresh);
  // It opens by itself, as the newest.
  await expect(next.getByRole('log')).toContainText('وصفة الجدّة');
  await expect(next.getByRole('log')).toContainText('خذي الدواء');
  await goTo(next, 'محادثاتي');
  expect(await next.evaluate(() => JSON.stringify(window.BexaroStore.state))).not.toContain('سرّ العائلة');
  await next.locator('#chatsList').getByRole('button', { name: 'قطة.png', exact: true }).click();
  const shown = next.getByRole('log').getByRole('img', { name: 'قطة.png' });
  await expect.poll(() => shown.evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBe(360);
  // It was for the other phone's questions.
  await send(next, 'شكرًا');
  await expect(next.getByRole('log').locator('.msg.bexaro:not(.typing)')).toHaveCount(1);
  await expect(next.getByRole('log')).not.toContainText('وصلني');

  await next.evaluate(() => (window.BexaroStore.state.instructions = 'خاطبني بصيغة المؤنث'));
  await goTo(next, 'بيت بكسارو');
  await next.getByRole('button', { name: 'الحساب' }).first().click();
  const download = next.waitForEvent('download');
  await next.getByRole('button', { name: 'صدّر نسخة كاملة من بياناتي' }).click();
  const copy = readFileSync(await (await download).path(), 'utf8');
  expect(JSON.parse(copy).onThisPhone).toMatchObject({ instructions: 'خاطبني بصيغة المؤنث' });
  expect(copy).toContain('وصفة الجدّة');
  expect(copy).not.toContain('سرّ العائلة');
});
