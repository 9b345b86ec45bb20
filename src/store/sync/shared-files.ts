import { isNumber } from '../../util/number';
import { recordsOf } from '../../util/record';
import { isFilled, textOf } from '../../util/text';
import type { ChatMessage } from '../app-state';
import { markDirty } from './sync-identity';

/* The uploaded files that messages stand for, as the account's phones name them to each other. */

/** Names a message's file. What went out before the file was on the account goes out once more. */
export function nameFile(message: ChatMessage): void {
  const { attach, attachments } = message;
  if (!attach?.serverFile?.id || attachments?.length) return;
  const { name, type, size, serverFile } = attach;
  message.attachments = [{ id: serverFile.id, name, mime: type, size, url: serverFile.url }];
  markDirty(message);
}

/**
 * Gives a message the file that another phone has named. One that has its own keeps it, also after that was deleted. True
 * when it got one.
 */
export function takeFile(message: ChatMessage, attachments: unknown): boolean {
  const [file] = recordsOf(attachments);
  const name = textOf(file?.name);
  // Beside other words, files are only what a question took along.
  if (message.attach || !file || name !== message.text) return false;
  if (!isFilled(file.id) && !isNumber(file.id)) return false;
  const type = textOf(file.mime);
  const size = isNumber(file.size) ? file.size : 0;
  const serverFile = { id: file.id, name, mime: type, size, url: textOf(file.url) };
  message.attachments = [serverFile];
  // The phone on which it was picked has asked about it, or will.
  message.attach = { libraryId: null, name, type, size, serverFile, delivered: true };
  return true;
}
