import type { AnyRecord } from '../util/record';
import type { OwnValues } from './own-values';
import type { Appointment } from './records/appointments';
import type { Goal } from './records/goals';
import type { NewsCard } from './records/news';
import type {
  SavingsBill,
  SavingsComparison,
  SavingsExpense,
  SavingsGoal,
  SavingsPlan,
  SavingsPurchase,
  SavingsRefund,
  SavingsSubscription,
} from './records/savings';
import type {
  FeatureComparison,
  HomeRoom,
  HomeRoomItem,
  InsurancePolicy,
  MarketDraft,
  MarketListing,
  Pickup,
  ShopOutfit,
  ShopProfile,
} from './records/shop';
import type { TravelArtist, TravelEvent, TravelFlight, TravelHotel, TravelPlace } from './records/travel';

/**
 * Everything that the device keeps, apart from the files of the library: one record, changed in place and saved whole.
 * Its fields' blank values, and how each one is taken over from a stored state, stand in `state-fields.ts`.
 * A field of a record ends as undefined, not by `delete`: after one `delete` every save takes three times as long.
 */
export interface AppState {
  version: 3;
  lang: Lang;
  theme: Theme;
  role: Role;
  seenLogin: boolean;
  userName: string;
  /** The signed-in account's e-mail, normalized; empty for a guest. Owns the conversations. */
  userEmail: string;
  profession: string;
  professions: string[];
  /** The account itself gave the list. Any other may have been entered by a guest. */
  professionsFrom?: 'account' | undefined;
  /** Professions that were entered here, and that the account is still to be offered. */
  professionsUntaken?: string[] | undefined;
  birthDate: string;
  isStudent: boolean | null;
  workHours: string;
  /** Kept when the session ends, so that old records find their owner. */
  lastSignedInEmail: string;
  deviceId: string;
  guestButtonsTransferAsked: boolean;
  guestProfessionsTransferAsked?: boolean;
  avatarSize: AvatarSize;
  avatarState: string;
  /** Where the user dropped the avatar circle; absent until then. */
  avatarPos?: { x: number; y: number };
  settings: AppSettings;
  instructions: string;
  instructionsUpdatedAt: string;
  /** What the others who use this phone left of their own, by their e-mail. */
  othersValues?: Record<string, OwnValues>;
  identityAccessLog: AnyRecord[];
  tourSeenLocal: boolean;
  memory: MemoryItem[];
  conversations: Conversation[];
  categories: Label[];
  workspaces: Label[];
  customButtons: CustomButton[];
  automations: Automation[];
  activeConversationId: string | null;
  notebooks: Notebook[];
  decisions: ApprovalPaper[];
  decisionCards: DecisionCard[];
  tasks: Task[];
  queueItems: AnyRecord[];
  goals: Goal[];
  goalsTrack: boolean;
  savingsPurchases: SavingsPurchase[];
  savingsRefunds: SavingsRefund[];
  savingsGoals: SavingsGoal[];
  savingsExpenses: SavingsExpense[];
  savingsBills: SavingsBill[];
  savingsPlans: SavingsPlan[];
  savingsSubscriptions: SavingsSubscription[];
  savingsComparisons: SavingsComparison[];
  shopProfile: ShopProfile | null;
  shopOutfits: ShopOutfit[];
  featureComparisons: FeatureComparison[];
  marketListings: MarketListing[];
  marketDrafts: MarketDraft[];
  pickups: Pickup[];
  insurancePolicies: InsurancePolicy[];
  rooms: HomeRoom[];
  roomItems: HomeRoomItem[];
  travelFlights: TravelFlight[];
  travelHotels: TravelHotel[];
  travelArtists: TravelArtist[];
  travelPlaces: TravelPlace[];
  travelEvents: TravelEvent[];
  travelMorningBundle: boolean;
  spacePins: SpacePin[];
  ideas: Idea[];
  brief: BriefItem[];
  /** A guest's; those of an account stand there. */
  newsCards: NewsCard[];
  newsFilter: string;
  playLocalBest: number;
  appointments: Appointment[];
  education: EducationState;
  sync: SyncRecord;
  audit: AuditEntry[];
}

export type Lang = 'ar' | 'en';
export type Theme = 'dark' | 'light';
export type Role = 'guest' | 'user' | 'admin';
export type AvatarSize = 'small' | 'half' | 'full';

/** All that can be set. Whoever adds something decides whose it is. */
export interface AppSettings extends PhoneSettings, PersonSettings {}

/** How the phone is set, whoever uses it. */
interface PhoneSettings {
  stopAtApprovals: boolean;
  notifyOnDone: boolean;
  runScheduledAlone: boolean;
  readAloud: boolean;
  /** The account that has not taken the dialect yet. */
  dialectUnsentOf?: string | undefined;
  fontScale: number;
  highContrast: boolean;
  reducedMotion: boolean;
  rememberMe: boolean;
  notifyApprovals: boolean;
  adminPreviewAsUser: boolean;
  accessMode: boolean;
  accessProfile: string;
  accessConfirmSend: boolean;
  enterSends: boolean;
  wipeProtection: boolean;
  wipeProtectionTouched: boolean;
  enterSendsMigrated18?: boolean;
}

/** What each person sets for themselves. Whoever uses the phone next finds their own, and their account gets nothing of it. */
export interface PersonSettings {
  voiceName: string;
  voiceRate: number;
  voiceDialect: string;
  /** The dialect of written replies; null leaves the choice to the account. */
  dialect: TextDialectId | null;
  voiceVolume: number;
  micConsent?: boolean;
  avatarDialect?: string;
  avatarVolume?: number;
}

/** The dialects of written replies; the platform keeps the same list. */
export const TEXT_DIALECT_IDS = [
  'jordanian',
  'syrian',
  'egyptian',
  'iraqi',
  'kuwaiti',
  'bahraini',
  'gulf',
  'formal',
] as const;
export type TextDialectId = (typeof TEXT_DIALECT_IDS)[number];

export interface SyncRecord {
  status: string;
  reason: string;
  lastProbeAt: string;
  lastSyncAt: string;
  lastPushAt: string;
  lastPullAt: string;
  pendingCount: number;
  conflictsCount: number;
  detail: string;
  /** The point from which the next pull resumes. */
  since: string;
  settingsSynced: AnyRecord | null;
  conflicts: SyncConflict[];
  deleted: SyncTombstone[];
}

/** A change that the platform refused for its own newer copy. */
export interface SyncConflict {
  kind: string;
  clientId: string;
  serverData: unknown;
}

/** A record that was deleted for good here, until the platform has accepted that. */
export interface SyncTombstone extends Owned {
  kind: string;
  clientId: string;
  localId: string | null;
}

/** `never` is a guest's record: it stays on the device. */
export const SYNC_STATES = ['never', 'dirty', 'clean', 'conflict', 'error'] as const;
export type SyncState = (typeof SYNC_STATES)[number];

export interface SyncIdentity {
  clientId: string;
  serverId: number | null;
  version: number;
  updatedAt: string;
  deletedAt: string | null;
  syncState: SyncState;
}

/** Whose a record is: the account's e-mail, or an empty text for a guest. Records from before have none. */
export interface Owned {
  ownerEmail?: string;
}

export interface Conversation extends SyncIdentity {
  id: string;
  title: string;
  createdAt: string;
  archived: boolean;
  trashed: boolean;
  pinned: boolean;
  categoryId: string;
  workspaceId: string;
  visibility: 'private' | 'public';
  /** The platform has not taken the last change of the visibility yet. */
  visibilityUnsent?: boolean | undefined;
  /** It came from the platform, which doesn't say whether it is public, and nobody has chosen here since. */
  visibilityUnknown?: boolean | undefined;
  /** The language that the user last wrote in here; empty for not yet known. */
  chatLang: Lang | '';
  /** Empty for a guest's conversation. */
  ownerEmail: string;
  messages: ChatMessage[];
  /** Its dates were stored as days only, so they are no exact moments. */
  legacyDateOnly?: boolean;
  /** Made for its messages, which a pull brought first; its own title and marks are still to come. */
  stub?: boolean;
  /** The identities of attachments that were taken out here: a pull must not bring them back. */
  removedMessages?: string[];
  /** Messages came in while it lay in the trash. */
  missedMessages?: boolean;
}

export interface ChatMessage extends MessageExtras {
  id: string;
  /** `sys` marks the app's own status lines. */
  role: 'user' | 'bexaro' | 'sys';
  text: string;
  ts: string;
  clientId: string;
  serverId: number | null;
  createdAt: string;
  syncState: SyncState;
  attachments?: unknown[];
  legacyDateOnly?: boolean;
}

/** What the chat keeps on a message beside its text. */
export interface MessageExtras {
  clientId?: string;
  /** When the message was written, for the time under its bubble. */
  at?: number;
  status?: 'waiting' | 'sent' | 'local' | 'uploading' | 'uploaded' | 'failed' | 'need-login';
  waitingSince?: number;
  waitExpired?: boolean;
  /** A turn carries the message at this moment; found at a start, it means that the page closed before the reply. */
  underWay?: boolean;
  /** The platform refused the message: only the user sends it again. */
  refused?: boolean;
  /** The user was asked to sign in for it; refused once more, it is the message that the platform refuses. */
  signInAsked?: boolean;
  errorDetail?: string;
  attach?: MessageAttachmentRef;
  replyTo?: string | null;
  replyText?: string | null;
  /** On a question: the platform's files that its turn carried, by their ids. Asked again, it takes them along again. */
  files?: string[];
  /** On a reply: the message that it answers; empty on what the app has said by itself. */
  requestId?: string;
  steps?: string[];
  media?: ReplyMedia;
  memoryUsedCount?: number;
  translation?: { targetLang: string; targetName: string };
  professionButtons?: ProfessionButton[];
  selfCheck?: SelfCheckItem[];
  connections?: ChatConnection[];
  /** Pages of other sites that the reply wants to open. */
  addresses?: string[];
  thinking?: { activityId: string | null; steps: ThinkingStep[] };
  skillBuildOffer?: { description: string };
  skillBuildRequested?: { approvalId: string | null; stage: string; status: string };
  /** A reminder that was said where nobody has seen it yet. */
  unseen?: boolean | undefined;
}

/** The file or link that an attachment message stands for. */
export interface MessageAttachmentRef {
  /** The device library's copy; a link has none. */
  libraryId?: string | null;
  name: string;
  type: string;
  size: number;
  /** Names the attachment for its card and its buttons. */
  pendingUid?: string;
  /** The platform's copy. */
  serverFile?: AnyRecord;
  /** A turn has carried it. */
  delivered?: boolean;
  retryExpired?: boolean;
  /** The platform takes no such file. */
  refused?: boolean;
  /** It failed for want of a network. */
  unreached?: boolean | undefined;
  /** The question for which it has gone up again by itself: no other one waits for it anew. */
  againFor?: string;
}

export interface ReplyMedia {
  kind: 'image' | 'video';
  source: string;
  dataUrl?: string;
  url?: string;
  seconds?: number | null;
}

export interface ProfessionButton {
  key: string;
  label: string;
  /** What a tap writes into the composer. */
  prompt: string;
}

export interface SelfCheckItem {
  label: string;
  ok: boolean;
  detail: string;
}

/** A connection that a reply offers to set up. */
export interface ChatConnection {
  name: string;
  title: string;
  need: string;
}

export interface ThinkingStep {
  label: string;
  status: 'done' | 'failed';
}

export interface ApprovalPaper extends Owned {
  id: string;
  title: string;
  what: string;
  why: string;
  risk: string;
  status: string;
  createdAt: string;
  decidedAt: string;
  edited: boolean;
  decisionNote?: string;
}

export interface DecisionCard extends Owned {
  id: string;
  question: string;
  options: string[];
  status: 'open' | 'answered';
  createdAt: string;
  choice: string;
  note: string;
  answeredAt: string;
  /** The answer has not reached the platform yet. */
  savedLocally: boolean;
}

/** A category or a workspace: what the user puts on conversations. */
export interface Label {
  id: string;
  name: string;
  createdAt: string;
}

export interface Notebook {
  id: string;
  title: string;
  createdAt: string;
  /** The conversations in it, by their ids on this device. */
  chatIds: string[];
  /** The account's copy, where there is one. */
  serverId: number | null;
}

export interface CustomButton extends Owned {
  id: string;
  name: string;
  action: { kind: 'room'; roomId: string } | { kind: 'send'; text: string } | { kind: 'guide' };
  createdAt: string;
}

export interface Automation extends Owned {
  id: string;
  action: AutomationAction;
  kind: 'once' | 'recurring';
  /** Of a daily one, as HH:MM in Amman. */
  time: string;
  /** Of one that runs once, as an ISO time. */
  runAt: string;
  /** What a reminder says. */
  note: string;
  /** Oldest first. */
  runs: AutomationRun[];
  createdAt: string;
  lastRunStatus: 'ok' | 'failed' | null;
  lastRunAt: string | null;
  lastRunDate: string | null;
  lastRunDetail: string;
  /** A guest made it, and knows that it rests while somebody is signed in. */
  restIsTold?: boolean;
}

export const AUTOMATION_ACTIONS = ['morning_summary', 'refresh_guide', 'chat_reminder'] as const;
export type AutomationAction = (typeof AUTOMATION_ACTIONS)[number];

export interface AutomationRun {
  at: string;
  status: 'ok' | 'failed';
  detail: string;
}

export interface Task extends SyncIdentity, Owned {
  id: string;
  createdAt: string;
  date: string;
  title: string;
  note: string;
  done: boolean;
  /** The UTC day on which it was done, as YYYY-MM-DD. */
  doneAt?: string | null;
  /** What the user wrote when it was done. */
  evidence?: string;
}

/** Something that the user keeps at hand. */
export interface SpacePin extends Owned {
  kind: 'notebook' | 'file' | 'localfile';
  /** The pinned thing's own id. */
  refId: string;
  title: string;
  /** The platform's id of the pin; null for one that it doesn't have. */
  serverId: number | null;
}

export interface Idea extends Owned {
  id: string;
  icon: string;
  title: string;
  desc: string;
  createdAt: string;
}

export interface BriefItem extends Owned {
  id: string;
  title: string;
  text: string;
  quote: string;
  liked: boolean;
  /** What the assistant is asked for when the user wants it done. */
  doText: string;
  at: string;
  createdAt: string;
  /** An address. */
  source?: string;
}

export interface MemoryItem extends SyncIdentity, Owned {
  id: string;
  text: string;
  category: string;
  createdAt: string;
  /** Added while the user wanted nothing of it on the account. */
  staysHere?: boolean;
}

export interface EducationState {
  plans: LearningPlan[];
  results: LearningResult[];
  /** By the lesson's id. */
  progress: Record<string, LessonProgress>;
}

export interface LearningPlan {
  id: string;
  goal: string;
  level: string;
  lessonIds: string[];
  createdAt: string;
  done: boolean;
}

export interface LearningResult {
  id: string;
  kind: string;
  lessonId: string;
  topic: string;
  score: number;
  total: number;
  at: string;
}

export interface LessonProgress {
  completed: boolean;
  bestScore: number | null;
  attempts: number;
  updatedAt: string;
}

export interface AuditEntry {
  id: string;
  action: string;
  detail: string;
  ts: string;
}
