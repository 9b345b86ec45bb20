import type { Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, openForm, signedInPhone } from './app';

/** As much of a picture as tells its kind. */
const PNG = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);

async function openModes(app: Page): Promise<void> {
  await app.getByRole('tab', { name: 'المزيد' }).click();
  await app.getByRole('button', { name: 'وضعي وأماكني' }).click();
}

test('a place brings its mode, and what is kept there is on the account, also when the answer was lost', async () => {
  const { phone } = await signedInPhone();
  const app = await openApp(phone);
  await openModes(app);
  await openForm(app, 'modesPlace');
  await app.getByLabel('اسم المكان').fill('سوق السكر');
  await app.locator('#modesPlaceMode').selectOption('سوق');
  await app.getByLabel('أوافق على ربط هذا المكان').check();
  await app.getByRole('button', { name: 'سجّل المكان' }).dblclick();
  await app.getByRole('button', { name: 'أنا هنا' }).click();

  await phone.route('**/api/vorla/market-prices', async (route) => {
    if (route.request().method() !== 'POST') return route.continue();
    await route.fetch();
    await route.abort();
  });
  await openForm(app, 'marketAdd');
  await app.locator('#marketAddName').fill('البندورة');
  await app.locator('#marketAddPrice').fill('0,65');
  await openForm(app, 'marketBarcodeBtn');
  const uploading = app.waitForEvent('filechooser');
  await app.locator('#marketBarcodePhotoBtn').click();
  await (await uploading).setFiles({ name: 'barcode.png', mimeType: 'image/png', buffer: PNG });
  await app.getByRole('button', { name: 'احفظ السعر' }).click();
  await expect(app.locator('#marketEntriesList .row')).toHaveCount(1);

  await app.reload();
  await app.clock.runFor(3600);
  await openModes(app);
  await expect(app.locator('#modesPlaces .row')).toHaveCount(1);
  await openForm(app, 'marketPriceBtn');
  await app.locator('#marketPriceName').fill('بندورة');
  await app.getByRole('button', { name: 'اعرف السعر' }).click();
  await expect(app.locator('#marketPriceResult')).toContainText(/0\.65.*أُرفقت الصورة بالمنتج/);
  await app.getByRole('button', { name: 'مسجد' }).click();
  await app.getByRole('button', { name: 'بر الوالدين' }).click();
  await expect(app.locator('#chatLog')).toContainText('حدثني بحديث عن بر الوالدين');
  await expect(app.locator('#chatLog .msg.bexaro').last()).toBeInViewport();
});
