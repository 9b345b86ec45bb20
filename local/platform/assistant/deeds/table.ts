import { addBill, payBill, readBills } from './bills';
import { lookAtDay, tellWhen } from './day';
import type { Deed } from './deed';
import { spend, total } from './expenses';
import { remember } from './memory';
import { askPrice, notePrice } from './prices';
import { remindDaily, remindOnce } from './reminders/reminders';
import { buy, readList, takeOff, tick } from './shopping';
import { remove } from './take-back';
import { addTask, finishTask, readTasks } from './tasks';

/** All that the assistant does for people. */
export const deeds = [
  ...[remindOnce, remindDaily, lookAtDay, tellWhen, addTask, finishTask, readTasks, buy, tick, takeOff, readList],
  ...[spend, total, addBill, payBill, readBills, notePrice, askPrice, remember, remove],
] as unknown as Deed<never>[];
