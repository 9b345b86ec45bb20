import { readBills } from './bills';
import { lookAtDay } from './day';
import { type Context, type Meaning, type Wish, wish } from './deed';
import { totalAsked } from './expenses';
import { whenIn } from './reading/when';
import { after, find, type Word } from './reading/words';
import { readList } from './shopping';
import { readTasks } from './tasks';

/*
 * A question changes nothing, so its subject is enough to answer it: "which bills do I still have to pay?"
 */

const ASKS =
  /شو|ايش|وش|كم|قديش|اديش|اي|ماذا|هل|بدي اعرف|ورجيني|اعرضي?(?: لي)?|قولي?لي|احكيلي|ذكريني ب|what|what's|whats|which|how|do|did|is|are|am|have|any|show|tell|list|give me/;

const SUBJECTS: [RegExp, (words: Word[], context: Context) => Wish[]][] = [
  [/(?:ال|ب|لل)?(?:فاتوره|فواتير(?:ي|نا)?)|bills?/, () => [wish(readBills, {})]],
  [
    /(?:ال|ب)?(?:مصاريف(?:ي|نا)?|مصروف(?:ي|نا)?)|صرفت|صرفنا|انصرف|spen[dt]|spending|expenses?|expenditure/,
    (words, context) => [totalAsked(words, context)],
  ],
  [
    /(?:ال|ب|عال)?(?:قايمه|قايمتي|ليسته|مشتريات)|[نا]شتري(?:ه|ها)?|ناقص(?:ني|نا)?|(?:to|need to|should i|must i) (?:buy|get)|shopping|grocer(?:y|ies)/,
    () => [wish(readList, {})],
  ],
  [
    /(?:ال)?مهام(?:ي|نا)?|(?:ال)?مهمات(?:ي)?|tasks?|to ?- ?dos?|to do/,
    (words, context) => daysIn(words, context) ?? [wish(readTasks, {})],
  ],
  [
    /(?:ال)?مواعيد(?:ي|نا)?|موعد|عندي|برنامجي|جدولي|appointments?|calendar|schedule|agenda|plans?|planned|going on/,
    (words, context) => daysIn(words, context) ?? [],
  ],
];

export function readQuestion(words: Word[], context: Context): Meaning | undefined {
  if (words.at(-1)?.plain !== '?' && !after(words, ASKS)) return undefined;
  const [, wishes] = SUBJECTS.find(([subject]) => find(words, subject)) ?? [];
  const asked = wishes?.(words, context) ?? [];
  return asked.length ? { wishes: asked, isForModel: true } : undefined;
}

/** The only day that is named. */
function daysIn(words: Word[], context: Context): Wish[] | undefined {
  const { days } = whenIn(words, context);
  return days.length === 1 ? days.map((day) => wish(lookAtDay, { day })) : undefined;
}
