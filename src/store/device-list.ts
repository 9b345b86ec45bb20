import { isRecord, parseJson, recordsOf } from '../util/record';
import { isText } from '../util/text';
import { onAccountChange } from './account';
import type { Owned } from './app-state';
import { state } from './live-state';
import { storedText, storeText } from './own-texts';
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

/** How a list stands in its stored text. */
interface StoredForm<Entry extends object = object> {
  /** Gives the list, or anything else where there is none. */
  read: (stored: unknown) => unknown;
  write: (entries: Entry[]) => unknown;
}

/**
 * A list that never leaves the device and stands there under a key of its own, for everybody who uses the phone. It is
 * read when it is first asked for. A device that keeps nothing has it for as long as the page lasts.
 *
 * Without a `form`, the list is stored as it is.
 */
export function deviceList<Shape extends object>(
  key: string,
  shape: (value: unknown) => Shape,
  { read, write }: StoredForm<Shape & Owned> = asItIs,
): DeviceList<Shape & Owned> {
  let entries: (Shape & Owned)[] | undefined;

  function stored(): (Shape & Owned)[] {
    entries ??= recordsOf(read(parseJson(storedText(key)))).map(shape);
    return entries;
  }

  function all(): (Shape & Owned)[] {
    const records = stored();
    // An older version didn't say whose a record is.
    for (const record of records) if (!isText(record.ownerEmail)) record.ownerEmail = state.lastSignedInEmail;
    return records;
  }

  function save(): void {
    if (isInCharge()) storeText(key, JSON.stringify(write(all())));
  }

  otherLists.push(stored);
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

const asItIs: StoredForm = { read: (stored) => stored, write: (entries) => entries };

/** The list stands in one field of the stored record. */
export function inField(name: string): StoredForm {
  return {
    read: (stored) => (isRecord(stored) ? stored[name] : stored),
    write: (entries) => ({ [name]: entries }),
  };
}
