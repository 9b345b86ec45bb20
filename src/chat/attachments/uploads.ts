import type { UploadedFileRef } from '../../platform/upload';
import { noteFailure, takeBackFailure } from '../../shell/kit/account/told-failure';
import { safeErrMsg } from '../../shell/kit/failure-text';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { accountMark, onAccountChange } from '../../store/account';
import { noteAccountCopy } from '../../store/account-copies';
import type { ChatMessage, Conversation } from '../../store/app-state';
import { openConversations } from '../../store/conversations';
import { libraryGet } from '../../store/file-library';
import { state } from '../../store/live-state';
import { isGuest } from '../../store/roles';
import { sharedMoment } from '../../store/sync/clock';
import { momentOf } from '../../store/sync/sync-identity';
import { wait } from '../../util/async';
import { isNumber } from '../../util/number';
import { isRefusal, isSignedOut } from '../../util/refusal';
import { offerSignIn } from '../offer-sign-in';
import { syncQuietly } from '../quiet-sync';
import { isUnreachable, readFailure } from '../turn-failure';
import { forgetLibraryAddress } from './file-addresses';
import {
  dropPending,
  findPendingEntry,
  notePendingChange,
  onPendingChange,
  type PendingAttachment,
  pendingAttachments,
  pendingEntry,
  tellPendingChange,
} from './pending-attachments';
import { refreshSessionFiles } from './session-files';

/*
 * What fails, or what a closed page interrupts, goes to the platform again when the user says so; what a guest attached
 * goes with their sign-in.
 */

/**
 * The account's other phones hear of a file also when no question follows it. By then, whoever has picked the wrong one has
 * taken it out.
 */
const TAKEN_OUT_MS = 5000;

/** Sends a file or a link to the platform: the bytes as they were picked, else those of the device's library. */
export async function upload(entry: PendingAttachment, bytes?: Blob): Promise<void> {
  const { conversation, message, attach } = entry;
  const { ownerEmail } = conversation;
  const sameAccount = accountMark();
  const isAgain = message.status === 'failed';
  takeBackFailure(message);
  Object.assign(message, { status: 'uploading', errorDetail: undefined });
  notePendingChange();
  const { stored, isGone, reason, unreached, refused } = await send(entry, isAgain, bytes);
  Object.assign(attach, { unreached, refused });
  if (!conversation.messages.includes(message)) {
    // The user took it out meanwhile.
    if (sameAccount()) deleteFromPlatform(stored);
    return;
  }
  if (stored && conversation.ownerEmail === ownerEmail) {
    Object.assign(attach, { serverFile: stored });
    if (attach.libraryId) noteAccountCopy(attach.libraryId, String(stored.id));
    message.status = 'uploaded';
    void wait(TAKEN_OUT_MS).then(() => {
      const isTold = message.attachments !== undefined || !conversation.messages.includes(message);
      if (sameAccount() && !isTold) void syncQuietly();
    });
  } else {
    Object.assign(message, { status: 'failed', errorDetail: reason });
    if (isGone) expire(entry);
    if (sameAccount()) noteFailure(toast(t(isGone ? 'attachLoadFailed' : 'attachUploadFailed')), message);
  }
  notePendingChange();
}

interface Outcome {
  stored?: UploadedFileRef | undefined;
  /** The device has no copy left. */
  isGone?: true;
  /** Why it failed, where the user can read it. */
  reason?: string | undefined;
  unreached?: boolean;
  refused?: boolean;
}

/** What the file itself is to blame for: it is none, too large, or of a type that the platform doesn't take. */
const FILE_REFUSED = [400, 413, 415];

async function send(entry: PendingAttachment, isAgain: boolean, picked?: Blob): Promise<Outcome> {
  const platform = window.BexaroPlatform;
  const { conversation, message, attach } = entry;
  const { libraryId, name, type } = attach;
  const sameAccount = accountMark();
  let size: number | undefined;
  try {
    const bytes = libraryId ? (picked ?? (await libraryBytes(libraryId))) : undefined;
    size = bytes?.size;
    // Side by side, two photos would both take too long for a weak network.
    if (bytes) await uploadsBefore(conversation, message);
    if (!sameAccount()) return { unreached: true };
    if (libraryId && !bytes) return { isGone: true };
    if (!conversation.messages.includes(message)) return {};
    const known = isAgain && (await storedBefore(entry, size));
    if (known) return { stored: known };
    if (known === null || !sameAccount()) return { unreached: true };
    return {
      stored: bytes ? await platform?.uploadFile(bytes, name, type, conversation.id) : await platform?.uploadLink(name),
    };
  } catch (error) {
    const failure = readFailure(error);
    // A connection that broke is often back at once, and a question may wait for the photo.
    if (!isAgain && isUnreachable(failure) && !failure.timeout && sameAccount()) return send(entry, true, picked);
    const stored = !isRefusal(error) && sameAccount() && (await storedBefore(entry, size));
    if (stored) return { stored };
    const unreached = isUnreachable(failure);
    const reason = safeErrMsg(error, 'attachUploadFailed');
    return {
      reason: unreached || reason === t('attachUploadFailed') ? undefined : reason,
      // After the sign-in it goes along with its question.
      unreached: unreached || isSignedOut(error),
      refused: FILE_REFUSED.includes(failure.status ?? 0),
    };
  }
}

/**
 * What an earlier try has stored whose answer got lost: it stands on the account, and in no conversation. An older file of
 * that name belongs to something else, and must not leave with the attachment. Null while the account can't be read:
 * nobody knows then, and nothing may go up again.
 */
async function storedBefore({ attach: { libraryId, name }, message }: PendingAttachment, size?: number) {
  const files = await refreshSessionFiles().catch(() => null);
  if (!files) return null;
  const messages = state.conversations.flatMap((conversation) => conversation.messages);
  const used = new Set(messages.map(({ attach }) => attach?.serverFile?.id));
  const isSame = (file: UploadedFileRef) => (libraryId ? file.name === name && file.size === size : file.url === name);
  // The list's answer has told the time, which the phone may not have known when the file was picked.
  const pickedAt = isNumber(message.at) ? sharedMoment(message.at) : momentOf(message.createdAt);
  const isNew = (file: UploadedFileRef) => momentOf(file.created_at) >= pickedAt;
  return files.find((file) => !used.has(file.id) && isSame(file) && isNew(file));
}

export function retryAttachmentUpload(uid: string): void {
  const entry = findPendingEntry(uid);
  if (entry?.message.status !== 'failed') return;
  if (isGuest()) askToSignIn();
  else uploadAgain(entry);
}

/** What stands above a question and failed for want of a network goes up again with it, and with no other one. */
export function uploadUnreached(conversation: Conversation, { id }: ChatMessage): void {
  if (isGuest()) return;
  for (const message of conversation.messages) {
    if (message.id === id) break;
    const { status, attach } = message;
    if (status !== 'failed' || !attach?.unreached || (attach.againFor ?? id) !== id) continue;
    attach.againFor = id;
    uploadAgain({ conversation, message, attach });
  }
}

function uploadAgain(entry: PendingAttachment): void {
  // Its card went with a change of account.
  if (!pendingAttachments.some(({ message }) => message === entry.message)) pendingAttachments.push(entry);
  void upload(entry);
}

/** Takes an attachment out of its conversation, and off the platform. The device's library keeps its copy. */
export function removePendingAttachment(uid: string): void {
  const entry = findPendingEntry(uid);
  if (!entry) return;
  const { conversation, message, attach } = entry;
  conversation.messages.splice(conversation.messages.indexOf(message), 1);
  conversation.removedMessages = [...(conversation.removedMessages ?? []), message.clientId];
  dropPending((other) => other.message === message);
  deleteFromPlatform(attach.serverFile);
  forgetLibraryAddress(attach.libraryId);
  notePendingChange();
}

/** Finds what the account's conversations have not sent yet: at a start, and after each change of account. */
export async function restorePendingAttachments(): Promise<void> {
  const found = openConversations().flatMap((conversation) =>
    conversation.messages.filter(isUnsent).map((message) => pendingEntry(conversation, message)),
  );
  pendingAttachments.splice(0, pendingAttachments.length, ...found.filter((entry) => entry !== undefined));
  tellPendingChange();
  const sameAccount = accountMark();
  const looked = await Promise.all(pendingAttachments.filter(waits).map(withoutCopy));
  if (!sameAccount()) return;
  const gone = looked.filter((entry) => entry !== undefined);
  for (const entry of gone) expire(entry);
  // Most starts find nothing, and then write nothing.
  if (gone.length) notePendingChange();
  if (isGuest()) return;
  for (const entry of [...pendingAttachments]) if (entry.message.status === 'need-login') void upload(entry);
}

function isUnsent({ status, attach }: ChatMessage): boolean {
  if (status !== 'failed' && status !== 'uploading' && status !== 'need-login') return false;
  return attach?.pendingUid !== undefined && !attach.retryExpired;
}

function waits({ message }: PendingAttachment): boolean {
  return message.status !== 'uploading';
}

async function withoutCopy(entry: PendingAttachment): Promise<PendingAttachment | undefined> {
  const { libraryId } = entry.attach;
  return !libraryId || (await libraryBytes(libraryId)) ? undefined : entry;
}

function expire({ message, attach }: PendingAttachment): void {
  message.status = 'failed';
  attach.retryExpired = true;
  dropPending((other) => other.message === message);
}

async function libraryBytes(libraryId: string): Promise<Blob | undefined> {
  const file = await libraryGet(libraryId).catch(() => null);
  return file?.blob;
}

/** Whether an attachment that stands before a message is still on its way. */
export function isUploadingBefore(conversation: Conversation, own: ChatMessage): boolean {
  const { messages } = conversation;
  return pendingAttachments.some(
    ({ message }) =>
      message.status === 'uploading' &&
      messages.includes(message) &&
      messages.indexOf(message) < messages.lastIndexOf(own),
  );
}

/** Waits until all of them are uploaded, have failed or were taken out, or until the account changes. */
export async function uploadsBefore(conversation: Conversation, own: ChatMessage): Promise<void> {
  const sameAccount = accountMark();
  while (sameAccount() && isUploadingBefore(conversation, own)) {
    await new Promise<void>((resolve) => waiting.push(resolve));
  }
}

const waiting: (() => void)[] = [];

onPendingChange(() => {
  for (const goOn of waiting.splice(0)) goOn();
});

export function askToSignIn(): void {
  offerSignIn('attachNeedLogin', 'attachNeedLoginWhy', 'attachNeedLoginWhen');
}

/** Nobody waits for it: the attachment has left the conversation in any case. */
function deleteFromPlatform(file: { id?: unknown } | undefined): void {
  if (file?.id) void window.BexaroPlatform?.deleteSessionFile(String(file.id));
}

// Once the new account has its conversations.
onAccountChange(() => queueMicrotask(restorePendingAttachments));
