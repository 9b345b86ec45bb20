import type { Page } from 'playwright';
import { afterAll, test, vi } from 'vitest';
import { expect, openApp, phone, send, signedInPhone } from './app';

/** Tells how a photo lies that it sees, reminds at an hour of its own, and else repeats the question before. */
const model = await vi.hoisted(async () => {
  const { serveModel, wordsOf } = await import('../local/platform/test-model');
  const tomorrow = new Date(Date.now() + 27 * 60 * 60 * 1000).toISOString().slice(0, 10);
  const served = await serveModel((question, messages) => {
    const photo = messages.flatMap(({ content }) => (typeof content === 'string' ? [] : content))[0]?.image_url;
    if (question.includes('ذكّرني')) {
      return { calls: [['remind_once', { what: 'أتصل بالمورّد', day: tomorrow, time: '09:00' }]] };
    }
    if (photo) {
      const jpeg = Buffer.from(photo.url.split(',')[1] ?? '', 'base64');
      const frame = jpeg.indexOf(Buffer.from([0xff, 0xc0]));
      return `${jpeg.readUInt16BE(frame + 7)} × ${jpeg.readUInt16BE(frame + 5)}`;
    }
    return `قلت قبلها: ${wordsOf(messages.at(-3)).split('\n').at(-1) || 'لا شيء'}`;
  });
  process.env.MODEL_URL = served.url;
  return served;
});
afterAll(model.close);

test('two questions about a photo, and a reminder in free words', async () => {
  const user = await signedInPhone();
  const app = await openApp(user.phone);
  const chooser = app.waitForEvent('filechooser');
  await app.getByRole('button', { name: 'إرفاق ملف' }).click();
  await app.getByRole('menuitem', { name: 'الصور' }).click();
  await (await chooser).setFiles({ name: 'قطة.jpg', mimeType: 'image/jpeg', buffer: await sideways(app) });
  await expect(app.locator('.attach-card')).toContainText('أُرسل إلى المنصة');
  const log = app.getByRole('log');
  await send(app, 'ما هذه؟');
  await expect(log).toContainText('512 × 1024');
  await send(app, 'وما لونها؟');
  await expect(log.getByText('512 × 1024')).toHaveCount(2);

  await send(app, 'ذكّرني أتصل بالمورّد بكرا الصبح');
  await log.getByRole('button', { name: /^ذكّرني غداً .* 9 صباحاً/ }).click();
  await app.getByRole('button', { name: 'إرسال' }).click();
  await expect(log).toContainText('سأذكّرك غداً');
});

test('what is said in a call follows what was said before, until it ends', async () => {
  for (const user of [(await signedInPhone()).phone, await phone({ seenLogin: true })]) {
    const app = await openApp(user);
    await app.clock.resume();
    await app.evaluate(() => Object.assign(window.BexaroStore.state.settings, { micConsent: true }));
    const call = app.getByRole('dialog', { name: 'بكسارو فورلا' });
    const say = async (sentence: string, answer: string) => {
      await app.getByRole('textbox', { name: 'What is said' }).fill(sentence);
      await app.keyboard.press('Enter');
      await expect(call).toContainText(`قلت قبلها: ${answer}`);
    };
    for (const opened of ['first', 'again']) {
      await app.evaluate(() => window.BexaroBridge.openCall());
      await call.getByRole('button', { name: 'السماعة' }).click();
      await say(`ما عاصمة الأردن؟ ${opened}`, 'لا شيء');
      await say('وكم عدد سكانها؟', `ما عاصمة الأردن؟ ${opened}`);
      await call.getByRole('button', { name: 'إنهاء' }).click();
    }
    await expect(app.getByRole('log')).not.toContainText('عاصمة');
  }
});

/** A photo of 1600 × 800 dots as a phone takes it that is held upright: it lies on its side, and says so. */
async function sideways(app: Page): Promise<Buffer> {
  const address = await app.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1600, height: 800 });
    canvas.getContext('2d')?.fillRect(0, 0, 800, 800);
    return canvas.toDataURL('image/jpeg');
  });
  const photo = Buffer.from(address.split(',')[1] ?? '', 'base64');
  const turned = Buffer.from('ffe100224578696600004d4d002a00000008000101120003000000010006000000000000', 'hex');
  return Buffer.concat([photo.subarray(0, 2), turned, photo.subarray(2)]);
}
