/*
 * Serves the shopping side of an account: one profile, and tables of outfits, feature comparisons,
 * market listings, pickups, insurance policies and rooms. Shared helpers build most routes from a
 * description of each kind; the handlers written out here cover the profile, message drafts,
 * pickups and the comparison of policies. Options, drafts and room items are parts that hang on a
 * parent record. A pickup instead names its listing in listingId, which is looked up among the
 * account's own listings before anything is stored.
 */
import type {
  PlatformFeatureComparison,
  PlatformFeatureOption,
  PlatformListing,
  PlatformMarketDraft,
  PlatformOutfit,
  PlatformPickup,
  PlatformPolicy,
  PlatformRoom,
  PlatformRoomItem,
  PlatformShopProfile,
} from '../../../src/platform/endpoints/shop';
import {
  featureComparison,
  featureOption,
  homeRoom,
  homeRoomItem,
  insurancePolicy,
  marketListing,
  pickup,
  shopOutfit,
  shopProfile,
} from '../../../src/store/records/shop';
import { adding, addingTo, changing, listing, type PartOf, partsOf, removing, reviewing } from '../collection';
import { deviceFields } from '../device-fields';
import { type Feature, get, patch, post } from '../feature';
import { flag, needed, number, oneOf, readFields, trimmed } from '../fields';
import { forReader } from '../language-of';
import { single, table } from '../records';
import { Refusal } from '../refusal';

/**
 * The profile sits inside a holder so that null can stand for one never saved, and so that saving
 * can swap it by setting one property.
 */
const profile = single('shop-profile', () => ({ saved: null as PlatformShopProfile | null }));
const outfits = table<PlatformOutfit>('outfits');
const comparisons = table<PlatformFeatureComparison>('feature-comparisons');
const options = table<PartOf<PlatformFeatureOption>>('feature-options');
const listings = table<PlatformListing>('market-listings');
const drafts = table<PartOf<PlatformMarketDraft>>('market-drafts');
const pickups = table<PlatformPickup>('pickups');
const policies = table<PlatformPolicy>('insurance-policies');
const rooms = table<PlatformRoom>('rooms');
/**
 * The route that changes an item takes only the readers for x and y, so moving it in the plan
 * leaves its name and its room as they were.
 */
const items = table<PartOf<PlatformRoomItem>>('room-items');

const path = '/api/vorla/batch12a';
const name = needed(trimmed(120));

/**
 * The later title replaces any reader of that key from the spread, which makes a title of at most
 * 120 characters a condition for adding an outfit. The other kinds below do the same with their
 * main field.
 */
const outfitKind = {
  table: outfits,
  path: `${path}/outfits`,
  list: 'outfits',
  item: 'outfit',
  fields: { ...deviceFields(shopOutfit), title: name },
};
const comparisonKind = {
  table: comparisons,
  path: `${path}/feature-comparisons`,
  list: 'comparisons',
  item: 'comparison',
  fields: { ...deviceFields(featureComparison, 'options'), title: name },
};
const listingKind = {
  table: listings,
  path: `${path}/market-listings`,
  list: 'listings',
  item: 'listing',
  fields: { ...deviceFields(marketListing), title: name },
};
/**
 * The compare route for policies counts the truthy entries of coverage: one with fire true, theft
 * false and water true gets covered 2. It sets that on copies, so the count isn't stored, and it
 * puts the lowest price first. Coverage has to be an object there, as Object.values throws on
 * null.
 */
const policyKind = {
  table: policies,
  path: `${path}/insurance-policies`,
  list: 'policies',
  item: 'policy',
  fields: { ...deviceFields(insurancePolicy), insurer: name },
};
/**
 * The assertion on file keeps the literal type; without it the property would widen to string.
 */
const roomKind = {
  table: rooms,
  path: `${path}/rooms`,
  list: 'rooms',
  item: 'room',
  file: 'photoFileId' as const,
  fields: { ...deviceFields(homeRoom), name },
};

/** What the account's user wears, compares, buys from others and insures, and the plan of their home. */
export const shopFeatures: Feature[] = [
  get<{ profile: PlatformShopProfile | null }>(`${path}/shop-profile`, ({ my }) => ({ profile: my(profile).saved })),
  post<{ profile: PlatformShopProfile }>(`${path}/shop-profile`, ({ my, body }) => {
    // The reader for updatedAt ignores its input and gives the time of saving. It has to follow
    // the spread, so that a time sent by the client can't take its place.
    const saved = readFields(body, { ...deviceFields(shopProfile), updatedAt: () => new Date().toISOString() });
    // The new profile replaces the old one whole; nothing is merged from what was saved before.
    my(profile).saved = saved;
    return { profile: saved };
  }),
  ...[listing(outfitKind), adding(outfitKind), removing(outfitKind)],

  ...[listing(comparisonKind), adding(comparisonKind)],
  get<{ options: PlatformFeatureOption[] }>(`${path}/feature-comparisons/:id`, (asked) => ({
    options: partsOf(asked, options, comparisons),
  })),
  addingTo({
    parent: comparisons,
    table: options,
    path: `${path}/feature-comparisons/:id/options`,
    item: 'option',
    fields: { ...deviceFields(featureOption, 'comparisonId'), name },
  }),

  ...[listing(listingKind), adding(listingKind)],
  changing({
    table: listings,
    path: `${path}/market-listings/:id`,
    item: 'listing',
    fields: { status: needed(oneOf(['saved', 'negotiating', 'dropped'], undefined)) },
  }),
  post<{ draft: PlatformMarketDraft }>(`${path}/market-listings/:id/drafts`, (asked) => {
    const { mine, param, body } = asked;
    // The title is read from the stored listing for the ready-made message, and the id becomes the
    // draft's parentId.
    const { id: parentId, title } = mine(listings).get(param('id'));
    const { text } = readFields(body, { text: trimmed(2000) });
    const written = forReader(asked, {
      ar: `مرحبًا، أنا مهتم بـ«${title}». هل السعر قابل للتفاوض؟`,
      en: `Hello, I am interested in “${title}”. Is the price negotiable?`,
    });
    // An empty text gives way to the ready-made message. The draft starts with the status draft,
    // which the reviewing route below works on.
    return { draft: mine(drafts).add({ parentId, draftText: text || written, status: 'draft' }) };
  }),
  reviewing(`${path}/market-drafts`, drafts, 'status'),

  get<{ pickups: PlatformPickup[] }>(`${path}/pickups`, ({ mine }) => ({ pickups: mine(pickups).all() })),
  post<{ pickup: PlatformPickup }>(`${path}/pickups`, ({ mine, body }) => {
    // The listing id is taken out of the other fields because it is only a claim of the caller
    // until the listing has been found.
    const { listingId, ...fields } = readFields(body, {
      ...deviceFields(pickup, 'listingId'),
      listingId: needed(number(1, Number.MAX_SAFE_INTEGER)),
    });
    // Reading the id from the account's own listing, and not from the request, means that no
    // pickup is stored when there is no such listing.
    return { pickup: mine(pickups).add({ ...fields, listingId: mine(listings).get(listingId).id }) };
  }),
  patch<{ pickup: PlatformPickup }>(`${path}/pickups/:id`, ({ mine, param, body }) => {
    const { status, confirm } = readFields(body, {
      status: needed(oneOf(['confirmed_by_user', 'done', 'cancelled'], undefined)),
      confirm: flag,
    });
    // Only the status confirmed_by_user needs the extra flag. The check runs before the pickup is
    // changed, and confirm is not stored with it.
    if (status === 'confirmed_by_user' && !confirm)
      throw new Refusal(400, 'أكّد الموعد أولًا', 'Confirm the appointment first');
    return { pickup: Object.assign(mine(pickups).get(param('id')), { status }) };
  }),

  ...[listing(policyKind), adding(policyKind)],
  get(`${path}/insurance-policies/compare`, ({ mine }) => ({
    policies: mine(policies)
      .all()
      .map((policy) => ({ ...policy, covered: Object.values(policy.coverage).filter(Boolean).length }))
      .sort((one, other) => one.price - other.price),
  })),
  reviewing(`${path}/insurance-policies`, policies, 'status'),

  ...[listing(roomKind), adding(roomKind)],
  get<{ items: PlatformRoomItem[] }>(`${path}/rooms/:id`, (asked) => ({ items: partsOf(asked, items, rooms) })),
  addingTo({
    parent: rooms,
    table: items,
    path: `${path}/rooms/:id/items`,
    item: 'item',
    fields: { ...deviceFields(homeRoomItem, 'roomId'), name },
  }),
  changing({
    table: items,
    path: `${path}/room-items/:id`,
    item: 'item',
    fields: { x: deviceFields(homeRoomItem).x, y: deviceFields(homeRoomItem).y },
  }),
  removing({ table: items, path: `${path}/room-items` }),
];
