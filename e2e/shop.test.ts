/*
 * Goes through the shopping part of the app: prices and offers, a room plan shared by two phones,
 * and a table that compares products. Each test opens it with openShop, which returns once the
 * rooms have been pulled, and enters data with fillIn, which returns right after the tap on save.
 * Where a later step needs the platform to have the data, the test therefore sets up its own wait
 * for the response before it fills in the form.
 */
import type { BrowserContext, Page } from 'playwright';
import { test } from 'vitest';
import { expect, openApp, phone, platformIs, signedInPhone } from './app';

test('an offer gets its draft from the platform, and the price book knows what tomatoes cost', async () => {
  const { phone: own } = await signedInPhone();
  const price = { name: 'بندورة بلدية', price: 0.65, market: 'السوق المركزي' };
  expect(await own.request.post('/api/vorla/market-prices', { data: price })).toBeOK();
  const app = await openShop(own, 'ماركت');
  await app.getByRole('button', { name: 'سعر البندورة' }).click();
  await expect(app.getByRole('status').filter({ hasText: 'المصدر' })).toContainText(
    /0\.65 · المصدر: السوق المركزي · \d\d\/\d\d\/20/,
  );

  const kept = app.waitForResponse(/market-listings$/);
  // The price is typed in Arabic digits, as a user's keyboard may give them.
  await fillIn(app, 'احفظ قائمة', { 'عنوان القائمة': 'كنبة IKEA', 'السعر (اختياري)': '١٨٠' });
  await kept;
  // No fields are given, so the form is only opened and saved. The draft has to take its subject
  // from the listing kept just before, hence the wait for that one.
  await fillIn(app, 'مسودة تفاوض', {});
  const panel = app.locator('#dockPanel');
  await expect(panel).toContainText(/مسودة تفاوض: .*كنبة IKEA/);
  await app.getByRole('button', { name: 'أوافق على المراجعة' }).click();
  await expect(panel).toContainText('وافقت على المسودة — لم تُرسَل بعد');
});

test('a piece of furniture whose answer was lost is there once on both phones, and left is left in both languages', async () => {
  const { phone: first, email } = await signedInPhone();
  const app = await openShop(first, 'مخطط الغرفة');
  const kept = app.waitForResponse(/rooms$/);
  await fillIn(app, 'غرفة جديدة', { 'اسم الغرفة': 'غرفة الجلوس', 'العرض بالمتر': '4', 'الطول بالمتر': '3' });
  await kept;
  // Also the answer that would tell that it has arrived.
  await platformIs('losing', { path: '/api/vorla/batch12a/rooms', count: 2 });
  await fillIn(app, 'أضف قطعة أثاث', { 'اسم قطعة الأثاث': 'TV', 'الموضع س': '50' });
  await expect(app.locator('#toast')).toContainText('حُفظ على الجهاز فقط');
  await app.close();

  // The second phone runs in English, so the same plan is tried with the labels and the direction
  // words of both languages.
  const second = await phone({ seenLogin: true, role: 'user', userName: 'Salma', userEmail: email, lang: 'en' });
  const proof = { email, password: 'a good password' };
  expect(await second.request.post('/api/auth/login', { data: proof })).toBeOK();
  for (const [one, tab, left] of [
    [first, 'مخطط الغرفة', 'يسار'],
    [second, 'Room plan', 'Left'],
  ] as const) {
    const again = await openShop(one, tab);
    await again.locator('#dockPanel').getByRole('button', { name: tab }).click();
    const piece = again.locator('.room-plan > *');
    // Exactly one piece, although the app was told of no success and may have sent it again.
    await expect(piece).toHaveCount(1);
    const before = await piece.boundingBox();
    await again.getByRole('button', { name: left }).dblclick();
    // Each of the two taps moves it by a quarter of its width.
    const { x = 0, width = 0 } = before ?? {};
    // With a piece 40 wide at 200, two taps must bring it to 180 in either language. Polled
    // because the move need not be done when the taps return.
    await expect.poll(async () => (await piece.boundingBox())?.x).toBeCloseTo(x - width / 2, 0);
  }
});

test('five products pass by beside the names of their details', async () => {
  const { phone: own } = await signedInPhone();
  const app = await openShop(own, 'مقارنة المزايا');
  await fillIn(app, 'مقارنة جديدة', { 'عنوان المقارنة': 'هاتف لأمي' });
  for (const name of ['Galaxy A15', 'Redmi 13C', 'Nokia', 'iPhone SE', 'Honor']) {
    await fillIn(app, 'أضف خياراً', { 'اسم الخيار': name, المواصفات: 'الشاشة: 6.5' });
  }
  const last = app.getByRole('columnheader', { name: 'Honor' });
  const spec = app.getByRole('rowheader', { name: 'الشاشة' });
  await expect(last).not.toBeInViewport();
  await last.scrollIntoViewIfNeeded();
  await expect(last).toBeInViewport();
  await expect(spec).toBeInViewport({ ratio: 1 });
  // The panel must not have moved sideways itself, or the names of the details would have gone
  // along with it.
  expect(await app.locator('#dockPanel').evaluate(({ scrollLeft }) => scrollLeft)).toBe(0);
});

/**
 * The wait for the rooms is set up before the taps, as the pull may start with any of them. The
 * patterns match the way there in both languages, but tab has to be in the language of that phone.
 */
async function openShop(on: BrowserContext, tab: string): Promise<Page> {
  const app = await openApp(on);
  const pulled = app.waitForResponse(/batch12a\/rooms$/);
  await app.getByRole('tab', { name: /المزيد|More/ }).click();
  await app.getByRole('button', { name: /التسوق والبيت|Shopping & home/ }).click();
  await app.getByRole('tab', { name: tab }).click();
  await pulled;
  return app;
}

/**
 * Opens the form by its button in the panel, fills the fields in the order given and saves. The
 * name of the save button is Arabic, so this works only on a phone in that language.
 */
async function fillIn(app: Page, form: string, typed: Record<string, string>): Promise<void> {
  await app.locator('#dockPanel').getByRole('button', { name: form }).click();
  for (const [label, text] of Object.entries(typed)) await app.getByLabel(label).fill(text);
  await app.getByRole('button', { name: 'حفظ', exact: true }).click();
}
