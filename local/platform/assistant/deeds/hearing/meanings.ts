import type { Receipt, Texts } from '../../told';
import { addBill, payBill, readBills } from '../bills';
import { ASKS_WHEN, lookAtDay, remindersTold, tellWhen } from '../day';
import { type Context, type Meaning, wish } from '../deed';
import { periodAsked, spend, total } from '../expenses';
import { debtsIn, remember, rememberedOf, whatIsKnown } from '../memory';
import { askPrice, notePrice } from '../prices';
import { meantBy } from '../reading/names';
import { OWED } from '../reading/talk';
import { isUnit } from '../reading/things';
import { together } from '../reading/when';
import { find, isAll, plainOf, saidIn, trimmed, type Word, wordsOf } from '../reading/words';
import { meaningOf } from '../reminders/asked';
import { ALARM, remindOnce, WAKE_UP } from '../reminders/reminders';
import { buy, readList, takeOff, tick } from '../shopping';
import { addTask, finishTask, readTasks } from '../tasks';
import type { Kind } from './examples';
import type { Request } from './request';

/** What becomes of a request: it is done, offered, or what it lacks is asked. */
export function meaningOfRequest(request: Request, context: Context, takesBack?: Receipt[]): Meaning | undefined {
  const meaning = MEANINGS[request.kind]?.(request, context);
  if (!meaning) return undefined;
  const isChange = meaning.wishes.some(({ deed }) => deed.takeBack ?? deed.removes);
  const isSure = request.isClear || !isChange;
  const asks = meaning.asks ?? (meaning.wishes.length > 1 ? WHICH_DAY : isSure ? undefined : IS_MEANT);
  return { requests: [request], ...meaning, takesBack, asks };
}

export const IS_MEANT: Texts = { ar: 'هل تقصد هذا؟', en: 'Do you mean this?' };
const WHICH_DAY: Texts = { ar: 'أي يوم؟', en: 'Which day?' };

type Maker = (request: Request, context: Context) => Meaning | undefined;

const MEANINGS: Partial<Record<Kind, Maker>> = {
  remind: reminder,
  event: (request, context) => reminder(request, context, true),
  reminders: () => ({ wishes: [], tell: remindersTold }),
  'shop.add': ({ items }) =>
    items.length
      ? { wishes: [wish(buy, { items })] }
      : asking('ماذا أضيف إلى قائمتك؟', 'What shall I add to your list?'),
  'shop.bought': ({ items }) => (items.length ? { wishes: [wish(tick, { items })] } : undefined),
  'shop.remove': ({ items }) => (items.length ? { wishes: [wish(takeOff, { items })] } : undefined),
  'shop.list': () => ({ wishes: [wish(readList, {})] }),
  spend: expense,
  spent: (request, { today }) => ({
    wishes: [wish(total, { of: periodAsked(request, today), ...(request.what && { what: request.what }) })],
  }),
  'bill.add': bill,
  'bill.paid': ({ what, amount }) =>
    what
      ? { wishes: [wish(payBill, { name: what, ...(amount && { amount }) })] }
      : asking('أي فاتورة دفعت؟', 'Which bill did you pay?'),
  bills: () => ({ wishes: [wish(readBills, {})] }),
  'task.add': task,
  'task.done': finished,
  tasks: ({ when }) => ({ wishes: [when.days[0] ? wish(lookAtDay, { day: when.days[0] }) : wish(readTasks, {})] }),
  // Of a week it tells what is to come.
  day: ({ when }, { today }) => ({
    wishes: [when.isUnclear ? wish(tellWhen, {}) : wish(lookAtDay, { day: when.days[0] ?? today })],
  }),
  remember: ({ what }) => (what ? { wishes: [wish(remember, { text: what })] } : undefined),
  recall({ what, words }) {
    const name = saidIn(trimmed(wordsOf(what), /^(?:[,.?!]|appointment|(?:ال)?موعد)$/));
    if (find(words, ASKS_WHEN)) return { wishes: [wish(tellWhen, name ? { name } : {})] };
    const told = (cards: string[]) =>
      find(words, OWED) ? debtsIn(cards) : rememberedOf(what || plainOf(words), cards);
    return { wishes: [], isForModel: true, tell: ({ cards = [] }) => ({ result: told(cards) }) };
  },
  known: () => ({ wishes: [], tell: (question) => ({ result: whatIsKnown(question) }) }),
  'price.note': ({ what, amount, place }) =>
    // «الطماطم، الكيلو ب 35 قرش»: a kilo is no name.
    what && amount && !isUnit(what)
      ? { wishes: [wish(notePrice, { name: what, price: amount, ...(place && { market: place }) })] }
      : undefined,
  'price.ask'({ what }) {
    const name = saidIn(trimmed(wordsOf(what), AROUND_PRICED));
    return { wishes: [wish(askPrice, name ? { name } : {})] };
  },
};

/** The book of prices names things without these. */
const AROUND_PRICED = /^(?:(?:ال)?كيلو|kilo|kg|of|a|the|اليوم|هسا|هلا|today|now)$/;

function asking(ar: string, en: string): Meaning {
  return { wishes: [], asks: { ar, en } };
}

function reminder(request: Request, context: Context, isEvent = false): Meaning | undefined {
  const { what, when: said, isClear, words } = request;
  const alarm = alarmIn(words);
  const { days, times, rhythm } = said;
  // People get up in the morning, except from a nap.
  const isWaking = Object.values(WAKE_UP).includes(alarm) && times.length > 1 && (days.length > 0 || rhythm);
  const when = isWaking ? together([said, { part: 'صبح' }]) : said;
  return meaningOf(
    { what: !what || isAll(wordsOf(what), WAKES) ? alarm : what, when, isClear, isEvent: isEvent && !alarm },
    context,
  );
}

const WAKES = /(?:(?:wake|get|me|up|الساعه|[اي]?صح[ي]+(?:ني)?|فيق(?:ي?ني)?) ?)+/;

/** An alarm says no more than that. */
function alarmIn(words: Word[]): string {
  const said = plainOf(words);
  const lang = /[ء-ي]/.test(said) ? 'ar' : 'en';
  if (/صح|فيق|wake|get me up/.test(said)) return WAKE_UP[lang];
  return /منبه|alarm|timer/.test(said) ? ALARM[lang] : '';
}

function expense({ what, amount, when: { days, rhythm } }: Request, { today }: Context): Meaning | undefined {
  if (rhythm || days.some((day) => day > today)) return undefined;
  if (!amount) return asking('كم دفعت بالدينار؟', 'How much was it in JD?');
  if (!what) return asking('على ماذا صرفتها؟', 'What was it for?');
  return { wishes: (days.length ? days : [today]).map((day) => wish(spend, { amount, what, day })) };
}

function bill({ what, amount, when: { days } }: Request): Meaning {
  if (!what) return asking('فاتورة ماذا؟', 'What is the bill for?');
  if (!amount) return asking(`كم فاتورة ${what}؟`, `How much is the ${what} bill?`);
  const dues = days.length ? days : [undefined];
  return { wishes: dues.map((due) => wish(addBill, { name: what, amount, ...(due && { due }) })) };
}

function task({ what, when: { days, times } }: Request, { today }: Context): Meaning {
  if (!what) return asking('ما المهمة؟', 'What is the task?');
  const wishes = (days.length ? days : [undefined]).map((day) => wish(addTask, { title: what, ...(day && { day }) }));
  const reminders = times.map((time) => wish(remindOnce, { what, day: days[0] ?? today, time }));
  if (reminders.length)
    return {
      wishes: [...reminders, ...wishes],
      asks: { ar: 'أذكّرك بها، أم أضعها في مهامك؟', en: 'Shall I remind you, or put it on your tasks?' },
    };
  return { wishes };
}

/** A task has many names: «سلمت التقرير» finishes "hand in the report". */
function finished({ what }: Request, { tasks }: Context): Meaning | undefined {
  const meant = meantBy(wordsOf(what), tasks, (title) => title);
  const wishes = (meant.length || !what ? meant : [what]).map((title) => wish(finishTask, { title }));
  if (wishes.length > 1) return { wishes, asks: { ar: 'أي مهمة أنجزت؟', en: 'Which task did you finish?' } };
  return wishes.length ? { wishes } : undefined;
}
