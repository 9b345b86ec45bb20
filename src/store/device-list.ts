import { isRecord, parseJson, recordsOf } from '../util/record';
import { isText } from '../util/text';
import { onAccountChange } from './account';
import type { Owned } from './app-state';
import { storeText } from './key-value-store';
import { state } from './live-state';
import { otherLists, ownRecords } from './owner';
import { isInCharge } from './page-in-charge';

interface DeviceList<Entry> {
  /** The records of everybody. */
  all(): Entry[];
  /** Those of who uses the app now. The records are live: change them in place, then call `save`. */
  own(): Entry[];
  /** Takes the next list, in which the records of others stand as before. */
  replace(next: (all: Entry[]) => Entry[]): void;
  save(): void;
}

/**
 * A list that never leaves the device and stands there under a key of its own, for everybody who uses the phone. It is
 * read when it is first asked for. A device that keeps nothing has it for as long as the page lasts.
 *
 * `member` names the field of the stored record in which the list stands; without it the list is stored as it is.
 */
export function deviceList<Shape extends object>(
  key: string,
  shape: (value: unknown) => Shape,
  member?: string,
): DeviceList<Shape & Owned> {
  let entries: (Shape & Owned)[] | undefined;

  function all(): (Shape & Owned)[] {
    entries ??= readList(key, member).map((record) => {
      // An older version didn't say whose a record is.
      if (!isText(record.ownerEmail)) record.ownerEmail = state.lastSignedInEmail;
      return shape(record);
    });
    return entries;
  }

  function save(): void {
    if (isInCharge()) storeText(key, JSON.stringify(member ? { [member]: all() } : all()));
  }

  otherLists.push(() => entries ?? []);
  // Who has signed in takes over what a guest made.
  onAccountChange(() => {
    if (entries?.length) save();
  });

  return {
    all,
    own: () => ownRecords(all()),
    replace(next) {
      entries = next(all());
      save();
    },
    save,
  };
}

function readList(key: string, member?: string) {
  try {
    const stored = parseJson(localStorage.getItem(key) ?? '');
    return recordsOf(member && isRecord(stored) ? stored[member] : stored);
  } catch {
    return [];
  }
}
