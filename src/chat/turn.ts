import { CHAT_MAX_CHARS } from '../platform/chat-turn';
import { noteFailure, takeBackFailure } from '../shell/kit/account/told-failure';
import { whenUndisturbed } from '../shell/kit/dialog';
import { t } from '../shell/kit/language';
import { failToast, toast } from '../shell/kit/toast';
import { onAccountChange, sessionMark } from '../store/account';
import type { ChatMessage, Conversation, MessageExtras } from '../store/app-state';
import {
  activeConversation,
  appendMessage,
  conversationVisible,
  getConversation,
  isOpen,
  newConversation,
  openConversations,
  reopened,
} from '../store/conversations';
import { isInCharge } from '../store/page-in-charge';
import { save } from '../store/persistence';
import { isGuest } from '../store/roles';
import { afterFrame, wait } from '../util/async';
import { guarded } from '../util/guard';
import { listeners } from '../util/listeners';
import { pick } from '../util/record';
import { isRefusal } from '../util/refusal';
import { isFilled } from '../util/text';
import { MINUTE_MS } from '../util/time';
import { settleAvatar } from '../voice/settle-avatar';
import { pendingAttachments } from './attachments/pending-attachments';
import { settleAttachments, turnAttachments } from './attachments/turn-attachments';
import { isUploadingBefore, uploadsBefore, uploadUnreached } from './attachments/uploads';
import { composerInput, setSendBtnEnabled } from './composer-field';
import { setConnState } from './connection';
import { renderChat } from './conversation-view';
import { dropNotesOn, noteConnection, noteRefusal } from './delivery-notes';
import { isTakenByDevice } from './device-commands';
import { emptyComposer } from './draft';
import { say } from './heard';
import { followNewest } from './log-scroll';
import { bringRest, isAnsweredOnAccount, takeBackRefusals } from './lost-answers';
import type { ChatTurnOptions, ModelChatResult } from './model-component';
import { offerSignIn } from './offer-sign-in';
import { takePendingReply } from './pending-reply';
import { syncQuietly } from './quiet-sync';
import { handleModelReply } from './reply';
import { hideChatNote, setChatStage } from './stage';
import { isUnreachable, isWithoutRoute, readFailure, refusalText, type TurnFailure } from './turn-failure';
import { turnHistory, turnOptions } from './turn-request';
import { wakeCycle } from './wake-cycle';

/*
 * The way of every message to its answer. A message waits until a turn carries it; each turn carries one message, and
 * each account has one turn under way. However it ends, its message is answered or waits again.
 */

/** The model component takes turns. */
let modelReady = false;
const turnsUnderWay = new Set<Turn>();
/** The user has sent something since the start. */
export let hasWritten = false;

interface Turn {
  conversation: Conversation;
  /** How far it has come. */
  stage: unknown;
}

interface SendOptions {
  fromButton?: boolean;
  /** The question that is asked once more: what it quoted and took along goes with it. */
  again?: ChatMessage | undefined;
}

/** Takes what the user wrote, or what a custom button says for them. */
export function sendMessage(text: string, { fromButton = false, again }: SendOptions = {}): void {
  const written = text.trim();
  if (!written) {
    if (pendingAttachments.length) toast(t('typeFirst'));
    return;
  }
  if (written.length > CHAT_MAX_CHARS) {
    noteFailure(failToast(t('msgTooLong', { n: written.length, m: CHAT_MAX_CHARS })), sendMessage);
    return;
  }
  if (!isInCharge()) return;
  takeBackFailure(sendMessage);
  hasWritten = true;
  const conversation = activeConversation() ?? newConversation();
  // The quote above the composer belongs to what is being written there.
  const about = again ? pick(again, 'replyTo', 'replyText', 'files') : takePendingReply();
  const message = appendMessage(conversation, 'user', written, { ...waitingAgain(), ...about });
  emptyComposer(written);
  followNewest();
  if (!fromButton && isTakenByDevice(message, conversation)) {
    message.status = 'sent';
    saveAndDraw();
    return;
  }
  if (canSend() && !ownTurn()) {
    // What waited before goes first, and the new message follows its answer.
    const next = oldestWaiting(conversation) ?? message;
    void deliver(conversation, next, fromButton && next === message ? 'buttons' : 'chat');
    return;
  }
  saveAndDraw();
  if (!canSend()) wake.start(conversation.id, true);
}

/** Sends a waiting message of the open conversation again, also one that the platform refused. */
export function resendMessage(messageId: string): void {
  const conversation = activeConversation();
  const message = conversation?.messages.find(({ id }) => id === messageId);
  if (!conversation || message?.role !== 'user' || message.status !== 'waiting' || !isInCharge()) return;
  Object.assign(message, waitingAgain(), { refused: undefined, signInAsked: undefined });
  dropNotesOn(conversation, message);
  if (canSend() && !ownTurn()) {
    void deliver(conversation, message);
    return;
  }
  // It follows the turn that is under way.
  saveAndDraw();
  if (!canSend()) wake.start(conversation.id, true);
}

/** The connection, the model component or the account is back: what waits goes out, the open conversation first. */
export function flushWaitingOnReconnect(): void {
  const conversation = nextWaitingConversation(activeConversation());
  if (conversation) wake.start(conversation.id);
}

// What waits in it was held back with it.
reopened.add(flushWaitingOnReconnect);

export function setModelReady(ready: boolean): void {
  modelReady = ready;
  if (!ready) return;
  setConnState('online');
  if (!ownTurn()) hideChatNote();
  flushWaitingOnReconnect();
}

export function isModelReady(): boolean {
  return modelReady;
}

/** The component may say that it is ready before it offers to take a turn. */
function canSend(): boolean {
  return modelReady && window.BexaroModel?.sendChat !== undefined;
}

/** Notes at the start whether the model component is there already. */
export function noteModelComponent(): void {
  modelReady = window.BexaroModel?.sendChat !== undefined;
}

/** The turn of who uses the app now. A guest's goes along with its conversation when they sign in. */
function ownTurn(): Turn | undefined {
  return [...turnsUnderWay].find(({ conversation }) => conversationVisible(conversation));
}

function showTurn(): void {
  const turn = ownTurn();
  setSendBtnEnabled(!turn);
  if (turn) setChatStage(turn.stage);
  else hideChatNote();
  settleAvatar();
}

// Once the new account has its conversations.
onAccountChange(() => queueMicrotask(showTurn));

async function deliver(
  conversation: Conversation,
  message: ChatMessage,
  channel: ChatTurnOptions['channel'] = 'chat',
): Promise<void> {
  const turn: Turn = { conversation, stage: '' };
  turnsUnderWay.add(turn);
  const onStage = (stage: unknown) => {
    if (!turnsUnderWay.has(turn)) return;
    turn.stage = stage;
    if (conversationVisible(conversation)) setChatStage(stage);
  };
  Object.assign(message, { status: 'sent', underWay: true });
  onStage('thinking');
  setSendBtnEnabled(false);
  // First the message shows.
  afterFrame(settleAvatar);
  saveAndDraw();
  say(t('chatThinking'));

  const sameSession = sessionMark();
  uploadUnreached(conversation, message);
  if (isUploadingBefore(conversation, message)) {
    onStage({ label: t('attachUploading') });
    await uploadsBefore(conversation, message);
    onStage('thinking');
  }
  const attachments = turnAttachments(conversation, message);
  if (attachments.length) message.files = attachments.map(({ id }) => String(id));
  const options = turnOptions(conversation, message, { channel, onStage, attachments });
  // Whoever uses the app now must not send in the name of who wrote it.
  const outcome = sameSession() ? await askPatiently(conversation, message, options) : { failure: { status: 401 } };

  turnsUnderWay.delete(turn);
  message.underWay = undefined;
  setSendBtnEnabled(!ownTurn());
  if (conversationVisible(conversation)) {
    hideChatNote();
    settleAvatar();
  }
  if (!('failure' in outcome)) {
    wake.settle();
    if (outcome.full) setConnState('online');
    dropNotesOn(conversation, message);
    settleAttachments(conversation, message);
    takeReply(conversation, message, outcome);
    void syncQuietly();
    turnEnd.tell();
    goOn(conversation);
    return;
  }
  bringRest.set(message, async () => {
    const whole = await ask(turnHistory(conversation, message), options);
    if (!('failure' in whole)) takeReply(conversation, message, whole);
  });
  Object.assign(message, waitingAgain());
  notAnswered(conversation, message, readFailure(outcome.failure), sameSession());
  turnEnd.tell();
}

const turnEnd = listeners();
/** Runs whenever a turn has ended, with an answer or without one. */
export const onTurnEnd = turnEnd.add;

type Reply = { text: string; full?: ModelChatResult['full']; assistantMessageId?: unknown };
type Outcome = Reply | { failure: unknown };

function takeReply(conversation: Conversation, message: ChatMessage, reply: Reply): void {
  // Where an account's data was wiped with it, the reply concerns nobody who is still here.
  const concerned = getConversation(conversation.id) !== null || conversationVisible(conversation);
  if (concerned) guarded(() => handleModelReply(conversation.id, reply, message.id));
}

/**
 * One lost answer must not hold the conversation. After each minute of waiting the account is read, and once that shows the
 * answer, the same question brings the whole reply. Not before: a turn that is still at work might run twice.
 */
async function askPatiently(
  conversation: Conversation,
  message: ChatMessage,
  options: ChatTurnOptions,
  history = turnHistory(conversation, message),
): Promise<Outcome> {
  let isWaiting = true;
  const asking = ask(history, options);
  void asking.then(() => {
    isWaiting = false;
  });
  const isLost = () => conversationVisible(conversation) && isAnsweredOnAccount(conversation, message);
  const lost = async () => {
    do {
      await wait(MINUTE_MS);
      if (isWaiting && conversationVisible(conversation)) await syncQuietly();
    } while (isWaiting && !isLost());
  };
  const outcome = await Promise.race([asking, lost()]);
  return outcome ?? askPatiently(conversation, message, options, history);
}

/** Hands the turn to the model component. Whatever happens there, an outcome comes back. */
async function ask(history: Parameters<ModelSendChat>[0], options: ChatTurnOptions): Promise<Outcome> {
  try {
    const result = await window.BexaroModel?.sendChat?.(history, options);
    if (isFilled(result?.text)) {
      return { text: result.text, full: result.full, assistantMessageId: result.full?.assistantMessageId };
    }
    return { failure: { code: result?.error, message: result?.message || result?.error || 'لم يصل رد مكتمل' } };
  } catch (error) {
    return { failure: error };
  }
}

type ModelSendChat = NonNullable<NonNullable<Window['BexaroModel']>['sendChat']>;

/** The message waits again; the kind of failure decides what brings it out. */
function notAnswered(
  conversation: Conversation,
  message: ChatMessage,
  failure: TurnFailure,
  sameSession: boolean,
): void {
  const { status } = failure;
  // It waits for its account to come back, and concerns nobody else.
  if (!conversationVisible(conversation)) {
    save();
    return;
  }
  if (isUnreachable(failure)) {
    saveAndDraw();
    // The conversation may be out of view by now, and another one wait.
    const next = nextWaitingConversation(conversation);
    if (next) wake.resume(next.id);
    return;
  }
  wake.settle();
  if (status) setConnState('online');
  // Somebody signed in since: the refusal was meant for the session before.
  if (status === 401 && !sameSession) {
    saveAndDraw();
    goOn(conversation);
    return;
  }
  if (status === 401 && !message.signInAsked) {
    message.signInAsked = true;
    saveAndDraw();
    window.BexaroBridge.setRole('guest');
    tellSessionEnded();
    return;
  }
  message.refused = true;
  const { text, extras } = refusalText(failure);
  noteRefusal(conversation, message, text, extras);
  takeBackRefusals();
  // Perhaps only the answer was lost, and then the account shows it.
  if (!isRefusal(failure)) void syncQuietly();
  saveAndDraw();
  if (!isWithoutRoute(failure)) goOn(conversation);
}

/** Who waits for the answer hears it at once; who writes something meanwhile, when they have done so. */
function tellSessionEnded(): void {
  const tell = () => isGuest() && offerSignIn('login', 'sessionExpiredWhy', 'sessionExpiredWhen');
  const input = composerInput();
  if (document.activeElement === input && !input.value) tell();
  else void whenUndisturbed(tell);
}

/** The model component has no reply for a conversation: what was asked there last waits again, unless it has its answer. */
export function noteNoReply(conversationId: string): void {
  const conversation = getConversation(conversationId);
  const message = conversation?.messages.findLast(({ role, status }) => role === 'user' && status === 'sent');
  // A turn that is under way tells itself how it ends.
  if (!conversation || !message || message.underWay || hasAnswer(conversation, message)) return;
  Object.assign(message, waitingAgain());
  notAnswered(conversation, message, {}, true);
}

function hasAnswer({ messages }: Conversation, asked: ChatMessage): boolean {
  const later = messages.slice(messages.indexOf(asked));
  return later.some(({ role, requestId }) => role === 'bexaro' && (requestId ?? asked.id) === asked.id);
}

/** Starts the next turn: for the given conversation first, then for the account's others. False when none starts. */
function goOn(conversation: Conversation | null): boolean {
  const next = nextWaitingConversation(conversation);
  const message = next && oldestWaiting(next);
  if (!message || ownTurn() || !isInCharge()) return false;
  if (!canSend()) {
    wake.start(next.id);
    return false;
  }
  void deliver(next, message);
  return true;
}

function nextWaitingConversation(first: Conversation | null): Conversation | undefined {
  const open = openConversations();
  const inOrder = first && open.includes(first) ? [first, ...open] : open;
  return inOrder.find(oldestWaiting);
}

/** The message that a turn takes by itself. One that the platform refused goes again only when the user says so. */
function oldestWaiting({ messages }: Conversation): ChatMessage | undefined {
  // Each tap on "Send" waits for it, and a call for each of 5,000 messages would take twice as long.
  for (const message of messages) {
    if (message.status === 'waiting' && message.role === 'user' && !message.refused) return message;
  }
  return undefined;
}

function waitingAgain(): MessageExtras {
  return { status: 'waiting', waitingSince: Date.now(), waitExpired: false };
}

const wake = wakeCycle({
  hasWaiting(conversationId) {
    const conversation = getConversation(conversationId);
    return (
      conversation !== null &&
      isOpen(conversation) &&
      conversationVisible(conversation) &&
      !!oldestWaiting(conversation)
    );
  },
  async isReachable() {
    return (await window.BexaroPlatform?.healthWithRetry())?.reachable === true;
  },
  onStart(conversationId, noted) {
    const conversation = noted && getConversation(conversationId);
    if (conversation) tell(conversation, 'engineWaking');
    settleAvatar();
    setConnState('preparing');
  },
  onReachable(conversationId) {
    setConnState('online');
    const conversation = getConversation(conversationId);
    if (window.BexaroModel?.sendChat) {
      modelReady = true;
      return goOn(conversation);
    }
    if (conversation && oldestWaiting(conversation)) tell(conversation, 'engineWaiting');
    return false;
  },
  onDeadline(conversationId) {
    setConnState('offline');
    const conversation = getConversation(conversationId);
    if (!conversation || !conversationVisible(conversation) || !oldestWaiting(conversation)) return;
    markWaitingExpired(conversation);
    tell(conversation, 'engineWaiting');
  },
});

/** Nothing sends these messages by itself any more. */
export function markWaitingExpired({ messages }: Conversation): void {
  for (const message of messages)
    if (message.role === 'user' && message.status === 'waiting') message.waitExpired = true;
  save();
}

function tell(conversation: Conversation, note: 'engineWaking' | 'engineWaiting'): void {
  noteConnection(conversation, t(note));
  saveAndDraw();
}

function saveAndDraw(): void {
  save();
  renderChat();
}
