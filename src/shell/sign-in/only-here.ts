import type { AppState, Conversation, Owned } from '../../store/app-state';
import { everybodysFiles } from '../../store/file-library';
import { state } from '../../store/live-state';
import type { OwnValues } from '../../store/own-values';
import { isOwn } from '../../store/owner';
import { isNumber } from '../../util/number';
import { type AnyRecord, recordsOf } from '../../util/record';
import { isFilled, textOf } from '../../util/text';
import type { TextKey } from '../strings';

/** What stands on this phone and nowhere else: a sign-out deletes it for good. */
export interface OnlyHere {
  own: { name: TextKey; n: number }[];
  /** Of what others keep here only the number is told. */
  others: number;
}

type Name = keyof AppState;

/** The lists in which such records may stand, by the name that the user knows. */
const LISTS: [name: TextKey, ...lists: Name[]][] = [
  ['chatsCount', 'conversations'],
  ['setCategory', 'categories'],
  ['myTasks', 'tasks'],
  ['appointments', 'appointments'],
  ['decisionsLog', 'decisions', 'decisionCards'],
  ['notebooksCount', 'notebooks'],
  ['spaceTab', 'spacePins'],
  ['memoryRoom', 'memory'],
  ['dockIdeas', 'ideas'],
  ['dockBrief', 'brief'],
  ['dockGoals', 'goals'],
  [
    'dockSavings',
    'savingsPurchases',
    'savingsRefunds',
    'savingsGoals',
    'savingsExpenses',
    'savingsBills',
    'savingsPlans',
    'savingsSubscriptions',
    'savingsComparisons',
  ],
  [
    'dockShop',
    'shopProfile',
    'shopOutfits',
    'featureComparisons',
    'marketListings',
    'marketDrafts',
    'pickups',
    'insurancePolicies',
    'rooms',
    'roomItems',
  ],
  ['trvRoom', 'travelFlights', 'travelHotels', 'travelArtists', 'travelPlaces', 'travelEvents'],
  ['myButtons', 'customButtons'],
  ['automations', 'automations'],
];

export async function findOnlyHere(): Promise<OnlyHere> {
  const found = LISTS.map(([name, ...lists]) => ({ name, records: lists.flatMap(recordsOnlyHere) }));
  found.push({ name: 'filesTab', records: await filesOnlyHere() });
  const own = found.map(({ name, records }) => ({ name, n: records.filter(isOwn).length }));
  const { education, instructions, othersValues = {}, newsCards, queueItems } = state;
  own.push(
    { name: 'learning', n: lessonsIn(education) },
    { name: 'instructionsRoom', n: Number(isFilled(instructions)) },
  );
  const others = [
    ...found.map(({ records }) => records.filter((record) => !isOwn(record)).length),
    ...Object.values(othersValues).map(valuesOnlyHere),
    // A guest's.
    newsCards.length,
    queueItems.length,
  ];
  return { own: own.filter(({ n }) => n > 0), others: others.reduce((sum, n) => sum + n, 0) };
}

function recordsOnlyHere(list: Name): (AnyRecord & Owned)[] {
  const records = recordsOf([state[list]].flat()) as (AnyRecord & Owned)[];
  switch (list) {
    case 'shopProfile':
      return records.filter(holdsMore);
    case 'conversations':
      return records.filter(holdsUnsent);
    case 'decisionCards':
      return records.filter(({ savedLocally }) => savedLocally);
    case 'customButtons':
    case 'automations':
      // The account's own have its ids.
      return records.filter(({ id }) => textOf(id).includes('-local-'));
    default:
      return records.filter(isUnsent);
  }
}

function valuesOnlyHere({ education, instructions, shopProfile }: OwnValues): number {
  return lessonsIn(education) + Number(isFilled(instructions)) + recordsOf([shopProfile]).filter(holdsMore).length;
}

/** The profile notes what of it counts against the account's. */
function holdsMore({ counts }: AnyRecord): boolean {
  return counts !== undefined;
}

function holdsUnsent(record: AnyRecord): boolean {
  const { trashed, messages } = record as unknown as Conversation;
  return !trashed && messages.some(({ syncState }) => syncState !== 'clean');
}

function isUnsent({ removed, owed, syncState, serverId }: AnyRecord): boolean {
  if (removed) return false;
  return owed !== undefined || (syncState === undefined ? !isNumber(serverId) : syncState !== 'clean');
}

/** The platform has its copy of what a conversation has sent. */
async function filesOnlyHere(): Promise<(AnyRecord & Owned)[]> {
  const attachments = state.conversations.flatMap(({ messages }) => messages.map(({ attach }) => attach));
  const sent = new Set(attachments.map((attach) => attach?.serverFile && attach.libraryId));
  const files = await everybodysFiles().catch(() => []);
  return files.filter(({ id }) => !sent.has(id)).map(({ ownerEmail }) => ({ ownerEmail }));
}

function lessonsIn(education: Partial<AppState['education']> = {}): number {
  return recordsOf(education.plans).length + Object.keys(education.progress ?? {}).length;
}
