/*
 * Builds the market card: five folding tools above, the price book with its form below. Three
 * tools search by name and differ only in how they show the entries, one searches by barcode, and
 * one hands the question to the chat. The forms and foldings are made once on load, and each
 * redraw of the modes bar calls their views again. Searches go through `pricesLike`, and an
 * unknown barcode or a photo leads on to the price form.
 */
import { html, nothing } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { requestSend } from '../../chat/composer';
import type { PriceBookEntry } from '../../platform/endpoints/market-prices';
import { askForm, searchForm } from '../../shell/kit/ask-form';
import { cardSection } from '../../shell/kit/card-section';
import { folding } from '../../shell/kit/folding';
import type { IconName } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { mixedText, ownSentence } from '../../shell/kit/mixed-text';
import { emptyNote } from '../../shell/kit/rows';
import { toast } from '../../shell/kit/toast';
import type { TextKey } from '../../shell/strings';
import { recordsOf } from '../../util/record';
import { latestPrices, priceForm, priceLine, priceRows, pricesLike } from './price-book';
import { drawModesBar } from './user-modes';

/**
 * Shows every entry found, each as a line of text, where the two searches below show rows and stop
 * at 5 and 10.
 */
const price = nameSearch('marketPrice', (entries) =>
  entries.length
    ? entries.map((entry) => html`<p>${mixedText(entry.name)} — ${ownSentence(priceLine(entry))}</p>`)
    : emptyNote(t('marketPriceMissing')),
);
/**
 * `priceRows` gives nothing for an empty list, so `??` puts the note in its place.
 */
const product = nameSearch(
  'marketProduct',
  (entries) => priceRows(entries.slice(0, 5)) ?? emptyNote(t('marketProductUnknown')),
);
/**
 * With no entry found, the typed name can go to the assistant as a chat request.
 */
const search = nameSearch(
  'marketSearch',
  (entries, name) =>
    priceRows(entries.slice(0, 10)) ??
    html`${emptyNote(t('marketSearchEmpty'))}
      <button id="marketSearchAskBtn" class="btn" @click=${() => requestSend(t('marketSearchAskRequest', { name }))}>
        ${t('marketAskAssistant')}
      </button>`,
);
const barcode = searchForm({
  ids: { field: 'marketBarcodeCode', button: 'marketBarcodeBtn', result: 'marketBarcodeResult' },
  label: 'marketBarcodePh',
  type: 'barcode',
  button: 'marketBarcodeBtn',
  wrong: 'marketNeedName',
  // Offers a photo beside the code. It is kept with a product in the price form; no code is read
  // from it.
  more: () =>
    html`<button type="button" id="marketBarcodePhotoBtn" class="btn" @click=${takePhoto}>
      ${t('marketBarcodePhotoBtn')}
    </button>`,
  read: (code) => pricesLike({ barcode: code }),
  // An answer without `prices` counts as an empty list and so leads to the offer to add the code.
  result: ({ prices }, code) => priceRows(recordsOf(prices)) ?? unknownBarcode(code),
  failed: 'marketLoadFailed',
  redraw: drawModesBar,
});

const tools = [
  tool('marketPriceBtn', 'category', price.view),
  tool('marketProductBtn', 'shop', product.view),
  tool('marketSearchBtn', 'search', search.view),
  tool('marketAskBtn', 'chat', () => [askAssistant(), html`<div id="marketAskResult"></div>`]),
  tool('marketBarcodeBtn', 'camera', barcode.view),
];

/** The prices that the user copied from receipts. No price comes from anywhere else. */
export function marketCard() {
  return [
    cardSection(
      { title: 'marketTitle', sub: 'marketBarcodeNoDecode' },
      tools.map((view) => view()),
    ),
    cardSection({ title: 'marketBookTitle' }, [latestPrices(), priceForm.view()]),
  ];
}

/**
 * Wraps one tool in a section behind its opener button. The name in `title` serves as the opener's
 * id and text key and also gives the section its id, as `marketPriceBtnForm`.
 */
function tool(title: TextKey, icon: IconName, content: () => unknown) {
  const id = `${title}Form`;
  const folded = folding({ id, opener: title, icon, redraw: drawModesBar });
  return () => {
    // The folded section is hidden but stays in the page with its content, so a typed name isn't
    // lost. The opener shows only while it is folded.
    const isFolded = folded.isFolded();
    return html`${isFolded ? folded.button() : nothing}
      <section id=${id} class="market-tool" role="group" aria-label=${t(title)} ?hidden=${isFolded} ${ref(folded.watch)}>
        ${content()}
      </section>`;
  };
}

/**
 * One prefix yields the ids and the button's text: `marketPrice` gives `marketPriceName`,
 * `marketPriceBtn` and `marketPriceResult`. A further prefix therefore needs a text under its
 * `Btn` name.
 */
function nameSearch(
  begin: 'marketPrice' | 'marketProduct' | 'marketSearch',
  result: (entries: PriceBookEntry[], name: string) => unknown,
) {
  return searchForm({
    ids: { field: `${begin}Name`, button: `${begin}Btn`, result: `${begin}Result` },
    label: 'marketNamePh',
    button: `${begin}Btn`,
    wrong: 'marketNeedName',
    read: (q) => pricesLike({ q }),
    result: ({ prices }, name) => result(recordsOf(prices), name),
    failed: 'marketLoadFailed',
    redraw: drawModesBar,
  });
}

/**
 * Unlike the searches, this asks the price book nothing: the answer comes in the chat.
 */
function askAssistant() {
  return askForm(
    {
      ids: { field: 'marketAskName', button: 'marketAskBtn' },
      label: 'marketNamePh',
      button: 'marketAskBtn',
      wrong: 'marketNeedName',
      redraw: drawModesBar,
    },
    (name) => requestSend(t('marketAskRequest', { name })),
  );
}

/**
 * Carries the code over into the price form, so only the name and the price remain to be typed.
 */
function unknownBarcode(code: string) {
  return html`${emptyNote(t('marketBarcodeUnknown'))}
    <button id="marketBarcodeAddBtn" class="btn" @click=${() => priceForm.fill({ marketAddBarcode: code })}>
      ${t('marketAddTitle')}
    </button>`;
}

/**
 * Runs in the tap itself without waiting for anything, because browsers open a file picker only on
 * a user's action.
 */
function takePhoto(): void {
  const picker = document.getElementById('marketBarcodePhotoInput');
  // It waits there for its price.
  priceForm.unfold();
  if (picker) picker.click();
  else toast(t('marketPhotoFailed'));
}
