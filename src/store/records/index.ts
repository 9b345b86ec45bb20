import { goal } from './goals';
import {
  savingsBill,
  savingsComparison,
  savingsExpense,
  savingsGoal,
  savingsOption,
  savingsPlan,
  savingsPurchase,
  savingsRefund,
  savingsSubscription,
} from './savings';
import {
  featureComparison,
  featureOption,
  homeRoom,
  homeRoomItem,
  insurancePolicy,
  marketDraft,
  marketListing,
  pickup,
  shopOutfit,
  shopProfile,
} from './shop';
import { travelArtist, travelEvent, travelFlight, travelHotel, travelPlace } from './travel';

export { travelIsWeekend } from './travel';

/** The normalizers under the names that the store publishes. */
export const normalizers = {
  normalizeGoal: goal,
  normalizeSavingsPurchase: savingsPurchase,
  normalizeSavingsRefund: savingsRefund,
  normalizeSavingsGoal: savingsGoal,
  normalizeSavingsExpense: savingsExpense,
  normalizeSavingsBill: savingsBill,
  normalizeSavingsPlan: savingsPlan,
  normalizeSavingsSubscription: savingsSubscription,
  normalizeSavingsComparison: savingsComparison,
  normalizeSavingsOption: savingsOption,
  normalizeShopProfile: shopProfile,
  normalizeShopOutfit: shopOutfit,
  normalizeFeatureComparison: featureComparison,
  normalizeFeatureOption: featureOption,
  normalizeMarketListing: marketListing,
  normalizeMarketDraft: marketDraft,
  normalizePickup: pickup,
  normalizeInsurancePolicy: insurancePolicy,
  normalizeRoom: homeRoom,
  normalizeRoomItem: homeRoomItem,
  normalizeTravelFlight: travelFlight,
  normalizeTravelHotel: travelHotel,
  normalizeTravelArtist: travelArtist,
  normalizeTravelPlace: travelPlace,
  normalizeTravelEvent: travelEvent,
};
