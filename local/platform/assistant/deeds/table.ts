import type { Context, Deed, Meaning } from './deed';
import type { Word } from './reading/words';
import { readReminder, remindDaily, remindOnce } from './reminders';
import { buy, readList, readShopping } from './shopping';

/** All that the assistant does for people, and who reads from a sentence that it is asked for. */
interface Family {
  deeds: Deed<never>[];
  read: (words: Word[], context: Context) => Meaning | undefined;
}

export const families = [
  { deeds: [remindOnce, remindDaily], read: readReminder },
  { deeds: [buy, readList], read: readShopping },
] as unknown as Family[];

export const deeds = families.flatMap((family) => family.deeds);
