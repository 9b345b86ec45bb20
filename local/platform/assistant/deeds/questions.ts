import { readBills } from './bills';
import { lookAtDay } from './day';
import { type Context, type Meaning, type Wish, wish } from './deed';
import { totalAsked } from './expenses';
import { isAsking } from './reading/verbs';
import { whenIn } from './reading/when';
import { find, type Word } from './reading/words';
import { readList } from './shopping';
import { readTasks } from './tasks';

/*
 * A question changes nothing, so its subject is enough to answer it: "which bills do I still have to pay?"
 */

const SUBJECTS: [RegExp, (words: Word[], context: Context) => Wish[]][] = [
  [/(?:ال|ب|ل|لل)?(?:فاتوره|فواتير(?:ي|نا)?)|bills?/, () => [wish(readBills, {})]],
  [
    /(?:ال|ب)?(?:مصاريف(?:ي|نا)?|مصروف(?:ي|نا)?)|صرفت|صرفنا|انصرف|مصاري(?:ي|نا)?|فلوس(?:ي|نا)|my money|spen[dt]|spending|expenses?|expenditure/,
    (words, context) => [totalAsked(words, context)],
  ],
  [
    /(?:ال)?مهام(?:ي|نا)?|(?:ال)?مهمات(?:ي)?|tasks?|to ?- ?dos?|to do/,
    (words, context) => daysIn(words, context) ?? [wish(readTasks, {})],
  ],
  [
    /(?:ال|ب|بال|عال)?(?:قايمه|قايمتي|ليسته|مشتريات)|للشراء?|لازم (?:اجيب|نجيب)|on (?:my|the|our) list|[نا]شتري(?:ه|ها)?|ناقص(?:ني|نا)?|(?:to|need to|should i|must i) (?:buy|get)|shopping|grocer(?:y|ies)/,
    () => [wish(readList, {})],
  ],
  [
    /(?:my|our) (?:day|week)|يومي|نهاري|برنامجي|جدولي|مخططاتي|خططي|calendar|schedule|agenda/,
    (words, context) => daysIn(words, context) ?? [wish(lookAtDay, { day: context.today })],
  ],
  [
    /(?:ال)?مواعيد(?:ي|نا)?|موعد|appointments?|plans?|planned|happening|عندي|عنا|عندك|علي|لازم|مسجل|فاضي|فاضيه|مشغول|مشغوله|(?:i|we) (?:have|must|need|should|got)|(?:have|am|do|must|should) (?:i|we)|going on|free|busy/,
    (words, context) => daysIn(words, context) ?? [],
  ],
];

export function readQuestion(words: Word[], context: Context): Meaning | undefined {
  if (!isAsking(words)) return undefined;
  const [, wishes] = SUBJECTS.find(([subject]) => find(words, subject)) ?? [];
  const asked = wishes?.(words, context) ?? [];
  return asked.length ? { wishes: asked, isForModel: true } : undefined;
}

/** The only day that is named. */
function daysIn(words: Word[], context: Context): Wish[] | undefined {
  const { days } = whenIn(words, context);
  return days.length === 1 ? days.map((day) => wish(lookAtDay, { day })) : undefined;
}
