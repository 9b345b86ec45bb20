import type { TextKey } from '../shell/strings';
import type { ChatMessage, Conversation, MessageExtras } from '../store/app-state';
import { appendNote } from '../store/conversations';
import { isTextOf } from './message-text';

/*
 * The lines in which the app tells how the user's messages fare. They live as long as what they say: none stands below
 * another that says the same, and an answered message takes its own along.
 */

/** What concerns every message that waits. */
const CONNECTION: TextKey[] = ['engineWaking', 'engineWaiting'];

/** Tells of the connection; what was told of it before no longer holds. */
export function noteConnection(conversation: Conversation, text: string): void {
  dropNotes(conversation, isConnectionNote);
  appendNote(conversation, text);
}

/** Tells why a message was not sent. */
export function noteRefusal(
  conversation: Conversation,
  message: ChatMessage,
  text: string,
  extras?: MessageExtras,
): void {
  dropNotes(conversation, (line) => line.requestId === message.id);
  appendNote(conversation, text, { ...extras, requestId: message.id });
}

/** A message has its answer, or goes out anew: what was told of it before is over. */
export function dropNotesOn(conversation: Conversation, message: ChatMessage): void {
  dropNotes(conversation, (line) => line.requestId === message.id || isConnectionNote(line));
}

function isConnectionNote({ text }: ChatMessage): boolean {
  return CONNECTION.some((key) => isTextOf(key, text));
}

function dropNotes({ messages }: Conversation, over: (line: ChatMessage) => boolean): void {
  for (let place = messages.length - 1; place >= 0; place--) {
    const line = messages[place];
    if (line?.role === 'sys' && over(line)) messages.splice(place, 1);
  }
}
