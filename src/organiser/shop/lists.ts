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
import { collection, policies as whoseWord } from '../../shell/kit/collection';
import { unlessGone } from '../../shell/kit/unless-gone';
import { state } from '../../store/live-state';
import {
  featureComparison,
  type HomeRoom,
  type HomeRoomItem,
  homeRoom,
  homeRoomItem,
  type InsurancePolicy,
  insurancePolicy,
  type MarketDraft,
  type MarketListing,
  marketDraft,
  marketListing,
  type Pickup,
  pickup,
  type ShopOutfit,
  shopOutfit,
} from '../../store/records/shop';
import { pick } from '../../util/record';
import { renderDockPanel } from '../dock';

/**
 * What the user wears, compares, buys from others and insures, and the rooms of their home: notes of the device, of which
 * the account has copies. What hangs on a record that the account doesn't have stays on the device with it.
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
  create: (outfit: ShopOutfit) =>
    window.BexaroPlatform?.saveShopOutfit(pick(outfit, 'title', 'items', 'occasion', 'season')).then(
      (reply) => reply?.outfit,
    ),
  changes: {},
  remove: (serverId) => window.BexaroPlatform?.deleteShopOutfit(serverId),
  pull: () => window.BexaroPlatform?.fetchShopOutfits().then((reply) => reply?.outfits),
  fieldsOf: (row: PlatformOutfit) => pick(row, 'title', 'items', 'occasion', 'season', 'note', 'createdAt'),
  sameBy: ['title', 'items', 'occasion', 'season'],
});

export const comparisons = collection({
  ...shared,
  list: () => state.featureComparisons,
  normalize: featureComparison,
  create: ({ title }) => window.BexaroPlatform?.saveFeatureComparison({ title }).then((reply) => reply?.comparison),
  changes: {},
  pull: () => window.BexaroPlatform?.fetchFeatureComparisons().then((reply) => reply?.comparisons),
  fieldsOf: (row: PlatformFeatureComparison) => pick(row, 'title', 'createdAt'),
  sameBy: ['title'],
});

export const listings = collection({
  ...shared,
  list: () => state.marketListings,
  normalize: marketListing,
  create: (listing: MarketListing) =>
    window.BexaroPlatform?.saveMarketListing(pick(listing, 'title', 'seller', 'price', 'url', 'notes')).then(
      (reply) => reply?.listing,
    ),
  changes: {
    status: {
      send: (serverId: number, { status }: MarketListing) =>
        window.BexaroPlatform?.updateMarketListing(serverId, { status }),
    },
  },
  pull: () => window.BexaroPlatform?.fetchMarketListings().then((reply) => reply?.listings),
  fieldsOf: (row: PlatformListing) => pick(row, 'title', 'seller', 'price', 'url', 'notes', 'status', 'createdAt'),
  sameBy: ['title', 'seller', 'price', 'url', 'notes'],
});

/** Messages to sellers. The account never gives them back: they show on the phone on which they were written. */
export const drafts = collection({
  ...shared,
  list: () => state.marketDrafts,
  normalize: marketDraft,
  create: (draft: MarketDraft) => {
    const listingId = idOnAccount(listings.records(), draft.listingId);
    if (listingId === null) return;
    const text = draft.draftText;
    return window.BexaroPlatform?.saveMarketDraft(listingId, text ? { text } : {}).then((reply) => {
      takeText(draft, reply?.draft.draftText);
      return reply?.draft;
    });
  },
  changes: {
    review: {
      send: (serverId: number, _: unknown, decision: Review) =>
        window.BexaroPlatform?.reviewMarketDraft(serverId, decision),
    },
  },
  fieldsOf: () => ({}),
  sameBy: [],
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
  create: ({ listingId, place, pickupDate }: Pickup) => {
    const serverId = idOnAccount(listings.records(), listingId);
    if (serverId === null) return;
    return window.BexaroPlatform?.savePickup({ listingId: serverId, place, pickupDate }).then((reply) => reply?.pickup);
  },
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
  sameBy: ['listingId', 'place', 'pickupDate'],
});

export const policies = collection({
  ...shared,
  list: () => state.insurancePolicies,
  normalize: insurancePolicy,
  create: (policy: InsurancePolicy) =>
    window.BexaroPlatform?.saveInsurancePolicy(pick(policy, 'insurer', 'coverage', 'price', 'period')).then(
      (reply) => reply?.policy,
    ),
  changes: {
    review: {
      send: (serverId: number, _: unknown, decision: Review) =>
        window.BexaroPlatform?.reviewInsurancePolicy(serverId, decision),
    },
  },
  pull: () => window.BexaroPlatform?.fetchInsurancePolicies().then((reply) => reply?.policies),
  fieldsOf: (row: PlatformPolicy) =>
    pick(row, 'insurer', 'coverage', 'price', 'period', 'startDate', 'note', 'status', 'createdAt'),
  sameBy: ['insurer', 'coverage', 'price', 'period'],
});

export const rooms = collection({
  ...shared,
  list: () => state.rooms,
  normalize: homeRoom,
  create: (room: HomeRoom) =>
    window.BexaroPlatform?.saveRoom(pick(room, 'name', 'widthM', 'lengthM')).then((reply) => reply?.room),
  changes: {},
  pull: () => window.BexaroPlatform?.fetchRooms().then((reply) => reply?.rooms),
  fieldsOf: (row: PlatformRoom) => pick(row, 'name', 'photoFileId', 'widthM', 'lengthM', 'createdAt'),
  sameBy: ['name', 'widthM', 'lengthM'],
});

/** The furniture of all rooms. */
export const roomItems = collection({
  ...shared,
  list: () => state.roomItems,
  normalize: homeRoomItem,
  create: (item: HomeRoomItem) => {
    const roomId = idOnAccount(rooms.records(), item.roomId);
    if (roomId === null) return;
    return window.BexaroPlatform?.saveRoomItem(roomId, pick(item, 'name', 'x', 'y', 'w', 'h')).then(
      (reply) => reply?.item,
    );
  },
  changes: {
    move: {
      send: (serverId: number, { x, y }: HomeRoomItem) => window.BexaroPlatform?.updateRoomItem(serverId, { x, y }),
    },
  },
  remove: (serverId) => window.BexaroPlatform?.deleteRoomItem(serverId),
  pull: async () => {
    if (!(await rooms.pull())) return;
    const furniture = await Promise.all(rooms.records().map(itemsOf));
    return furniture.flat();
  },
  fieldsOf: (row: PlacedItem) => pick(row, 'roomId', 'name', 'x', 'y', 'w', 'h', 'createdAt'),
  sameBy: ['roomId', 'name', 'x', 'y'],
});

type PlacedItem = PlatformRoomItem & { roomId: string };

async function itemsOf({ id, serverId }: HomeRoom): Promise<PlacedItem[]> {
  if (serverId === null) return [];
  const reply = await unlessGone(window.BexaroPlatform?.fetchRoomDetail(serverId));
  return (reply?.items ?? []).map((item) => ({ ...item, roomId: id }));
}

function idOnAccount(parents: { id: string; serverId: number | null }[], id: unknown): number | null {
  return parents.find((parent) => parent.id === id)?.serverId ?? null;
}
