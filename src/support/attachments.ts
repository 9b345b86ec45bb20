/*
 * Links tickets to files in the device's library and copies such a file out through the host app.
 * A ticket holds just a description with a `libraryId`; the content stays in the library and is
 * fetched by that id when a copy is wanted. A new file is therefore added to the library before
 * the ticket names it. Failures come back as results with an `error`, also those thrown by the
 * library or the host.
 */
import { messageOf } from '../platform/platform-error';
import { libraryAdd, libraryGet } from '../store/file-library';
import { fileToBase64 } from '../util/base64';
import { isRecord, parseJson } from '../util/record';
import { isFilled } from '../util/text';
import { type TicketAttachment, ticketAttachment } from './ticket-record';
import { getTicket, type TicketChange, updateTicket } from './tickets';

/** A file of the device's library, as far as a ticket names it. */
export interface LibraryItem {
  id?: string;
  name?: string;
  size?: number;
  type?: string;
}

/**
 * The item's `id` becomes `libraryId`, the link by which `shareAttachment` finds the content
 * later.
 */
export function attachmentOf({ id, name, size, type }: LibraryItem): TicketAttachment {
  return ticketAttachment({ libraryId: id, name, size, type });
}

export function attachFromLibrary(ticketId: string, item: LibraryItem | null | undefined): TicketChange {
  if (!item) return { ok: false, error: 'not-found' };
  return updateTicket(ticketId, ({ attachments }) => attachments.push(attachmentOf(item)));
}

export async function addFileAttachment(
  ticketId: string,
  file: File | null | undefined,
): Promise<TicketChange | { ok: false; error: string }> {
  if (!file) return { ok: false, error: 'no-library' };
  try {
    return attachFromLibrary(ticketId, await libraryAdd(file));
  } catch (error) {
    return { ok: false, error: messageOf(error) };
  }
}

/** The file stays in the library. */
export function removeAttachment(ticketId: string, attachmentId: string): TicketChange {
  return updateTicket(ticketId, (ticket) => {
    ticket.attachments = ticket.attachments.filter(({ id }) => id !== attachmentId);
  });
}

type SavedCopy = { ok: true; uri: string | null; name: string } | { ok: false; error: string };

/** Lets the host app put a copy of the file among the downloads, and tells what kept it from that. */
export async function shareAttachment(ticketId: string, attachmentId: string): Promise<SavedCopy> {
  const attachment = getTicket(ticketId)?.attachments.find(({ id }) => id === attachmentId);
  if (!attachment) return { ok: false, error: 'not-found' };
  const { libraryId, name, type } = attachment;
  try {
    const file = libraryId ? await libraryGet(libraryId) : null;
    if (!file?.blob) return { ok: false, error: 'no-file-on-device' };
    // The read has its own catch, so that a file that can't be read gives `read-failed` instead of
    // the message of whatever was thrown.
    const bytes = await fileToBase64(file.blob).catch(() => undefined);
    if (bytes === undefined) return { ok: false, error: 'read-failed' };
    const host = window.BexaroNative;
    if (!host?.saveFile) return { ok: false, error: 'no-bridge' };
    // The host answers with JSON text. An empty answer is read as `{}`, and one that isn't a
    // record, such as `<html>`, as no fields; both then end as `save-failed`.
    const answer = parseJson(host.saveFile(bytes, name, type || 'application/octet-stream') || '{}');
    const { ok, uri, name: savedAs, error } = isRecord(answer) ? answer : {};
    if (ok !== true) return { ok: false, error: isFilled(error) ? error : 'save-failed' };
    // The host may have saved the copy under another name; without one in its answer, the
    // attachment's name is reported.
    return { ok: true, uri: isFilled(uri) ? uri : null, name: isFilled(savedAs) ? savedAs : name };
  } catch (error) {
    return { ok: false, error: messageOf(error) };
  }
}
