import { maybeOfferGuestButtonsTransfer } from '../chat/buttons/guest-transfer';
import { syncQuietly } from '../chat/quiet-sync';
import { flushWaitingOnReconnect } from '../chat/turn';
import { maybeOfferGuestProfessionsTransfer } from '../shell/account-fields/professions-offer';
import { notePlatformBack } from '../shell/kit/account/platform-back';
import { touchMark } from '../shell/kit/touch-mark';
import { applyLang } from '../shell/language';
import { renderAll } from '../shell/redraw';
import { currentScreen, showScreen } from '../shell/screens';
import { handTextsOver } from '../shell/typed-texts';
import { noteAccountChange, sessionMark } from '../store/account';
import { addressing } from '../store/addressing';
import type { AppState, Conversation, Role } from '../store/app-state';
import { activeConversation, newConversation, openConversations } from '../store/conversations';
import { state } from '../store/live-state';
import { handValuesOver, lookLeftBy } from '../store/own-values';
import { currentOwnerEmail, handRecordsOver } from '../store/owner';
import { save } from '../store/persistence';
import { isGuest, normalizeRole } from '../store/roles';
import { blankState } from '../store/state-fields';
import { onSyncRound } from '../store/sync/round-end';
import { pick } from '../util/record';

/** Holds until the next sign-in. */
let sameSession = sessionMark();
/** Nobody has touched the screen since the last sign-in. */
let isUntouched = touchMark();

/**
 * The one place where the local copy of the session changes: after a sign-in by any way, after each check of the
 * session, and when the session ended. Screens that read the account at every drawing call it again and again, so a
 * call that changes nothing costs nothing.
 */
export function setRole(role: unknown, name?: unknown, email?: unknown): void {
  const before = { ...state };
  const next = sessionCopy(normalizeRole(role), String(name ?? ''), addressing.accountEmail(email));
  const changed = Object.entries(next).filter(([field, value]) => before[field as keyof typeof next] !== value);
  if (changed.length === 0) {
    goOn();
    return;
  }
  Object.assign(state, next);
  if (next.role !== 'guest') state.seenLogin = true;
  if (isOtherAccount(before, next.lastSignedInEmail)) {
    // How the last account left the phone is not the next one's choice. What a guest has switched since goes along.
    const look = before.role === 'guest' ? lookLeftBy(before.lastSignedInEmail) : pick(before, 'lang', 'theme');
    state.sync = { ...blankState().sync, deleted: state.sync.deleted, settingsSynced: look ? { left: look } : null };
    state.travelMorningBundle = false;
  }
  if (changed.every(([field]) => field === 'userName' || field === 'lastSignedInEmail')) {
    save();
    renderAll();
    goOn();
    return;
  }

  const previousOwner = before.role === 'guest' ? '' : before.userEmail;
  if (before.role === 'guest' || next.role === 'guest' || next.userEmail !== previousOwner) {
    handRecordsOver(before.lastSignedInEmail);
    handValuesOver(previousOwner);
    handTextsOver(previousOwner);
    noteAccountChange(previousOwner, next.userEmail);
    switchConversation(previousOwner);
    isUntouched = touchMark();
  }
  sameSession = sessionMark();
  save();
  leaveSignIn();
  applyLang();
  if (next.role === 'guest') return;
  // The platform may answer without a name while it wakes.
  if (!next.userName) void window.BexaroPlatform?.refreshSessionAsync();
  flushWaitingOnReconnect();
  void syncQuietly();
  if (before.role !== 'guest') return;
  void maybeOfferGuestButtonsTransfer();
  void maybeOfferGuestProfessionsTransfer();
}

/** What the state holds of a session; what the platform did not name stays, unless it was somebody else's. */
function sessionCopy(role: Role, name: string, email: string) {
  const lastSignedInEmail = email || state.lastSignedInEmail;
  if (role === 'guest') return { role, userName: isGuest() ? state.userName : '', userEmail: '', lastSignedInEmail };
  const knownName = isGuest() || isOtherAccount(state, lastSignedInEmail) ? '' : state.userName;
  return { role, userName: name || knownName, userEmail: email || state.userEmail, lastSignedInEmail };
}

function isOtherAccount({ lastSignedInEmail }: Pick<AppState, 'lastSignedInEmail'>, email: string): boolean {
  return lastSignedInEmail !== '' && lastSignedInEmail !== email;
}

/** The account stays. Where it has signed in again, what the ended session was refused goes once more. */
function goOn(): void {
  leaveSignIn();
  if (isGuest() || sameSession()) return;
  sameSession = sessionMark();
  notePlatformBack();
  flushWaitingOnReconnect();
  void syncQuietly();
}

function leaveSignIn(): void {
  if (!isGuest() && currentScreen === 'login') showScreen('home');
}

/** The conversation in which each account was when its session ended: the last message may still wait there. */
const leftOpen = new Map<string, string | null>();

/** Opens a conversation of the account that uses the app now. Nobody's conversations are deleted. */
function switchConversation(previousOwner: string): void {
  const owner = currentOwnerEmail();
  if (previousOwner) leftOpen.set(previousOwner, state.activeConversationId);
  // Who signs in is the guest who wrote here.
  if (!previousOwner && owner) for (const conversation of state.conversations) adopt(conversation, owner);
  if (activeConversation()) return;
  state.activeConversationId = leftOpen.get(owner) ?? null;
  if (activeConversation()) return;
  const first = openConversations()[0] ?? newConversation();
  state.activeConversationId = first.id;
}

// On a new phone the account's conversations come seconds after the sign-in, which would have opened the first of them.
onSyncRound((isFirst) => {
  if (!isFirst || !isUntouched() || activeConversation()?.messages.length) return;
  const newest = openConversations().find(({ messages }) => messages.length > 0);
  if (newest) state.activeConversationId = newest.id;
});

/** The account keeps a guest's conversation from here on, with all that was said in it before. An empty one stays. */
function adopt(conversation: Conversation, owner: string): void {
  if (conversation.ownerEmail || conversation.messages.length === 0) return;
  conversation.ownerEmail = owner;
  // The app's own lines stay here: on another phone they would be the assistant's words.
  const said = conversation.messages.filter(({ role }) => role !== 'sys');
  for (const record of [conversation, ...said]) record.syncState = 'dirty';
}
