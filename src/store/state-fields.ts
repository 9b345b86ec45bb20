import { uuid } from '../util/id';
import { isNumber } from '../util/number';
import { type AnyRecord, isRecord, recordsOf } from '../util/record';
import { isFilled, isText } from '../util/text';
import type { AppSettings, AppState, SpacePin, SyncRecord } from './app-state';
import { normalizers } from './records';
import { appointment } from './records/appointments';
import { newsCard } from './records/news';
import { loadAutomations } from './stored/automations';
import { loadConversations } from './stored/conversations';
import { loadEducation } from './stored/education';
import {
  loadCustomButtons,
  loadDecisionCards,
  loadMemory,
  loadNotebooks,
  loadTasks,
  loadWorkspaces,
  withTexts,
} from './stored/lists';

/** One top-level field of the app state. */
interface StateField<Value> {
  blank: () => Value;
  /** Takes a stored value over; `stored` is the whole stored state, for the fields that need an account. */
  load: (value: unknown, stored: AnyRecord) => Value;
  /** What the page writes for the field at the very first start; without it the field waits for the first load. */
  seed?: () => unknown;
}

/** A fresh state: every field with its blank value. */
export function blankState(): AppState {
  return stateOf((field) => field.blank());
}

/** Brings a stored state, of whatever age, to the present schema. Its records are repaired in place. */
export function migrate(stored: AnyRecord): AppState {
  return stateOf((field, name) => field.load(Object.hasOwn(stored, name) ? stored[name] : undefined, stored));
}

/** The small state that the page itself writes at the very first start, before any module runs. */
export function firstRunSeed(): AnyRecord {
  const seeded = Object.entries(stateFields).filter(([, field]) => field.seed);
  return Object.fromEntries(seeded.map(([name, field]) => [name, field.seed?.()]));
}

/** The fields in their stored order. */
const stateFields: { [Name in keyof AppState]-?: StateField<AppState[Name]> } = {
  version: seeded({ blank: () => 3, load: () => 3 }),
  lang: seeded(kept('ar')),
  theme: seeded(kept('dark')),
  role: seeded(kept('guest')),
  seenLogin: seeded(kept(false)),
  userName: seeded(kept('')),
  userEmail: kept(''),
  profession: kept(''),
  professions: { blank: () => [], load: (value) => (Array.isArray(value) ? value.filter(isText) : []) },
  professionsFrom: kept(undefined),
  professionsUntaken: kept(undefined),
  birthDate: kept(''),
  isStudent: kept(null),
  workHours: kept(''),
  lastSignedInEmail: kept(''),
  deviceId: { blank: () => '', load: (value) => (isFilled(value) ? value : uuid()) },
  guestButtonsTransferAsked: flag(),
  guestProfessionsTransferAsked: kept(undefined),
  avatarSize: seeded(kept('small')),
  avatarState: seeded(kept('idle')),
  avatarPos: kept(undefined),
  settings: { blank: blankSettings, load: loadSettings, seed: seedSettings },
  instructions: seeded(kept('')),
  instructionsUpdatedAt: kept(''),
  othersValues: kept(undefined),
  identityAccessLog: records(),
  tourSeenLocal: kept(false),
  memory: seeded({ blank: () => [], load: loadMemory }),
  conversations: seeded({ blank: () => [], load: loadConversations }),
  categories: seeded(records(withTexts('name'))),
  workspaces: { blank: () => [], load: loadWorkspaces },
  customButtons: { blank: () => [], load: loadCustomButtons },
  automations: { blank: () => [], load: loadAutomations },
  activeConversationId: seeded(kept(null)),
  notebooks: seeded({ blank: () => [], load: loadNotebooks }),
  decisions: seeded(records(withTexts('title', 'what', 'why', 'risk'))),
  decisionCards: { blank: () => [], load: loadDecisionCards },
  tasks: seeded({ blank: () => [], load: loadTasks }),
  queueItems: records(),
  goals: records(normalizers.normalizeGoal),
  goalsTrack: kept(true),
  savingsPurchases: records(normalizers.normalizeSavingsPurchase),
  savingsRefunds: records(normalizers.normalizeSavingsRefund),
  savingsGoals: records(normalizers.normalizeSavingsGoal),
  savingsExpenses: records(normalizers.normalizeSavingsExpense),
  savingsBills: records(normalizers.normalizeSavingsBill),
  savingsPlans: records(normalizers.normalizeSavingsPlan),
  savingsSubscriptions: records(normalizers.normalizeSavingsSubscription),
  savingsComparisons: records(normalizers.normalizeSavingsComparison),
  shopProfile: {
    blank: () => null,
    load: (value) => (isRecord(value) ? normalizers.normalizeShopProfile(value) : null),
  },
  shopOutfits: records(normalizers.normalizeShopOutfit),
  featureComparisons: records(normalizers.normalizeFeatureComparison),
  marketListings: records(normalizers.normalizeMarketListing),
  marketDrafts: records(normalizers.normalizeMarketDraft),
  pickups: records(normalizers.normalizePickup),
  insurancePolicies: records(normalizers.normalizeInsurancePolicy),
  rooms: records(normalizers.normalizeRoom),
  roomItems: records(normalizers.normalizeRoomItem),
  travelFlights: records(normalizers.normalizeTravelFlight),
  travelHotels: records(normalizers.normalizeTravelHotel),
  travelArtists: records(normalizers.normalizeTravelArtist),
  travelPlaces: records(normalizers.normalizeTravelPlace),
  travelEvents: records(normalizers.normalizeTravelEvent),
  travelMorningBundle: flag(),
  spacePins: {
    blank: () => [],
    load: (value) => recordsOf(value).filter((pin) => isText(pin.kind) && isFilled(pin.refId)) as unknown as SpacePin[],
  },
  ideas: records(withTexts('title', 'desc')),
  brief: records(withTexts('title', 'text', 'quote', 'doText')),
  newsCards: records(newsCard),
  newsFilter: kept('all'),
  playLocalBest: kept(0),
  appointments: seeded(records(appointment)),
  education: seeded({ blank: () => loadEducation(undefined), load: loadEducation }),
  sync: { blank: blankSync, load: loadSync, seed: seedSync },
  audit: seeded(records()),
};

function stateOf(read: (field: StateField<unknown>, name: string) => unknown): AppState {
  const fields = Object.entries<StateField<unknown>>(stateFields);
  const values = fields.map(([name, field]) => [name, read(field, name)] as const);
  return Object.fromEntries(values.filter(([, value]) => value !== undefined)) as unknown as AppState;
}

/** A plain value, taken over as stored if it is of the blank one's kind. */
function kept<Value>(blank: Value): StateField<Value> {
  return { blank: () => blank, load: (value) => (isOfKind(value, blank) ? (value as Value) : blank) };
}

/** Without a blank value a field may hold anything. */
function isOfKind(value: unknown, blank: unknown): boolean {
  return blank === undefined || blank === null ? value !== undefined : typeof value === typeof blank;
}

function flag(): StateField<boolean> {
  return { blank: () => false, load: (value) => value === true };
}

/** A list of records: whatever else stands in it is dropped before the entries are put in order. */
function records<Entry>(normalize: (entry: AnyRecord) => unknown = (entry) => entry): StateField<Entry[]> {
  return { blank: () => [], load: (value) => recordsOf(value).map((entry) => normalize(entry) as Entry) };
}

function seeded<Value>(field: StateField<Value>): StateField<Value> {
  return { ...field, seed: field.blank };
}

function blankSettings(): AppSettings {
  return {
    stopAtApprovals: true,
    notifyOnDone: true,
    runScheduledAlone: false,
    readAloud: false,
    voiceName: '',
    voiceRate: 1,
    voiceDialect: 'jordanian',
    dialect: null,
    voiceVolume: 1,
    fontScale: 100,
    highContrast: false,
    reducedMotion: false,
    rememberMe: true,
    notifyApprovals: true,
    adminPreviewAsUser: false,
    accessMode: false,
    accessProfile: '',
    accessConfirmSend: false,
    enterSends: false,
    wipeProtection: true,
    wipeProtectionTouched: false,
  };
}

function seedSettings(): AnyRecord {
  const { wipeProtection: _, wipeProtectionTouched: __, ...settings } = blankSettings();
  return { ...settings, micConsent: false };
}

function loadSettings(value: unknown): AppSettings {
  const blank = blankSettings();
  const stored = Object.entries(isRecord(value) ? value : {});
  const sound = stored.filter(([name, setting]) => isOfKind(setting, blank[name as keyof AppSettings]));
  const settings: AppSettings = { ...blank, ...Object.fromEntries(sound) };
  // Sending by Enter was once on for everybody: it is turned off once, and a later choice stays.
  if (settings.enterSends === true && !settings.enterSendsMigrated18) {
    settings.enterSends = false;
    settings.enterSendsMigrated18 = true;
  }
  return settings;
}

function blankSync(): SyncRecord {
  return {
    status: 'disabled',
    reason: 'NO_SYNC_ENDPOINT',
    lastProbeAt: '',
    lastSyncAt: '',
    lastPushAt: '',
    lastPullAt: '',
    pendingCount: 0,
    conflictsCount: 0,
    detail: '',
    since: '',
    settingsSynced: null,
    conflicts: [],
    deleted: [],
  };
}

function seedSync(): AnyRecord {
  const { status, reason, lastProbeAt, detail } = blankSync();
  return { status, reason, lastProbeAt, detail };
}

function loadSync(value: unknown): SyncRecord {
  const blank = blankSync();
  if (!isRecord(value)) return blank;
  const text = (name: keyof SyncRecord) => (value[name] || blank[name]) as string;
  const count = (name: keyof SyncRecord) => (isNumber(value[name]) ? value[name] : 0);
  return {
    status: text('status'),
    reason: text('reason'),
    lastProbeAt: text('lastProbeAt'),
    lastSyncAt: text('lastSyncAt'),
    lastPushAt: text('lastPushAt'),
    lastPullAt: text('lastPullAt'),
    pendingCount: count('pendingCount'),
    conflictsCount: count('conflictsCount'),
    detail: text('detail'),
    since: text('since'),
    settingsSynced: isRecord(value.settingsSynced) ? value.settingsSynced : null,
    conflicts: recordsOf(value.conflicts).slice(0, 20) as unknown as SyncRecord['conflicts'],
    deleted: recordsOf(value.deleted).filter(
      (entry) => isText(entry.kind) && isFilled(entry.clientId),
    ) as unknown as SyncRecord['deleted'],
  };
}
