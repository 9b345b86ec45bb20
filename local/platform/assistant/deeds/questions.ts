import { readBills } from './bills';
import { lookAtDay } from './day';
import { type Context, type Meaning, type Wish, wish } from './deed';
import { totalAsked } from './expenses';
import { askPrice } from './prices';
import { isUsualGood } from './reading/goods';
import { isAsking } from './reading/verbs';
import { whenIn } from './reading/when';
import { find, isAll, saidIn, type Word } from './reading/words';
import { readList } from './shopping';
import { readTasks } from './tasks';
import { whenAsked } from './when-is';

/*
 * A question changes nothing, so its subject is enough to answer it: "which bills do I still have to pay?"
 */

const OF_BOOK = /(?:ال)?اسعار(?:ي)?|prices/;
const IN_BOOK = /عندك|عندي|دفتري|(?:ال)?مسجله?|(?:ال)?محفوظه?|saved|noted|kept|book|my/;

/** Each thing whose price is asked for, or all that are kept. */
function pricesAsked(words: Word[]): Wish[] {
  const isGood = (word?: Word) => word !== undefined && isUsualGood(word.plain);
  const things = words.flatMap((word, place) => {
    const end = words.findIndex((next, at) => at > place && !isGood(next));
    return isGood(word) && !isGood(words[place - 1]) ? [saidIn(words.slice(place, end < 0 ? undefined : end))] : [];
  });
  if (!things.length && find(words, OF_BOOK) && find(words, IN_BOOK)) return [wish(askPrice, {})];
  return things.map((name) => wish(askPrice, { name }));
}

const SUBJECTS: [RegExp, (words: Word[], context: Context) => Wish[]][] = [
  [/(?:ال|ب|ل|لل)?(?:فاتوره|فواتير(?:ي|نا)?)|bills?/, () => [wish(readBills, {})]],
  [
    /(?:ال|ب)?(?:سعر|اسعار)\S*|بكم|بقديش|اغلي|ارخص|prices?|costs?|cheaper|dearer|(?:more )?expensive|how much|last time|اخر مره/,
    pricesAsked,
  ],
  [
    /(?:ال|ب)?(?:مصاريف(?:ي|نا)?|مصروف(?:ي|نا)?)|صرفت|صرفنا|انصرف|مصاري(?:ي|نا)?|فلوس(?:ي|نا)|my money|spen[dt]|spending|expenses?|expenditure|cost (?:me|us)|كلف(?:ني|تني|نا)/,
    (words, context) => [totalAsked(words, context)],
  ],
  [
    /[ان]دفع|دفعت|دفعنا|ديون|owe|(?:did|have) (?:i|we) (?:already )?(?:pay|paid)|(?:have|need) to pay|what['’]?s due/,
    () => [wish(readBills, {})],
  ],
  [
    /(?:ال)?مهام(?:ي|نا)?|(?:ال)?مهمات(?:ي)?|tasks?|to ?- ?dos?|to do/,
    (words, context) => daysIn(words, context) ?? [wish(readTasks, {})],
  ],
  [
    /(?:ال|ب|بال|عال)?(?:قايمه|قايمتي|ليسته|مشتريات)|للشراء?|لازم (?:اجيب|نجيب)|(?:on|to) (?:my|the|our) (?:shopping )?list|[نا]شتري(?:ه|ها)?|ناقص(?:ني|نا)?|(?:to|need to|should i|must i) (?:buy|get)|shopping|grocer(?:y|ies)/,
    () => [wish(readList, {})],
  ],
  [
    /(?:my|our) (?:day|week)|يومي|نهاري|برنامجي|جدولي|مخططاتي|خططي|calendar|schedule|agenda/,
    (words, context) => daysIn(words, context) ?? [wish(lookAtDay, { day: context.today })],
  ],
  [
    /(?:ال)?مواعيد(?:ي|نا)?|موعد|appointments?|plans?|planned|happening|due|عندي|عنا|عندك|علي|لازم|مسجل|فاضي|فاضيه|مشغول|مشغوله|(?:i|we) (?:have|must|need|should|got)|(?:have|am|do|must|should) (?:i|we)|going on|free|busy/,
    (words, context) => daysIn(words, context) ?? [],
  ],
];

/** Who names only this wants to see it. */
const NAMED =
  /(?:(?:my|the|our) )?(?:shopping list|shopping|groceries|expenses|spending|tasks)|(?:ال)?قايمه(?: (?:ال)?(?:تسوق|مشتريات))?|قايمتي|(?:ال)?مشتريات|(?:ال)?مصاريف(?:ي|نا)?|(?:ال)?مهام(?:ي)?/;

export function readQuestion(words: Word[], context: Context): Meaning | undefined {
  if (!isAsking(words) && !isAll(words, NAMED)) return undefined;
  const when = whenAsked(words);
  const asked = when.length
    ? when
    : (SUBJECTS.filter(([subject]) => find(words, subject))
        .map(([, wishes]) => wishes(words, context))
        .find(({ length }) => length) ?? []);
  return asked.length ? { wishes: asked, isForModel: true } : undefined;
}

/** The only day that is named. */
function daysIn(words: Word[], context: Context): Wish[] | undefined {
  const { days } = whenIn(words, context);
  return days.length === 1 ? days.map((day) => wish(lookAtDay, { day })) : undefined;
}
