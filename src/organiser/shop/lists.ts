import type { Review } from '../../platform/endpoints/records';
import type {
  PlatformFeatureComparison,
  PlatformListing,
  PlatformOutfit,
  PlatformPickup,
  PlatformPolicy,
  PlatformRoom,
  PlatformRoomItem,
} from '../../platform/endpoints/shop';
import { policies as whoseWord } from '../../shell/kit/account/account-rows';
import { collection } from '../../shell/kit/account/collection';
import type { Came } from '../../shell/kit/account/tried-again';
import { unlessGone } from '../../shell/kit/account/unless-gone';
import { state } from '../../store/live-state';
import {
  type FeatureComparison,
  type FeatureOption,
  featureComparison,
  featureOption,
  type HomeRoom,
  type HomeRoomItem,
  homeRoom,
  homeRoomItem,
  insurancePolicy,
  type MarketDraft,
  type MarketListing,
  marketDraft,
  marketListing,
  pickup,
  shopOutfit,
} from '../../store/records/shop';
import { pick } from '../../util/record';
import { renderDockPanel } from '../dock';
import { parts } from '../parts';

/**
 * What the user wears, compares, buys from others and insures, and the rooms of their home: notes of the device, of which
 * the account has copies.
 */

const shared = {
  redraw: renderDockPanel,
  policy: whoseWord.device,
  notes: { created: 'savSavedLocalOnly', changed: 'savSavedLocalOnly' },
} as const;

export const outfits = collection({
  ...shared,
  list: () => state.shopOutfits,
  normalize: shopOutfit,
  madeOf: ['title', 'items', 'occasion', 'season'],
  create: (outfit) => window.BexaroPlatform?.saveShopOutfit(outfit).then((reply) => reply?.outfit),
  changes: {},
  remove: (serverId) => window.BexaroPlatform?.deleteShopOutfit(serverId),
  pull: () => window.BexaroPlatform?.fetchShopOutfits().then((reply) => reply?.outfits),
  fieldsOf: (row: PlatformOutfit) => pick(row, 'title', 'items', 'occasion', 'season', 'note', 'createdAt'),
});

const options = parts({
  of: ({ options }: FeatureComparison) => options,
  add({ id: comparisonId, options }, fields) {
    const option = featureOption({ ...fields, comparisonId });
    options.push(option);
    return option;
  },
  normalize: featureOption,
  madeOf: ['name', 'seller', 'price', 'specs'],
  send: (comparisonId, option) =>
    window.BexaroPlatform?.saveFeatureOption(comparisonId, option).then((reply) => reply?.option),
  read: (comparisonId) =>
    window.BexaroPlatform?.fetchFeatureComparisonDetail(comparisonId).then((reply) => reply?.options),
  fieldsOf: (row) => pick(row, 'name', 'seller', 'price', 'specs', 'createdAt'),
});

export const comparisons = collection({
  ...shared,
  list: () => state.featureComparisons,
  normalize: featureComparison,
  madeOf: ['title'],
  create: (comparison) => window.BexaroPlatform?.saveFeatureComparison(comparison).then((reply) => reply?.comparison),
  changes: {
    option: options.change,
  },
  pull: () => window.BexaroPlatform?.fetchFeatureComparisons().then((reply) => reply?.comparisons),
  fieldsOf: (row: PlatformFeatureComparison) => pick(row, 'title', 'createdAt'),
});

export function addOption(comparison: FeatureComparison, fields: Partial<FeatureOption>): void {
  void comparisons.change(comparison, {}, 'option', options.add(comparison, fields).id);
}

/** Brings the comparisons, and then the products of each. */
export async function pullComparisons(): Promise<Came> {
  const isListed = await comparisons.pull();
  return isListed ? options.bring(comparisons.records()) : isListed;
}

export const listings = collection({
  ...shared,
  list: () => state.marketListings,
  normalize: marketListing,
  madeOf: ['title', 'seller', 'price', 'url', 'notes'],
  create: (listing) => window.BexaroPlatform?.saveMarketListing(listing).then((reply) => reply?.listing),
  changes: {
    status: {
      send: (serverId: number, { status }: MarketListing) =>
        window.BexaroPlatform?.updateMarketListing(serverId, { status }),
    },
  },
  pull: () => window.BexaroPlatform?.fetchMarketListings().then((reply) => reply?.listings),
  fieldsOf: (row: PlatformListing) => pick(row, 'title', 'seller', 'price', 'url', 'notes', 'status', 'createdAt'),
});

/** Messages to sellers. The account never gives them back: they show on the phone on which they were written. */
export const drafts = collection({
  ...shared,
  list: () => state.marketDrafts,
  normalize: marketDraft,
  belongsTo: { list: listings, by: 'listingId' },
  madeOf: ['draftText'],
  create: ({ draftText: text }, draft, listingId) =>
    window.BexaroPlatform?.saveMarketDraft(listingId, text ? { text } : {}).then((reply) => {
      takeText(draft, reply?.draft.draftText);
      return reply?.draft;
    }),
  changes: {
    review: {
      send: (serverId: number, _: unknown, decision: Review) =>
        window.BexaroPlatform?.reviewMarketDraft(serverId, decision),
    },
  },
  fieldsOf: () => ({}),
});

/** The platform may have written the text itself. What the user has decided on stays as it was read. */
function takeText(draft: MarketDraft, draftText: string | undefined): void {
  if (!draftText || draft.status !== 'draft') return;
  marketDraft(Object.assign(draft, { draftText }));
  renderDockPanel();
}

export const pickups = collection({
  ...shared,
  list: () => state.pickups,
  normalize: pickup,
  belongsTo: { list: listings, by: 'listingId' },
  madeOf: ['place', 'pickupDate'],
  create: (pickup, _, listingId) =>
    window.BexaroPlatform?.savePickup({ ...pickup, listingId }).then((reply) => reply?.pickup),
  changes: {
    status: {
      send: (serverId: number, _: unknown, status: 'confirmed_by_user' | 'done') =>
        window.BexaroPlatform?.updatePickup(serverId, status === 'done' ? { status } : { status, confirm: true }),
    },
  },
  pull: async () => {
    // Each names its listing, which must be here first.
    const [reply, cameListings] = await Promise.all([window.BexaroPlatform?.fetchPickups(), listings.pull()]);
    return cameListings ? reply?.pickups : undefined;
  },
  fieldsOf: (row: PlatformPickup) => ({
    ...pick(row, 'place', 'pickupDate', 'note', 'status', 'createdAt'),
    listingId: listings.records().find(({ serverId }) => serverId === row.listingId)?.id ?? null,
  }),
});

export const policies = collection({
  ...shared,
  list: () => state.insurancePolicies,
  normalize: insurancePolicy,
  madeOf: ['insurer', 'coverage', 'price', 'period'],
  create: (policy) => window.BexaroPlatform?.saveInsurancePolicy(policy).then((reply) => reply?.policy),
  changes: {
    review: {
      send: (serverId: number, _: unknown, decision: Review) =>
        window.BexaroPlatform?.reviewInsurancePolicy(serverId, decision),
    },
  },
  pull: () => window.BexaroPlatform?.fetchInsurancePolicies().then((reply) => reply?.policies),
  fieldsOf: (row: PlatformPolicy) =>
    pick(row, 'insurer', 'coverage', 'price', 'period', 'startDate', 'note', 'status', 'createdAt'),
});

export const rooms = collection({
  ...shared,
  list: () => state.rooms,
  normalize: homeRoom,
  madeOf: ['name', 'widthM', 'lengthM'],
  create: (room) => window.BexaroPlatform?.saveRoom(room).then((reply) => reply?.room),
  changes: {},
  pull: () => window.BexaroPlatform?.fetchRooms().then((reply) => reply?.rooms),
  fieldsOf: (row: PlatformRoom) => pick(row, 'name', 'photoFileId', 'widthM', 'lengthM', 'createdAt'),
});

const unreadRooms = new Set<string>();

/** The furniture of all rooms. */
export const roomItems = collection({
  ...shared,
  list: () => state.roomItems,
  normalize: homeRoomItem,
  belongsTo: { list: rooms, by: 'roomId', unread: unreadRooms },
  madeOf: ['name', 'x', 'y', 'w', 'h'],
  sameBy: ['name', 'w', 'h'],
  create: (item, _, roomId) => window.BexaroPlatform?.saveRoomItem(roomId, item).then((reply) => reply?.item),
  changes: {
    move: {
      send: (serverId: number, { x, y }: HomeRoomItem) => window.BexaroPlatform?.updateRoomItem(serverId, { x, y }),
    },
  },
  remove: (serverId) => window.BexaroPlatform?.deleteRoomItem(serverId),
  pull: async () => {
    if (!(await rooms.pull())) return;
    unreadRooms.clear();
    const furniture = await Promise.all(rooms.records().map(itemsOf));
    return furniture.flat();
  },
  fieldsOf: (row: PlacedItem) => pick(row, 'roomId', 'name', 'x', 'y', 'w', 'h', 'createdAt'),
});

type PlacedItem = PlatformRoomItem & { roomId: string };

async function itemsOf({ id, serverId }: HomeRoom): Promise<PlacedItem[]> {
  if (serverId === null) return [];
  try {
    const reply = await unlessGone(window.BexaroPlatform?.fetchRoomDetail(serverId));
    return (reply?.items ?? []).map((item) => ({ ...item, roomId: id }));
  } catch {
    unreadRooms.add(id);
    return [];
  }
}
