/*
 * Drives the market card through the rendered chat, with a fake host that answers each address
 * from a list and records what was sent. `open` prepares the page for a test, `look` fills in and
 * sends one of the search forms, and the assertions read the resulting text, the form fields and
 * the state that window.BexaroMarket gives.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '../../chat/attachments/camera-notices';
import { renderChat } from '../../chat/conversation-view';
import { type Answer, fakeHost, lateAnswer } from '../../platform/fake-host';
import { noteAccountChange } from '../../store/account';
import { replaceState } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { settled } from '../../testing/settled';
import './modes-bar';

/**
 * The host names `market` as the current mode, without which the card would not be drawn.
 */
const MODES = { 'GET /api/vorla/modes': [{ body: { currentMode: 'market', places: [], actions: [] } }] };
const BOOK = 'GET /api/vorla/market-prices';
const SAVE = 'POST /api/vorla/market-prices';
const search = (query: string) => `${BOOK}?${query}`;

const bread = { id: 1, name: 'خبز', price: 2.5, market: '', barcode: '', createdAt: '2026-03-07T08:00:00Z' };
const milk = { id: 2, name: 'Milk', price: 0.9, market: 'Carrefour', barcode: '625', createdAt: '', photoFileId: 'f' };

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  // Tells the modules that the account is another, so that a book or photo from the test before
  // doesn't carry over.
  noteAccountChange();
});

const place = (id: string) => document.getElementById(id) as HTMLInputElement;
const toasted = () => document.querySelector('#toast span')?.textContent;
/**
 * Templates leave line breaks and indents between elements; folding them into single spaces makes
 * the text comparable.
 */
const textOf = (id: string) => place(id).textContent?.replace(/\s+/g, ' ').trim();

async function open(answers: Record<string, (Answer | Promise<Answer>)[]>) {
  const sent = fakeHost({ ...MODES, ...answers });
  renderChat();
  // The card appears only after the modes have been answered, so the test waits for its list
  // before it lets the remaining requests finish.
  await vi.waitFor(() => expect(place('marketEntriesList')).not.toBeNull());
  await settled();
  // Gives a reader for the bodies sent to one address, in order; a request without a body reads as
  // null.
  return (to: string) => sent.filter((request) => request.to === to).map(({ body }) => JSON.parse(body ?? 'null'));
}

/**
 * The field is named after the tool by default, as `marketPriceName` for `marketPrice`. The
 * barcode form has a different field name and passes it.
 */
function look(tool: string, text: string, field = `${tool}Name`): void {
  place(field).value = text;
  place(`${tool}Btn`).click();
}

test('a look-up shows the product that was asked for last, and what is known of it', async () => {
  // Held back until the answer for milk is on the screen, so that the older request ends last.
  const late = lateAnswer();
  await open({
    [search('q=bread')]: [late.promise],
    [search('q=milk')]: [{ body: { prices: [milk] } }],
    [search('q=tea')]: [500, { body: {} }],
  });
  look('marketPrice', 'bread');
  look('marketPrice', 'milk');
  const line = 'Milk — السعر: 0.9 — السوق: Carrefour — أُرفقت الصورة بالمنتج';
  await vi.waitFor(() => expect(textOf('marketPriceResult')).toBe(line));
  // The answer for bread arrives now and must not replace the newer line.
  late.resolve({ body: { prices: [bread] } });
  await settled();
  expect(textOf('marketPriceResult')).toBe(line);
  look('marketPrice', 'tea');
  await vi.waitFor(() => expect(textOf('marketPriceResult')).toContain('تعذّر جلب دفتر الأسعار من المنصة'));
  // The button in the failure text asks again. The second answer has no `prices` at all and must
  // read like an empty list.
  document.querySelector<HTMLElement>('#marketPriceResult .btn')?.click();
  await vi.waitFor(() => expect(textOf('marketPriceResult')).toBe('السعر غير متوفر — أدخله من فاتورتك'));
});

test('a barcode that the book lacks goes into the form for its price', async () => {
  await open({ [search('barcode=777')]: [{ body: { prices: [] } }] });
  // The spaces around the code are dropped: the request goes out as `barcode=777`, and the form
  // later gets 777.
  look('marketBarcode', ' 777 ', 'marketBarcodeCode');
  await vi.waitFor(() => expect(textOf('marketBarcodeResult')).toContain('باركود غير معروف'));
  place('marketBarcodeAddBtn').click();
  expect([place('marketAddBarcode').value, document.activeElement?.id]).toEqual(['777', 'marketAddName']);
});

test('a price is a number above zero, and takes the waiting photo along once', async () => {
  const sentTo = await open({
    [BOOK]: [{ body: { prices: [] } }, { body: { prices: [bread] } }],
    [SAVE]: [{ body: {} }],
  });
  expect(textOf('marketEntriesList')).toContain('دفتر أسعارك فارغ بعد');
  // Stands for a photo already uploaded and waiting for a product.
  window.BexaroMarket.setPhotoFileId('f1');
  place('marketAddName').value = 'خبز';
  for (const wrong of ['', '0', '-1', 'x']) {
    place('marketAddPrice').value = wrong;
    place('marketAddSaveBtn').click();
    expect(toasted()).toBe('اكتب سعراً صحيحاً من الفاتورة');
  }
  // Arabic digits and a decimal comma are accepted: this text is sent as 12.5.
  place('marketAddPrice').value = '١٢,٥';
  place('marketAddSaveBtn').click();
  // The list shows 2.5 from the second answer, not the 12.5 just typed, which proves that the book
  // is fetched again after saving.
  await vi.waitFor(() => expect(textOf('marketEntriesList')).toBe('خبز السعر: 2.5 — التاريخ: 07/03/2026'));
  const price = { name: 'خبز', price: 12.5, market: '', barcode: '' };
  // Exactly one request was sent, so none of the four wrong prices left the page.
  expect(sentTo(SAVE)).toEqual([{ ...price, photoFileId: 'f1' }]);
  expect(window.BexaroMarket.state()).toMatchObject({ loaded: true, photoFileId: null });
});

test('after a refused camera, the field that asked for it takes a photo from the device', async () => {
  await open({ [BOOK]: [{ body: { prices: [] } }] });
  const field = place('marketBarcodePhotoInput');
  // Notes the `capture` attribute at the moment of each click, since it is changed for one click
  // only.
  const askedFor: (string | null)[] = [];
  field.addEventListener('click', () => askedFor.push(field.getAttribute('capture')));
  place('marketAddPhotoBtn').click();
  window.__onCameraDenied();
  document.querySelector<HTMLElement>('.modal .main')?.click();
  // The first click asks for the camera, the one after the refusal has no `capture` and so offers
  // the device's files, and afterwards the attribute is back.
  expect([...askedFor, field.getAttribute('capture')]).toEqual(['environment', null, 'environment']);
});

test('neither the book nor a waiting photo reaches the next account', async () => {
  // The first account gets milk, the second a failure, so anything of milk that still shows would
  // be a leftover.
  await open({ [BOOK]: [{ body: { prices: [milk] } }, 500] });
  window.BexaroMarket.setPhotoFileId('f1');
  expect(textOf('marketEntriesList')).toContain('Milk');
  signInAs('b@example.com');
  noteAccountChange();
  // Checked before the next drawing: the state is emptied by the account change itself, not by the
  // answer that follows.
  expect(window.BexaroMarket.state()).toEqual({ loaded: false, entries: [], photoFileId: null });
  renderChat();
  await vi.waitFor(() => expect(textOf('marketEntriesList')).toBe('تعذّر جلب دفتر الأسعار من المنصة إعادة المحاولة'));
});
