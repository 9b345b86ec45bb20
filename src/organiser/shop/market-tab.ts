import { html } from 'lit-html';
import { confirmDialog } from '../../shell/kit/dialogs';
import { longField, optionalAmount, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { recordForm } from '../../shell/kit/record-form';
import { facts } from '../../shell/kit/row-texts';
import { listRow, rowButton, type Title } from '../../shell/kit/rows';
import { toastSaved } from '../../shell/kit/toast';
import {
  type MarketDraft,
  type MarketListing,
  marketDraft,
  marketListing,
  type Pickup,
  pickup,
} from '../../store/records/shop';
import { displayDate } from '../../util/time';
import { addButton, partRows, recordRows } from '../record-rows';
import { reviewButtons } from '../review';
import { drafts, listings, pickups } from './lists';
import { tomatoPrice } from './tomato-price';

const DATE_LENGTH = 10;
const listingRows = recordRows(listings, 'shpListingsEmpty', listingRow);
const draftRows = partRows(2, draftRow);
const pickupRows = recordRows(pickups, 'shpPickupsEmpty', pickupRow);

/** Offers that the user found, from the first note to the pickup. Nothing is sent to a seller from here. */
export function renderShpMarket() {
  return [
    html`<p class="note">${t('shpNoSearch')}</p>`,
    tomatoPrice(),
    listingRows(listings.records()),
    html`<h3 class="part-title">${t('shpPickupsTitle')}</h3>`,
    pickupRows(pickups.records()),
    addButton('shpAddListing', shpListingForm),
  ];
}

function listingRow(listing: MarketListing) {
  const { id, title, seller, price, url, notes, status } = listing;
  const own = drafts.records().filter(({ listingId }) => listingId === id);
  return html`
    ${listRow({
      title,
      details: [
        facts(
          seller,
          price === null ? t('shpPriceNotMentioned') : String(price),
          status === 'negotiating' && t('shpNegotiating'),
        ),
        url,
        notes,
      ],
      controls: [
        rowButton(t('shpNegotiating'), () => listings.change(listing, { status: 'negotiating' }, 'status'), {
          of: title,
        }),
        rowButton(t('shpDraft'), () => shpDraftForm(listing), { of: title }),
        rowButton(t('shpArrangePickup'), () => shpPickupForm(listing), { of: title }),
      ],
    })}
    ${draftRows(own, id, title)}`;
}

const DRAFT_STATUS = {
  draft: 'shpDraftPending',
  review_approved: 'shpDraftApproved',
  review_rejected: 'shpDraftRejected',
} as const;

function draftRow(draft: MarketDraft) {
  const { draftText, status } = draft;
  return listRow({
    title: html`${t('shpDraft')}: ${mixedText(draftText)}`,
    details: t(DRAFT_STATUS[status]),
    controls: status === 'draft' && reviewButtons(drafts, draft, draftText),
    look: 'part-row',
  });
}

const PICKUP_STATUS = {
  planned: 'shpPickupSaved',
  confirmed_by_user: 'shpPickupConfirmed',
  done: 'shpPickupDone',
  cancelled: 'shpPickupCancelled',
} as const;

function pickupRow(pickup: Pickup) {
  const { listingId, place, pickupDate, status } = pickup;
  const title = listings.records().find(({ id }) => id === listingId)?.title ?? '';
  return listRow({
    title: [title, place],
    details: facts(displayDate(pickupDate), t(PICKUP_STATUS[status])),
    controls: nextStep(pickup, [title, place]),
  });
}

function nextStep(pickup: Pickup, of: Title) {
  if (pickup.status === 'planned') {
    return rowButton(t('shpConfirmPickup'), () => shpConfirmPickup(pickup), { look: 'main', of });
  }
  if (pickup.status === 'confirmed_by_user') {
    return rowButton(t('shpPickupDone'), () => pickups.change(pickup, { status: 'done' }, 'status', 'done'), { of });
  }
  return undefined;
}

/** Only the user's word says that the seller agreed. */
async function shpConfirmPickup(pickup: Pickup): Promise<void> {
  const text = t('shpConfirmPickup');
  if (!(await confirmDialog(t('confirmTitle'), text, text))) return;
  pickups.change(pickup, { status: 'confirmed_by_user' }, 'status', 'confirmed_by_user');
}

function shpListingForm(): void {
  const { limits } = marketListing;
  const fields = {
    shTitle: textField('shpListingTitlePh', { required: true, maxLength: limits.title }),
    shSeller: textField('shpListingSellerPh', { maxLength: limits.seller }),
    shPrice: optionalAmount('shpPricePh'),
    shUrl: textField('shpListingUrlPh', { type: 'link', maxLength: limits.url }),
    shNotes: textField('shpListingNotesPh', { hint: 'shpNoSearch', maxLength: limits.notes }),
  };
  recordForm('shpAddListing', fields, ({ shTitle, shSeller, shPrice, shUrl, shNotes }) => {
    listings.add({ title: shTitle, seller: shSeller, price: shPrice, url: shUrl, notes: shNotes });
  });
}

function shpDraftForm(listing: MarketListing): void {
  recordForm(
    'shpDraft',
    { shText: longField('shpDraft', { hint: 'shpDraftHint', maxLength: marketDraft.limits.draftText }) },
    ({ shText }) => {
      drafts.add({ listingId: listing.id, draftText: shText });
      toastSaved('shpDraftSaved');
    },
    { about: listing.id },
  );
}

function shpPickupForm(listing: MarketListing): void {
  const fields = {
    shPlace: textField('shpPickupPlacePh', { maxLength: pickup.limits.place }),
    shDate: textField('shpPickupDatePh', { type: 'figures', maxLength: DATE_LENGTH }),
  };
  recordForm(
    'shpArrangePickup',
    fields,
    ({ shPlace, shDate }) => {
      pickups.add({ listingId: listing.id, place: shPlace, pickupDate: shDate || null });
      toastSaved('shpPickupSaved');
    },
    { about: listing.id, note: html`<p class="meta">${t('shpPickupSaved')}</p>` },
  );
}
