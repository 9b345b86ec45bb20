import { recordsOf } from '../util/record';
import { isText, textOf } from '../util/text';
import type { Owned } from './app-state';
import { state } from './live-state';
import { isGuest } from './roles';

/*
 * Several people may use one phone, one after the other. What each of them makes carries their e-mail and is shown and
 * sent for nobody else.
 */

/** The lists beside the app state whose records have owners too. */
export const otherLists: (() => Owned[])[] = [];

/** The e-mail that owns what is made now; empty for a guest. */
export function currentOwnerEmail(): string {
  return isGuest() ? '' : textOf(state.userEmail);
}

/** Marks a new record as made by who uses the app now. */
export function owned<Made extends object>(record: Made): Made & Required<Owned> {
  return Object.assign(record, { ownerEmail: currentOwnerEmail() });
}

/** The records of a list that belong to who uses the app now. */
export function ownRecords<Entry extends object>(list: Entry[]): Entry[] {
  return list.filter(isOwn);
}

/** A record without a mark counts as one's own until the account changes. */
export function isOwn(record: Owned): boolean {
  return !isText(record.ownerEmail) || record.ownerEmail === currentOwnerEmail();
}

/**
 * Settles whose everything is when the account has changed: unmarked records stay with the account before, and a
 * guest's go to the one that signed in. The conversations follow rules of their own, and a guest's news cards and queued
 * requests stay with the guest.
 */
export function handRecordsOver(previousEmail: string): void {
  const owner = currentOwnerEmail();
  const { conversations: _, newsCards: __, queueItems: ___, ...others } = state;
  const lists: unknown[] = [...Object.values(others), state.sync.deleted, ...otherLists.map((list) => list())];
  for (const record of lists.flatMap((list) => recordsOf(list))) {
    if (!isText(record.ownerEmail)) record.ownerEmail = previousEmail;
    if (!owner || record.ownerEmail) continue;
    record.ownerEmail = owner;
    if (record.syncState === 'never') record.syncState = 'dirty';
  }
}
