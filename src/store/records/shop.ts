import { recordsOf } from '../../util/record';
import { textOf } from '../../util/text';
import { todayNum } from '../../util/time';
import { defineBareRecord, definePart, defineRecord, type RecordOf } from './define';
import {
  amount,
  choice,
  clampPct,
  filledOr,
  flag,
  link,
  listOf,
  optionalText,
  priceOrNull,
  sizeOrNull,
  strList,
  text,
  trimmed,
  writtenOrNull,
} from './fields';

/** The one profile of the user, not an entry of a list. */
export const shopProfile = defineBareRecord({
  sizes: strList(80),
  colors: strList(80),
  styles: strList(80),
  budget: priceOrNull,
  notes: text(500),
  updatedAt: filledOr(todayNum),
});
export type ShopProfile = RecordOf<typeof shopProfile>;

export const shopOutfit = defineRecord({
  title: trimmed(120),
  items: strList(120),
  occasion: text(80),
  season: text(80),
  note: text(500),
});
export type ShopOutfit = RecordOf<typeof shopOutfit>;

export const SPECS_KEPT = 30;
export const productSpec = definePart({ name: trimmed(120), value: writtenOrNull(500) });

export const featureOption = defineRecord({
  comparisonId: link,
  name: trimmed(120),
  seller: text(120),
  price: priceOrNull,
  specs: (value) => {
    const named = recordsOf(value).filter((spec) => textOf(spec.name).trim());
    return named.slice(0, SPECS_KEPT).map(productSpec);
  },
});
export type FeatureOption = RecordOf<typeof featureOption>;

/** Products compared by what they can do. */
export const featureComparison = defineRecord({
  title: trimmed(120),
  options: listOf(featureOption),
});
export type FeatureComparison = RecordOf<typeof featureComparison>;

/** An offer on a marketplace that the user saved. */
export const marketListing = defineRecord({
  title: trimmed(120),
  seller: text(120),
  price: priceOrNull,
  url: text(500),
  notes: text(500),
  status: choice('saved', 'negotiating', 'dropped'),
});
export type MarketListing = RecordOf<typeof marketListing>;

/** A message to the seller of a listing, waiting for the user's word. */
export const marketDraft = defineRecord({
  listingId: link,
  draftText: text(2000),
  status: choice('draft', 'review_approved', 'review_rejected'),
});
export type MarketDraft = RecordOf<typeof marketDraft>;

export const pickup = defineRecord({
  listingId: link,
  place: text(500),
  pickupDate: optionalText(),
  note: text(500),
  status: choice('planned', 'confirmed_by_user', 'done', 'cancelled'),
});
export type Pickup = RecordOf<typeof pickup>;

const SHOP_COVERAGES = {
  third_party: flag,
  comprehensive: flag,
  theft: flag,
  fire: flag,
  roadside: flag,
  agency_repair: flag,
};

export const insurancePolicy = defineRecord({
  insurer: trimmed(120),
  coverage: definePart(SHOP_COVERAGES),
  price: amount,
  period: choice('yearly', 'half_yearly', 'monthly', 'other'),
  startDate: optionalText(),
  note: text(500),
  status: choice('draft', 'review_approved', 'review_rejected'),
});
export type InsurancePolicy = RecordOf<typeof insurancePolicy>;

export const homeRoom = defineRecord({
  name: trimmed(120),
  photoFileId: optionalText(128),
  widthM: sizeOrNull,
  lengthM: sizeOrNull,
});
export type HomeRoom = RecordOf<typeof homeRoom>;

/** A piece of furniture; its box is in percent of the room's plan. */
export const homeRoomItem = defineRecord({
  roomId: link,
  name: trimmed(120),
  x: clampPct(0),
  y: clampPct(0),
  w: clampPct(20),
  h: clampPct(12),
});
export type HomeRoomItem = RecordOf<typeof homeRoomItem>;
