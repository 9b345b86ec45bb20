/*
 * Reduces the data of a change to the fields that its kind of record has, each through its own
 * reader. Device pushes and chat turns both pass here, so the same content from either side
 * compares as equal and makes no second version.
 */
import { isText } from '../../../src/util/text';
import { flag, oneOf, type Reader, readFields, text } from '../fields';
import type { SharedData, SharedKind } from './shared-records';

const anyText = text(Number.POSITIVE_INFINITY);
/**
 * Null stands for a message that quotes none, whether the turn left the field out or the device
 * sent null.
 */
const textOrNull: Reader<string | null> = (value) => (isText(value) ? value : null);

/** What the platform keeps of each kind of shared record. */
const FIELDS: Record<SharedKind, Record<string, Reader>> = {
  conversation: {
    title: anyText,
    lang: oneOf(['ar', 'en', ''], ''),
    archived: flag,
    pinned: flag,
    categoryId: anyText,
  },
  message: {
    conversationClientId: anyText,
    role: oneOf(['user', 'assistant'], 'assistant'),
    text: anyText,
    replyTo: textOrNull,
    replyText: textOrNull,
    // What is no list becomes an empty one, and `settled` then keeps the files that the message
    // already had.
    attachments: (value) => (Array.isArray(value) ? value : []),
  },
  task: { title: anyText, date: anyText, note: anyText, done: flag },
  memory: { text: anyText, category: anyText },
  settings: { lang: oneOf(['ar', 'en'], 'ar'), theme: oneOf(['dark', 'light'], 'dark') },
};

/** The fields of a shared record, each as its kind takes it. */
export function sharedFields(kind: SharedKind, data: unknown): SharedData {
  return readFields(data, FIELDS[kind]);
}
