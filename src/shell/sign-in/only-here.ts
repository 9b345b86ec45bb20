import type { AppState, Conversation, Owned } from '../../store/app-state';
import { everybodysFiles } from '../../store/file-library';
import { state } from '../../store/live-state';
import type { OwnValues } from '../../store/own-values';
import { isOwn } from '../../store/owner';
import { ownDeletions } from '../../store/sync/deletions';
import { isNumber } from '../../util/number';
import { type AnyRecord, recordsOf } from '../../util/record';
import { isFilled, textOf, textsOf } from '../../util/text';
import type { TextKey } from '../strings';

/** What stands on this phone and nowhere else: a sign-out deletes it for good. */
export interface OnlyHere {
  own: Count[];
  /** Of what others keep here only the number is told. */
  others: number;
}

interface Count {
  name: TextKey;
  n: number;
}

type Entry = AnyRecord & Owned;

/** The lists of the state, and the one record that stands alone. */
type ListName =
  | { [Name in keyof AppState]-?: AppState[Name] extends readonly object[] ? Name : never }[keyof AppState]
  | 'shopProfile';

/**
 * What the user calls that which stands in a list, and which of it no other phone would show; null for what is no loss, or
 * is counted by itself below.
 */
const LISTS: Record<ListName, [name: TextKey, isOnlyHere: (record: Entry) => boolean] | null> = {
  conversations: ['chatsCount', holdsUnsent],
  // Of these two the account keeps the name, and not what was put into them.
  workspaces: [
    'workspaces',
    ({ id }) => state.conversations.some(({ trashed, workspaceId }) => !trashed && workspaceId === id),
  ],
  categories: ['setCategory', isUnsent],
  tasks: ['myTasks', isUnsent],
  appointments: ['appointments', isUnsent],
  decisions: ['decisionsLog', isUnsent],
  decisionCards: ['decisionsLog', ({ savedLocally }) => savedLocally === true],
  notebooks: ['notebooksCount', (notebook) => textsOf(notebook.chatIds).length > 0 || isUnsent(notebook)],
  spacePins: ['spaceTab', isUnsent],
  memory: ['memoryRoom', isUnsent],
  ideas: ['dockIdeas', isUnsent],
  brief: ['dockBrief', isUnsent],
  goals: ['dockGoals', isUnsent],
  savingsPurchases: ['dockSavings', isUnsent],
  savingsRefunds: ['dockSavings', isUnsent],
  savingsGoals: ['dockSavings', isUnsent],
  savingsExpenses: ['dockSavings', isUnsent],
  savingsBills: ['dockSavings', (bill) => isUnsent(bill) || isFilled(bill.draftText)],
  savingsPlans: ['dockSavings', isUnsent],
  savingsSubscriptions: ['dockSavings', isUnsent],
  savingsComparisons: ['dockSavings', isUnsent],
  shopProfile: ['dockShop', holdsMore],
  shopOutfits: ['dockShop', isUnsent],
  featureComparisons: ['dockShop', isUnsent],
  marketListings: ['dockShop', isUnsent],
  // The account has these, and gives them back to no phone.
  marketDrafts: ['dockShop', () => true],
  pickups: ['dockShop', isUnsent],
  insurancePolicies: ['dockShop', isUnsent],
  rooms: ['dockShop', isUnsent],
  roomItems: ['dockShop', isUnsent],
  travelFlights: ['trvRoom', isUnsent],
  travelHotels: ['trvRoom', isUnsent],
  travelArtists: ['trvRoom', isUnsent],
  travelPlaces: ['trvRoom', isUnsent],
  travelEvents: ['trvRoom', isUnsent],
  customButtons: ['myButtons', hasLocalId],
  automations: ['automations', hasLocalId],
  newsCards: null,
  queueItems: null,
  identityAccessLog: null,
  audit: null,
};

/** The user's own of it, by the names of the lists, for the copy of their data. Of files it holds the names. */
export async function ownOnlyHere(): Promise<AnyRecord> {
  const { education, instructions, conversations } = state;
  const lists = (await listsOnlyHere()).map(({ list, records }): [string, object[]] => [
    list,
    list === 'workspaces' ? records.map(withChats) : records,
  ]);
  lists.push(['trash', conversations.filter(({ trashed }) => trashed)]);
  const own = lists.map(([list, records]) => [list, records.filter(isOwn)] as const);
  return {
    ...Object.fromEntries(own.filter(([, records]) => records.length)),
    ...(lessonsIn(education) && { education }),
    ...(isFilled(instructions) && { instructions }),
  };
}

/** What was put into a workspace stands on the conversations alone. */
function withChats(workspace: Entry): Entry {
  const chats = state.conversations.filter((chat) => chat.workspaceId === workspace.id && isOwn(chat));
  return { ...workspace, chatIds: chats.map(({ id }) => id) };
}

export async function findOnlyHere(): Promise<OnlyHere> {
  const found = await listsOnlyHere();
  const { education, instructions, othersValues = {}, newsCards, queueItems, conversations } = state;
  const own = byName([
    ...found.map(({ name, records }) => ({ name, n: records.filter(isOwn).length })),
    { name: 'learning', n: lessonsIn(education) },
    { name: 'instructionsRoom', n: Number(isFilled(instructions)) },
    { name: 'deletionsOnlyHere', n: deletionsOnlyHere() },
  ]);
  const others = [
    ...found.map(({ records }) => records.filter((record) => !isOwn(record)).length),
    ...Object.values(othersValues).map(valuesOnlyHere),
    // A guest's.
    newsCards.length,
    queueItems.length,
  ].reduce((sum, n) => sum + n, 0);
  if (own.length === 0 && others === 0) return { own, others };
  // For what lies in the trash alone nobody is asked.
  const trash = conversations.filter(({ trashed }) => trashed);
  const ownTrash = trash.filter(isOwn).length;
  return { own: byName([...own, { name: 'trash', n: ownTrash }]), others: others + trash.length - ownTrash };
}

/** What they concern would all come back on the next phone. */
function deletionsOnlyHere(): number {
  const records = (Object.keys(LISTS) as ListName[]).flatMap(recordsIn);
  return ownDeletions().length + records.filter((record) => record.removed && isOwn(record)).length;
}

interface OneList {
  list: ListName | 'files';
  name: TextKey;
  records: Entry[];
}

async function listsOnlyHere(): Promise<OneList[]> {
  const lists = (Object.keys(LISTS) as ListName[]).flatMap((list): OneList[] => {
    const found = LISTS[list];
    return found ? [{ list, name: found[0], records: recordsIn(list).filter(found[1]) }] : [];
  });
  return [...lists, { list: 'files', name: 'filesTab', records: await filesOnlyHere() }];
}

/** One line for each name that has anything. */
function byName(counts: Count[]): Count[] {
  const sums = new Map<TextKey, number>();
  for (const { name, n } of counts) if (n > 0) sums.set(name, n + (sums.get(name) ?? 0));
  return [...sums].map(([name, n]) => ({ name, n }));
}

function recordsIn(list: ListName): Entry[] {
  return recordsOf([state[list]].flat()) as Entry[];
}

/** The account's own have its ids. */
function hasLocalId({ id }: Entry): boolean {
  return textOf(id).includes('-local-');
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
  // The app's own lines never leave the phone.
  return !trashed && messages.some(({ role, syncState }) => role !== 'sys' && syncState !== 'clean');
}

function isUnsent({ removed, owed, syncState, serverId }: AnyRecord): boolean {
  if (removed) return false;
  return owed !== undefined || (syncState === undefined ? !isNumber(serverId) : syncState !== 'clean');
}

/** The platform has its copy of what a conversation has sent. */
async function filesOnlyHere(): Promise<Entry[]> {
  const attachments = state.conversations.flatMap(({ messages }) => messages.map(({ attach }) => attach));
  const sent = new Set(attachments.map((attach) => attach?.serverFile && attach.libraryId));
  const files = await everybodysFiles().catch(() => []);
  return files.filter(({ id }) => !sent.has(id)).map(({ name, ownerEmail }) => ({ name, ownerEmail }));
}

/** The results of a lesson's own quizzes count with it, those of the tutor's by themselves. */
function lessonsIn({ plans, progress = {}, results }: Partial<AppState['education']> = {}): number {
  const ofTutor = recordsOf(results).filter(({ lessonId }) => !lessonId);
  return recordsOf(plans).length + Object.keys(progress).length + ofTutor.length;
}
