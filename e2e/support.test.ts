/*
 * Writes support tickets while the line breaks or is slow, and follows them until their answers
 * are read. A ticket goes out through the assistant's path, which is why platformIs is aimed there
 * and turnsOf can count what arrived. Later answers are placed on the platform by a request from
 * the test, and the app finds them when it is told to look.
 */
import type { Page } from 'playwright';
import { test } from 'vitest';
import { address, expect, goTo, openApp, platformIs, signedInPhone, turnsOf } from './app';

const tap = (app: Page, name: string) => app.getByRole('button', { name, exact: true }).click();

async function openSupport(app: Page): Promise<void> {
  await goTo(app, 'الدعم');
}

test('a ticket whose answer was lost goes on with a reply, and finds the answers that come later', async () => {
  const { phone, email } = await signedInPhone();
  const app = await openApp(phone);
  await openSupport(app);
  await tap(app, 'تذكرة جديدة');
  await app.getByRole('textbox', { name: 'العنوان' }).fill('Voice & sound <b>');
  await app.getByRole('textbox', { name: 'نص التذكرة' }).fill('It stops after a minute.');
  await app.locator('#supFiles').setInputFiles({ name: 'صوت.txt', mimeType: 'text/plain', buffer: Buffer.from('…') });
  // Only the first request is cut off, so the reply further down gets through.
  await platformIs('cut', { count: 1, path: '/api/vorla/assistant' });
  await tap(app, 'أنشئ التذكرة وأرسلها');
  await expect(app.locator('#supportSummary')).toContainText('لم يتم الإرسال');

  await app.reload();
  // Runs the timers of the reloaded page on by 3.6 seconds before the ticket is opened.
  await app.clock.runFor(3600);
  await openSupport(app);
  // The title is found with its "<b>" as plain characters, so it has not been taken for markup.
  await app.getByRole('button', { name: /Voice & sound <b>/ }).click();
  await app.getByRole('textbox', { name: 'الرد على التذكرة' }).fill('Since yesterday.');
  await tap(app, 'أرسل الرد');
  await expect(app.locator('#supportSummary')).toContainText('مؤكّد في سجل المنصة');
  // In the language of the user's own words.
  await expect(app.locator('.support-message.platform').last()).toContainText('has arrived');
  await expect(app.locator('.support-message.user', { hasText: 'لم يتم الإرسال' })).toHaveCount(0);
  // One turn for the ticket and one for the reply: the ticket whose answer was lost has not been
  // taken twice.
  expect(await turnsOf(email)).toBe(2);

  const [ref] = /KQ-[\d-]+/.exec((await app.locator('#supportSummary h2').textContent()) ?? '') ?? [];
  // The answer names its ticket by the reference from the heading, as in "KQ-12-3: update the
  // app.", so the app can tell where it belongs.
  const answer = { email, text: `${ref}: update the app.` };
  expect(await phone.request.post(new URL('/local/answer', address).href, { data: answer })).toBeOK();
  await tap(app, 'تحقق من الردود');
  await expect(app.locator('.support-message').last()).toContainText('update the app');
});

test('an answer that comes while the user is elsewhere waits in house and drawer until its ticket is opened', async () => {
  const { phone } = await signedInPhone();
  const app = await openApp(phone);
  await openSupport(app);
  await tap(app, 'تذكرة جديدة');
  await app.getByRole('textbox', { name: 'العنوان' }).fill('ألوان أهدأ');
  await app.getByRole('textbox', { name: 'نص التذكرة' }).fill('الأخضر قوي.');
  // A second's delay leaves time to go back before the answer comes. Were the ticket still open,
  // no badge would be due.
  await platformIs('slow', { seconds: 1, count: 1, path: '/api/vorla/assistant' });
  await tap(app, 'أنشئ التذكرة وأرسلها');
  await app.locator('#screenHead [data-back]').click();
  await expect(app.locator('.room .badge')).toHaveText('1');
  await app.locator('#menuBtn').click();
  // A locator searches anew at each use, so it still serves after the drawer has been closed and
  // opened again.
  const entry = app.locator('#drawer').getByRole('button', { name: 'الدعم' });
  await expect(entry.locator('.badge')).toHaveText('1');
  await entry.click();
  await app.getByRole('button', { name: /ألوان أهدأ/ }).click();
  await app.locator('#menuBtn').click();
  await expect(entry.locator('.badge')).toHaveCount(0);
});
