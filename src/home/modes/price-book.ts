import { html } from 'lit-html';
import type { PriceBookEntry } from '../../platform/endpoints/market-prices';
import { act } from '../../shell/kit/account/act';
import { listReply, remoteSource } from '../../shell/kit/account/remote-source';
import { unlessGone } from '../../shell/kit/account/unless-gone';
import { arrangedRows } from '../../shell/kit/arranged-rows';
import type { Left } from '../../shell/kit/arrangement';
import { busy } from '../../shell/kit/busy';
import { entryForm } from '../../shell/kit/entry-form';
import { amountField, textField } from '../../shell/kit/form-fields';
import { fileField } from '../../shell/kit/held-fields';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { failureNote, loadingSign } from '../../shell/kit/remote-view';
import { deleteButton, emptyNote, listRow, rowList } from '../../shell/kit/rows';
import { isNumber } from '../../util/number';
import { recordsOf } from '../../util/record';
import { displayDate } from '../../util/time';
import { drawModesBar } from './user-modes';

/** How many of the latest entries stand in the card. */
const SHOWN_ENTRIES = 10;

export const book = remoteSource(() => pricesLike(), drawModesBar);
const deleting = busy(drawModesBar);
const latest = arrangedRows<PriceBookEntry>(drawModesBar);
/** What was deleted here: what was found by a name is not read again. */
const deleted = new Set<number>();

const photo = fileField({
  label: 'marketBarcodePhotoBtn',
  accept: 'image/*',
  camera: true,
  waits: 'marketPhotoSaved',
  arrived: 'marketPhotoSaved',
  failed: 'marketPhotoFailed',
  lost: 'marketPhotoFailed',
  ids: { input: 'marketBarcodePhotoInput', button: 'marketAddPhotoBtn', note: 'marketAddPhotoNote' },
});

/** A price from a receipt. */
export const priceForm = entryForm(
  {
    button: 'marketSaveBtn',
    opener: 'marketAddTitle',
    ids: { form: 'marketAddForm', button: 'marketAddSaveBtn' },
    fields: {
      marketAddName: textField('marketNamePh', { required: true, wrong: 'marketNeedName' }),
      marketAddPrice: amountField('marketPricePh', { above: 0, wrong: 'marketNeedPrice' }),
      marketAddMarket: textField('marketMarketPh'),
      marketAddBarcode: textField('marketBarcodePh', { type: 'barcode' }),
      photo,
    },
    save: ({ photo: photoFileId, ...typed }) =>
      window.BexaroPlatform?.saveMarketPrice({
        name: typed.marketAddName,
        price: typed.marketAddPrice,
        market: typed.marketAddMarket,
        barcode: typed.marketAddBarcode,
        ...(photoFileId && { photoFileId }),
      }),
  },
  { texts: { saved: 'marketSaved', failed: 'marketSaveFailed' }, source: book, redraw: drawModesBar },
);

export const marketBook = {
  state: () => ({
    loaded: !book.isNew && !book.isLoading,
    entries: recordsOf(book.reply?.prices),
    photoFileId: photo.fileId() ?? null,
  }),
  reload: () => void book.load(),
  setPhotoFileId(id: string): void {
    photo.hold(id);
    drawModesBar();
  },
};
window.BexaroMarket = marketBook;

/** What the user noted of a product; the whole book without one. */
export function pricesLike(search?: { q?: string; barcode?: string }) {
  return listReply(window.BexaroPlatform?.fetchMarketPrices(search), 'prices');
}

export function latestPrices() {
  if (book.isNew) void book.load();
  return html`<div id="marketEntriesList">${content()}</div>`;

  function content(): unknown {
    if (book.reply)
      return latest.view(recordsOf(book.reply.prices).slice(0, SHOWN_ENTRIES), priceRow, emptyNote(t('marketEmpty')));
    return book.told ? failureNote(t('marketLoadFailed'), book) : loadingSign();
  }
}

/** Nothing where there are no entries. */
export function priceRows(entries: PriceBookEntry[]) {
  return entries.length ? rowList(entries, (entry) => priceRow(entry)) : undefined;
}

function priceRow(entry: PriceBookEntry, left?: Left) {
  const { id, name, barcode } = entry;
  return listRow({
    title: barcode ? [name, barcode] : name,
    details: ownSentence(priceLine(entry)),
    marks: { 'market-entry': id },
    controls: deleteButton(name, () => removePrice(entry), deleting.isRunning(id), { 'market-del': id }),
    isLeaving: deleting.isRunning(id),
    left: left ?? (deleted.has(id) ? 'deleted' : undefined),
  });
}

export function priceLine({ price, market, createdAt, photoFileId }: PriceBookEntry): string {
  const date = displayDate(createdAt);
  return [
    isNumber(price) && `${t('marketPriceLabel')}: ${price}`,
    market && `${t('marketMarketLabel')}: ${market}`,
    date && `${t('marketDateLabel')}: ${date}`,
    photoFileId && t('marketPhotoSaved'),
  ]
    .filter(Boolean)
    .join(' — ');
}

function removePrice(entry: PriceBookEntry): void {
  const { id } = entry;
  latest.mayLeave(entry, 'deleted');
  void act(deleting, {
    key: id,
    send: () => unlessGone(window.BexaroPlatform?.deleteMarketPrice(id)),
    done: 'marketDeleted',
    failed: 'marketSaveFailed',
    after() {
      deleted.add(id);
      return book.load();
    },
    onAccount: { read: book.load, wasMade: () => recordsOf(book.reply?.prices).every((entry) => entry.id !== id) },
  });
}
