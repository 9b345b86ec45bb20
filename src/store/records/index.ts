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

/** The lists of the app state that hold feature records, with the normalizer of their entries. */
export const featureLists = {
  goals: goal,
  savingsPurchases: savingsPurchase,
  savingsRefunds: savingsRefund,
  savingsGoals: savingsGoal,
  savingsExpenses: savingsExpense,
  savingsBills: savingsBill,
  savingsPlans: savingsPlan,
  savingsSubscriptions: savingsSubscription,
  savingsComparisons: savingsComparison,
  shopOutfits: shopOutfit,
  featureComparisons: featureComparison,
  marketListings: marketListing,
  marketDrafts: marketDraft,
  pickups: pickup,
  insurancePolicies: insurancePolicy,
  rooms: homeRoom,
  roomItems: homeRoomItem,
  travelFlights: travelFlight,
  travelHotels: travelHotel,
  travelArtists: travelArtist,
  travelPlaces: travelPlace,
  travelEvents: travelEvent,
};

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
