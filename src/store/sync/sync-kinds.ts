import { uid } from '../../util/id';
import { takeOut } from '../../util/list';
import type { AnyRecord } from '../../util/record';
import { cut, isFilled, isText, oneOf, textOf } from '../../util/text';
import { todayNum } from '../../util/time';
import type { Conversation, MemoryItem, SyncIdentity, Task } from '../app-state';
import { blankConversation, closeConversation, insertConversation, visibleConversations } from '../conversations';
import { state } from '../live-state';
import { owned, ownRecords } from '../owner';
import { sharedNow } from './clock';
import { stampSyncFields } from './sync-identity';

export type SyncedRecord = SyncIdentity & { id: string; createdAt: string };

/** A kind of record that the account's devices share. */
export interface SyncKind<Entry extends SyncedRecord = SyncedRecord> {
  /** The account's own records of this kind. */
  list(): Entry[];
  blank(): Entry;
  /** Puts one from another device into its list. */
  add(record: Entry): void;
  /** What the platform keeps of a record. */
  push(record: Entry): AnyRecord;
  /** Takes over what the platform keeps; what is missing there stays. */
  apply(record: Entry, data: AnyRecord): void;
  /** The record was deleted on another device. */
  remove(record: Entry): void;
}

/** What the platform keeps of a longer text. */
export const MEMORY_TEXT_LENGTH = 180;

const conversation: SyncKind<Conversation> = {
  list: visibleConversations,
  blank: blankConversation,
  add: insertConversation,
  push: ({ id, title, chatLang, archived, pinned, categoryId, updatedAt }) => ({
    title: textOf(title),
    lang: textOf(chatLang),
    archived: Boolean(archived),
    pinned: Boolean(pinned),
    categoryId: textOf(categoryId),
    updatedAt,
    localId: id,
  }),
  apply(record, { title, lang, archived, pinned, categoryId }) {
    if (isText(title)) record.title = title;
    record.chatLang = oneOf(lang, ['ar', 'en', ''], record.chatLang);
    record.archived = Boolean(archived);
    record.pinned = Boolean(pinned);
    if (isText(categoryId)) record.categoryId = categoryId;
  },
  remove(record) {
    Object.assign(record, { trashed: true, pinned: false });
    closeConversation(record);
  },
};

const task: SyncKind<Task> = {
  list: () => ownRecords(state.tasks),
  blank: () => newRecord({ title: '', date: '', note: '', done: false }),
  add: (record) => state.tasks.unshift(record),
  push: ({ title, date, note, done, updatedAt }) => ({
    title: textOf(title),
    date: textOf(date),
    note: textOf(note),
    done: Boolean(done),
    updatedAt,
  }),
  apply(record, { title, date, note, done, doneAt, evidence }) {
    if (isText(title)) record.title = title;
    if (isText(date)) record.date = date;
    if (isText(note)) record.note = note;
    record.done = Boolean(done);
    // Written on the tasks' other road.
    if (doneAt !== undefined) record.doneAt = textOf(doneAt) || null;
    if (isText(evidence)) record.evidence = evidence;
  },
  remove: (record) => takeOut(state.tasks, record),
};

const memory: SyncKind<MemoryItem> = {
  list: () => ownRecords(state.memory).filter(({ text, staysHere }) => !staysHere && textOf(text).trim() !== ''),
  blank: () => newRecord({ text: '', category: 'preferences' }),
  add: (record) => state.memory.unshift(record),
  push: ({ text, category }) => ({
    text: cut(text, MEMORY_TEXT_LENGTH),
    category: isFilled(category) ? category : 'preferences',
  }),
  apply(record, { text, category }) {
    // The platform keeps the beginning of a long text.
    if (isText(text) && text !== cut(record.text, MEMORY_TEXT_LENGTH)) record.text = text;
    if (isText(category)) record.category = category;
  },
  remove: (record) => takeOut(state.memory, record),
};

/** By the platform's names, in the order in which their changes go out. Messages follow their conversation. */
export const SYNC_KINDS = new Map<string, SyncKind>(Object.entries({ conversation, task, memory }));

/** The records under their identity, and under the local id by which the platform may know them. */
export function indexById<Entry extends { id: string; clientId: string }>(records: Entry[]): Map<string, Entry> {
  const index = new Map<string, Entry>();
  for (const record of records) {
    for (const id of [record.clientId, record.id]) if (!index.has(id)) index.set(id, record);
  }
  return index;
}

/** A new record of who uses the app now, with its identity for the sync. */
export function newRecord<Fields extends object>(fields: Fields): Fields & SyncedRecord {
  const record = owned({ id: uid(), ...fields, createdAt: todayNum(), updatedAt: sharedNow() });
  return stampSyncFields(record, record.ownerEmail);
}
