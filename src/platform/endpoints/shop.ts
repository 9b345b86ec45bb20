/*
 * Gives one function per request for the shop profile, outfits, feature comparisons, market
 * listings, pickups, insurance policies and room plans. Nothing is kept here: reads go through
 * read, creations through slowPost, changes through patch and removals through remove. Payload and
 * reply types are both derived from the store's record types, so renaming a field there also
 * changes what is expected on the wire. Child records are added under their parent's id, while
 * later changes name the child by its own.
 */
import type { Owned } from '../../store/app-state';
import type {
  FeatureComparison,
  FeatureOption,
  HomeRoom,
  HomeRoomItem,
  InsurancePolicy,
  MarketDraft,
  MarketListing,
  Pickup,
  ShopOutfit,
  ShopProfile,
} from '../../store/records/shop';
import { path } from '../path';
import { patch, read, remove, slowPost } from '../request';
import type { OnPlatform, Review } from './records';

/** What the user wears, compares, buys from others and insures, and the plan of their home. */
export const shop = {
  // The profile may be null, so a caller has to cope with a user who has none yet.
  fetchShopProfile: () => read<{ profile: PlatformShopProfile | null }>('/api/vorla/batch12a/shop-profile'),
  saveShopProfile: (profile: Omit<PlatformShopProfile, 'updatedAt'>) =>
    slowPost('/api/vorla/batch12a/shop-profile', profile),

  fetchShopOutfits: () => read<{ outfits: PlatformOutfit[] }>('/api/vorla/batch12a/outfits'),
  saveShopOutfit: (outfit: Pick<ShopOutfit, 'title' | 'items' | 'occasion' | 'season'>) =>
    slowPost<{ outfit: PlatformOutfit }>('/api/vorla/batch12a/outfits', outfit),
  deleteShopOutfit: (serverId: number) => remove(path`/api/vorla/batch12a/outfits/${serverId}`),

  // The list's type leaves out the options; fetchFeatureComparisonDetail reads them for one
  // comparison.
  fetchFeatureComparisons: () =>
    read<{ comparisons: PlatformFeatureComparison[] }>('/api/vorla/batch12a/feature-comparisons'),
  saveFeatureComparison: (comparison: Pick<FeatureComparison, 'title'>) =>
    slowPost<{ comparison: PlatformFeatureComparison }>('/api/vorla/batch12a/feature-comparisons', comparison),
  fetchFeatureComparisonDetail: (serverId: number) =>
    read<{ options: PlatformFeatureOption[] }>(path`/api/vorla/batch12a/feature-comparisons/${serverId}`),
  // The id is the comparison's, not an option's. The option in the reply does not name its
  // comparison, so the caller has to remember which one it asked for.
  saveFeatureOption: (serverId: number, option: Pick<FeatureOption, 'name' | 'seller' | 'price' | 'specs'>) =>
    slowPost<{ option: PlatformFeatureOption }>(
      path`/api/vorla/batch12a/feature-comparisons/${serverId}/options`,
      option,
    ),

  fetchMarketListings: () => read<{ listings: PlatformListing[] }>('/api/vorla/batch12a/market-listings'),
  saveMarketListing: (listing: Pick<MarketListing, 'title' | 'seller' | 'price' | 'url' | 'notes'>) =>
    slowPost<{ listing: PlatformListing }>('/api/vorla/batch12a/market-listings', listing),
  updateMarketListing: (serverId: number, change: Pick<MarketListing, 'status'>) =>
    patch(path`/api/vorla/batch12a/market-listings/${serverId}`, change),
  /** Without a text the platform writes one. */
  saveMarketDraft: (serverId: number, draft: { text?: string }) =>
    slowPost<{ draft: PlatformMarketDraft }>(path`/api/vorla/batch12a/market-listings/${serverId}/drafts`, draft),
  // Takes the draft's own id, not the listing's: draft 7 of listing 3 is created under
  // market-listings/3/drafts but reviewed under market-drafts/7/review.
  reviewMarketDraft: (serverId: number, review: Review) =>
    patch(path`/api/vorla/batch12a/market-drafts/${serverId}/review`, { review }),

  fetchPickups: () => read<{ pickups: PlatformPickup[] }>('/api/vorla/batch12a/pickups'),
  // The listingId is picked from the platform's type, not from the store's Pickup, so a local
  // listing id must be translated first.
  savePickup: (pickup: Pick<PlatformPickup, 'listingId' | 'place' | 'pickupDate'>) =>
    slowPost<{ pickup: PlatformPickup }>('/api/vorla/batch12a/pickups', pickup),
  // The union makes a confirmation carry confirm: true, so the compiler rejects a bare status of
  // confirmed_by_user. Marking a pickup done needs no such flag.
  updatePickup: (serverId: number, change: { status: 'confirmed_by_user'; confirm: true } | { status: 'done' }) =>
    patch(path`/api/vorla/batch12a/pickups/${serverId}`, change),

  fetchInsurancePolicies: () => read<{ policies: PlatformPolicy[] }>('/api/vorla/batch12a/insurance-policies'),
  saveInsurancePolicy: (policy: Pick<InsurancePolicy, 'insurer' | 'coverage' | 'price' | 'period'>) =>
    slowPost<{ policy: PlatformPolicy }>('/api/vorla/batch12a/insurance-policies', policy),
  fetchInsuranceCompare: () => read('/api/vorla/batch12a/insurance-policies/compare'),
  reviewInsurancePolicy: (serverId: number, review: Review) =>
    patch(path`/api/vorla/batch12a/insurance-policies/${serverId}/review`, { review }),

  fetchRooms: () => read<{ rooms: PlatformRoom[] }>('/api/vorla/batch12a/rooms'),
  saveRoom: (room: Pick<HomeRoom, 'name' | 'widthM' | 'lengthM'>) =>
    slowPost<{ room: PlatformRoom }>('/api/vorla/batch12a/rooms', room),
  fetchRoomDetail: (serverId: number) =>
    read<{ items: PlatformRoomItem[] }>(path`/api/vorla/batch12a/rooms/${serverId}`),
  // Here the id is the room's; the two calls below take the item's.
  saveRoomItem: (serverId: number, item: Pick<HomeRoomItem, 'name' | 'x' | 'y' | 'w' | 'h'>) =>
    slowPost<{ item: PlatformRoomItem }>(path`/api/vorla/batch12a/rooms/${serverId}/items`, item),
  updateRoomItem: (serverId: number, place: Pick<HomeRoomItem, 'x' | 'y'>) =>
    patch(path`/api/vorla/batch12a/room-items/${serverId}`, place),
  deleteRoomItem: (serverId: number) => remove(path`/api/vorla/batch12a/room-items/${serverId}`),
};

/**
 * Drops the fields of Owned directly and does not use OnPlatform, in line with a profile that is
 * read and saved without an id.
 */
export type PlatformShopProfile = Omit<ShopProfile, keyof Owned>;
export type PlatformOutfit = OnPlatform<ShopOutfit>;
export type PlatformFeatureComparison = Omit<OnPlatform<FeatureComparison>, 'options'>;
export type PlatformFeatureOption = Omit<OnPlatform<FeatureOption>, 'comparisonId'>;
export type PlatformListing = OnPlatform<MarketListing>;
export type PlatformMarketDraft = Omit<OnPlatform<MarketDraft>, 'listingId'>;
/** Names its listing by the platform's id. */
export type PlatformPickup = Omit<OnPlatform<Pickup>, 'listingId'> & { listingId: number };
export type PlatformPolicy = OnPlatform<InsurancePolicy>;
export type PlatformRoom = OnPlatform<HomeRoom>;
export type PlatformRoomItem = Omit<OnPlatform<HomeRoomItem>, 'roomId'>;
