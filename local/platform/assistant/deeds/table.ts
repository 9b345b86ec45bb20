import { addBill, payBill, readBill, readBills } from './bills';
import { readDate } from './dates';
import { lookAtDay, readDay } from './day';
import type { Context, Deed, Meaning } from './deed';
import { readExpense, spend, total } from './expenses';
import { readMemory, remember } from './memory';
import { askPrice, notePrice, readPrice } from './prices';
import type { Word } from './reading/words';
import { readFigures, readReckoning } from './reckoning';
import { remindDaily, remindOnce } from './reminders/reminders';
import { readReminder } from './reminders/requests';
import { buy, readList, readShopping, takeOff, tick } from './shopping';
import { readTakeBack, remove } from './take-back';
import { addTask, finishTask, readTask, readTasks } from './tasks';
import { readText } from './texts';
import { tellWhen } from './when-is';

/** All that the assistant does for people, and who reads from a sentence that it is asked for. */
interface Family {
  deeds: Deed<never>[];
  read: (words: Word[], context: Context) => Meaning | undefined;
  /** Where there is a language model, it does this better. */
  isForModel?: true;
}

export const families = [
  { deeds: [remindOnce, remindDaily], read: readReminder },
  { deeds: [lookAtDay, tellWhen], read: readDay },
  { deeds: [addTask, finishTask, readTasks], read: readTask },
  { deeds: [buy, tick, takeOff, readList], read: readShopping },
  { deeds: [spend, total], read: readExpense },
  { deeds: [addBill, payBill, readBills], read: readBill },
  { deeds: [notePrice, askPrice], read: readPrice },
  { deeds: [remember], read: readMemory },
  { deeds: [], read: readDate },
  { deeds: [], read: readText, isForModel: true },
  { deeds: [], read: readFigures },
  { deeds: [], read: readReckoning, isForModel: true },
  { deeds: [remove], read: readTakeBack },
] as unknown as Family[];

export const deeds = families.flatMap((family) => family.deeds);
