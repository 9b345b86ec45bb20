import type { UserTask } from '../../../../src/platform/endpoints/tasks';
import { anySpelling } from '../../../../src/util/spelling';
import { ammanDay, utcDay } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import { languageOf } from '../../language-of';
import type { Receipt, Texts, Told } from '../told';
import { type Context, type Deed, type Meaning, offerOf, wish } from './deed';
import { isKindOf } from './reading/goods';
import { CORRECTS, DENIED, UNREAL } from './reading/talk';
import { isAsking, PUT, TICK } from './reading/verbs';
import { whenIn } from './reading/when';
import { after, find, isAll, isSame, plainOf, saidIn, trimmed, type Word, wordsOf } from './reading/words';
import { remindOnce } from './reminders/reminders';
import { dayInWords, inBoth, listed } from './wording';

const PATH = '/api/vorla/user-tasks';

interface NewTask {
  title: string;
  /** Left out where it has no day. */
  day?: string;
}

const title = { type: 'string', description: 'what is to be done, in the words of the user' } as const;

export const addTask: Deed<NewTask> = {
  name: 'task_add',
  about: 'Puts a task on the list of tasks, with the day on which it is due.',
  takes: { title, day: { type: 'string', format: 'date', description: 'when it is due', optional: true } },
  sentence({ title, day }) {
    const on = day ? forDay(day) : { ar: 'بلا يوم', en: 'without a day' };
    return { ar: `أضف مهمة ${on.ar}: ${title}`, en: `Add a task ${on.en}: ${title}` };
  },
  async carryOut({ hands }, given) {
    const { title, day = '' } = given;
    const { task } = await hands.change<{ task: UserTask }>('POST', PATH, { title, date: day });
    return {
      result: { ar: `أضفت إلى مهامك: ${withDay(task).ar}.`, en: `I added to your tasks: ${withDay(task).en}.` },
      receipts: [{ deed: 'task_add', id: task.id, name: title, given }],
    };
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
};

export const finishTask: Deed<{ title: string }> = {
  name: 'task_done',
  about: 'Marks a task as done.',
  takes: { title: { ...title, description: 'the title of the open task' } },
  sentence: ({ title }) => ({ ar: `أنجزت مهمة ${title}`, en: `I finished the task ${title}` }),
  async carryOut({ hands }, { title }) {
    const open = openOnes((await hands.read<{ tasks: UserTask[] }>(PATH)).tasks);
    // Of two with the same title the earlier one.
    const task = open.find((one) => isSame(one.title, title));
    if (!task) return notFound(title, open);
    await hands.change('PATCH', `${PATH}/${task.id}`, { done: true, doneAt: utcDay() });
    return {
      result: { ar: `أحسنت! أنجزت: ${withDay(task).ar}.`, en: `Well done! Finished: ${withDay(task).en}.` },
      receipts: [{ deed: 'task_done', id: task.id, name: task.title, given: { title: task.title } }],
    };
  },
  takeBack: (hands, { id }: Receipt) => hands.change('PATCH', `${PATH}/${id}`, { done: false, doneAt: null }),
};

export const readTasks: Deed<Record<never, never>> = {
  name: 'tasks_open',
  about: 'Tells which tasks are open.',
  takes: {},
  sentence: () => ({ ar: 'ما مهامي؟', en: 'What are my tasks?' }),
  async carryOut({ hands }) {
    const open = openOnes((await hands.read<{ tasks: UserTask[] }>(PATH)).tasks);
    if (!open.length) return { result: { ar: 'لا مهام مفتوحة عندك.', en: 'You have no open tasks.' } };
    const more = open.length - MOST_TOLD;
    const texts = inBoth((lang) => listed(open.slice(0, MOST_TOLD).map((task) => withDay(task)[lang])));
    return {
      result: {
        ar: `مهامك:${texts.ar}${more > 0 ? `\nو${more} غيرها في غرفة المهام.` : ''}`,
        en: `Your tasks:${texts.en}${more > 0 ? `\nand ${more} more in the room “Tasks”.` : ''}`,
      },
    };
  },
  forGuest: () => onThePhone,
};

/** What a guest has written down is nowhere else. */
export const onThePhone: Told = {
  words: {
    ar: 'مهامك ومواعيدك محفوظة على هاتفك وحده، وتجدها في التطبيق. سجّل الدخول، فأقرأها لك.',
    en: 'Your tasks and appointments are on your phone alone, and you find them in the app. Sign in, and I read them to you.',
  },
};

const MOST_TOLD = 10;
const MOST_OFFERED = 3;

/** By the day on which they are due; those without one come last. */
function openOnes(tasks: UserTask[]): UserTask[] {
  const open = tasks.filter(({ done }) => !done);
  return open.sort((one, other) => (one.date || 'z').localeCompare(other.date || 'z'));
}

function notFound(title: string, open: UserTask[]): Told {
  const like = open.filter((task) => anySpelling(title).test(task.title) || anySpelling(task.title).test(title));
  return {
    words: like.length
      ? { ar: 'أي مهمة أنجزت؟', en: 'Which task did you finish?' }
      : { ar: `لا مهمة مفتوحة عندك باسم «${title}».`, en: `You have no open task “${title}”.` },
    offers: like.slice(0, MOST_OFFERED).map(({ title }) => offerOf(wish(finishTask, { title }))),
  };
}

function withDay({ title, date }: Pick<UserTask, 'title' | 'date'>): Texts {
  const on = date ? dayInWords(date, ammanDay()) : undefined;
  return { ar: on ? `${title} (${on.ar})` : title, en: on ? `${title} (${on.en})` : title };
}

/** «لليوم», «لغداً الاثنين», «ليوم الأحد 10/1». */
function forDay(day: string): Texts {
  const { ar, en } = dayInWords(day, ammanDay());
  const isNear = day <= dayAfter(ammanDay(), 1);
  return { ar: isNear ? `ل${ar}`.replace('لال', 'لل') : `ليوم ${ar}`, en: `for ${en}` };
}

const TASK = 'task|to(?: ?- ?| )?do';
const ADD = new RegExp(
  `(?:${PUT.source}|بدي|(?:i )?(?:need|want)) (?:(?:ال)?مهمه(?: جديده)?|(?:an? )?(?:new )?(?:${TASK})(?: for me)?)|(?:مهمه(?: جديده)?|(?:new )?(?:${TASK}))(?= (?:[^:]{1,30} )?:)|(?:مهمه جديده|new (?:${TASK}))(?= (?:for|on|ل\\S+|يوم|بكر[اه]|اليوم) )`,
);
const ON_TASKS =
  /(?:علي |الي |في |ع ?)?(?:ال|عال|بال|لل|ل|ب)?(?:قايمه )?(?:ال)?(?:مهامي|مهام)|(?:on|to|in|as|with) (?:my |the |an? )?(?:(?<day>today|tomorrow|\p{L}+day)['’]s )?(?:tasks?|to(?: ?- ?| )?dos?)(?: list)?/u;
/** «… سجلها بالمهام», "… so note it as a task". */
const NOTE_IT = new RegExp(
  `(?:(?:,|[.]|so|and|please) )*(?:${PUT.source}) (?:(?:it|that|this) )?(?:${ON_TASKS.source}|مهمه)`,
  'u',
);
const ASKS_FOR_ALL =
  /كم مهمه (?:عندي|باقي|ضايل)(?: علي)?|(?:شو|ايش|ماذا) (?:اللي )?(?:ضايل|باقي|بقي) علي من (?:ال)?مهام|(?:list|read|tell me) my tasks|(?:ما(?: هي)?|شو|ايش|وش)(?: هي)? (?:ال)?مهام(?:ي|نا)?|(?:شو|ايش|ماذا|وش) (?:ضايل|باقي|بقي|ظايل|ضل) (?:علي|عليي)(?: (?:اعمل|اعمله|شغل))?|(?:شو|ايش) علي اعمل|(?:ارني |اعرض |ورجيني )?(?:مهامي|قائمه المهام)|what are my(?: open)? (?:tasks|to-?dos)|what(?: is|'s|s) (?:left to do|on my to-?do list)|what do i (?:still )?(?:have|need) to do|(?:show (?:me )?)?my (?:tasks|to-?do list)/;
const FINISHED_TASK =
  /(?:انجزت|خلصت|انهيت|كملت|سلمت)(?: من)? (?:ال)?مهمه|i(?:'ve| have)?(?: just)? (?:finished|done|did|completed) (?:the|my) task/;
const FINISHED =
  /(?:خلص )?(?:انجز|خلص|انهي|كمل|سلم|عمل|قدم)(?:ت|نا)(?: من)?|(?:i(?:'ve| have|'m| am)?(?: just| already)? )?(?:(?:finished|completed)(?: to| with)?|done (?:with|:)|did|submitted|handed in)/;
/** Who only says that something has to be done is asked. */
const HAS_TO = /(?:انا )?(?:لازم|ضروري)|(?:i|we) (?:need|have|ve got|'ve got|must|gotta)(?: to)?/;
const HAS_TO_BE = /(?:has|have|needs|need) to be|must be|is due|لازم (?:يكون|تكون|يتسلم|تتسلم|يخلص|تخلص)/;
/** What leads from the day to the task: "for tomorrow to call mom". */
const LEADS = /(?:[:,]|اني|انه|ان|to|that)+/;
/** Titles that may be something else. */
const UNCLEAR = [
  // "Before Thursday" is not on Thursday.
  /(?:^| )(?:before|until|till|after|قبل|بعد|لحد|لغايه|حتي)$/,
  // Written in one with the word before: «الرابعلبكرا».
  /\p{L}{3}(?:لبكر[اه]|tomorrow)$/u,
  // No thing to do begins so: "the wrong list", «بدون ما تزعجني».
  /^(?:the|an?|it|this|that|these|in|on|with|without|from|is|was|هذا|هذه|هاي|هاد|بدون|من|مع|في|علي|عن|رقم|كانت?|صعبه)(?: |$)/,
  // A second order.
  / (?:و(?:ضيف|اضف|سجل|ذكر|احذف|الغ|اشطب|امسح)\S*|(?:and|then) (?:add|remind|delete|note|set|cancel)) /,
];

export function readTask(words: Word[], context: Context): Meaning | undefined {
  const sentence = trimmed(words, /^[,.?!]$/);
  if (isAll(sentence, ASKS_FOR_ALL)) return { wishes: [wish(readTasks, {})] };
  const finished = saidIn(after(sentence, FINISHED_TASK) ?? []);
  if (finished) return { wishes: [wish(finishTask, { title: finished })] };
  const following = after(sentence, ADD) ?? putOnTasks(sentence);
  if (following) return newTask(following, context);
  const noted = find(sentence, NOTE_IT);
  if (noted?.before.length && !noted.after.length && !find(noted.before, DENIED))
    return newTask(after(noted.before, HAS_TO) ?? noted.before, context);
  if (context.before?.open?.deed === addTask.name) return named(sentence, context.before.open.given, context);
  return corrected(sentence, context) ?? (isAsking(words) ? undefined : toldAsDone(sentence, context));
}

/** «حطلي بالمهام تصليح الحنفية», "put the passport on my to-do list". */
function putOnTasks(sentence: Word[]): Word[] | undefined {
  const place = find(after(sentence, PUT) ?? [], ON_TASKS);
  const day = place?.parts.day;
  return place && [...place.before, ...(day ? wordsOf(day) : []), ...place.after];
}

const MOVES =
  /(?:(?:لا|no|actually)(?: ,)? )?(?:خليها|خليه|انقلها|اجلها|غيرها|(?:make|move|change|put) it)(?: to| on| ل| الي)?/;

/** «لا، خليها السبت» after a task was added. */
function corrected(sentence: Word[], context: Context): Meaning | undefined {
  const [last, ...more] = context.done.filter(({ deed }) => deed === addTask.name);
  const following = after(sentence, MOVES) ?? after(sentence, CORRECTS);
  if (!last || more.length || !following) return undefined;
  const { days, times, part, rhythm, isUnclear, rest } = whenIn(following, context);
  if (!days.length || times.length || part || rhythm || rest.some(saidIn)) return undefined;
  const wishes = days.map((day) => wish(addTask, { ...(last.given as NewTask), day }));
  return wishes.length > 1 || isUnclear ? { wishes, asks: WHICH_DAY } : { wishes, takesBack: [last] };
}

function newTask(said: Word[], context: Context): Meaning {
  // Behind a colon each word is the user's own.
  const colon = find(said, /:/);
  if (!colon?.before.length) return taskIn(colon?.after ?? said, context);
  const title = saidIn(colon.after);
  const { days, times, part, rhythm, isUnclear, rest } = whenIn(colon.before, context);
  if (isAll(colon.before, /بلا يوم|without a day/)) return { wishes: [wish(addTask, { title })] };
  const isClear =
    days.length === 1 &&
    days.every((day) => day >= context.today) &&
    !times.length &&
    !part &&
    !rhythm &&
    !isUnclear &&
    !rest.some(saidIn);
  const wishes = days.map((day) => wish(addTask, { title, day }));
  return isClear && title ? { wishes } : { wishes, asks: WHICH_DAY };
}

/** A task with its day somewhere in the sentence. */
function taskIn(said: Word[], context: Context): Meaning {
  const { days, times, part, rhythm, isUnclear, rest } = whenIn(said, context);
  const pieces = rest.map((piece) => saidIn(after(piece, LEADS) ?? piece)).filter(Boolean);
  const title = pieces.join(' ').replace(/ (?:by|on|for|due)$/i, '');
  if (!title) return { wishes: [], asks: WHAT_TASK, open: { deed: addTask.name, given: { day: days[0] } } };
  const wishes = (days.length ? days : [undefined]).map((day) => wish(addTask, { title, ...(day && { day }) }));
  if (times.length) {
    const [day = context.today] = days;
    const reminders = times.map((time) => wish(remindOnce, { what: title, day, time }));
    return {
      wishes: [...reminders, ...wishes],
      asks: { ar: 'أذكّرك بها، أم أضعها في مهامك؟', en: 'Shall I remind you, or put it on your tasks?' },
    };
  }
  const isPast = days.some((day) => day < context.today);
  const isDayClear = wishes.length === 1 && !part && !rhythm && !isUnclear && !isPast;
  const isTitleClear = pieces.length === 1 && !UNCLEAR.some((pattern) => pattern.test(plainOf(wordsOf(title))));
  if (isDayClear && isTitleClear) return { wishes };
  return { wishes: isPast ? [] : wishes, asks: isTitleClear ? WHICH_DAY : THIS_TASK };
}

const WHICH_DAY: Texts = { ar: 'لأي يوم بالضبط؟', en: 'For which day exactly?' };
const THIS_TASK: Texts = { ar: 'أهذه هي المهمة؟', en: 'Is this the task?' };
const WHAT_TASK: Texts = { ar: 'ما المهمة؟', en: 'What is the task?' };
const ON_YOUR_TASKS: Texts = { ar: 'أضعها في مهامك؟', en: 'Shall I put it on your tasks?' };

/** What follows the question for the task. It may also be something else altogether. */
function named(sentence: Word[], given: object, context: Context): Meaning | undefined {
  const wishes = taskIn(sentence, context).wishes.filter(({ deed }) => deed.name === addTask.name);
  return wishes.length
    ? { wishes: wishes.map((asked) => wish(addTask, { ...given, ...(asked.given as NewTask) })), asks: ON_YOUR_TASKS }
    : undefined;
}

/** «سلمت تقرير المختبر» finishes a task only where there is this one. */
function toldAsDone(sentence: Word[], { tasks }: Context): Meaning | undefined {
  if (find(sentence, DENIED) || find(sentence, UNREAL) || find(sentence, TO_COME)) return undefined;
  const told = after(sentence, NOW_AT_LAST) ?? after(sentence, /انا/) ?? sentence;
  const done = finishedIn(told);
  const what = done && saidIn(thingIn(done));
  const task = what && tasks.find((title) => isSame(title, what));
  if (task) return { wishes: [wish(finishTask, { title: task })] };
  const like = done || after(told, I_DID) ? tasks.filter((title) => isTold(title, told)) : [];
  return like.length ? { wishes: like.map((title) => wish(finishTask, { title })), asks: TICK_OFF } : undefined;
}

const TICK_OFF: Texts = { ar: 'أحسنت! أشطبها من مهامك؟', en: 'Well done! Shall I tick it off?' };

/** What is said to be finished, or is to be ticked off. */
function finishedIn(told: Word[]): Word[] | undefined {
  const finished = after(told, FINISHED);
  if (finished) return finished;
  const ticked = after(told, TICK);
  const thing = after(ticked ?? told, /(?:ال)?مهمه|(?:the |my )?task(?: of)?/) ?? ticked ?? told;
  const end = find(thing, IS_DONE) ?? (ticked && find(thing, FROM_TASKS));
  return end?.after.length === 0 ? end.before : ticked && thing;
}

/** "Call the bank" by who called or has spoken to the bank: what is done with it is said in many ways. */
function isTold(title: string, told: Word[]): boolean {
  const [, ...thing] = wordsOf(title).filter(({ plain }) => !SMALL.test(plain));
  return thing.length > 0 && thing.every(({ said }) => told.some((word) => isSame(withoutLead(word.said), said)));
}

/** «بالمدرسة» is the school. */
function withoutLead(said: string): string {
  return said.replace(/^[بل](?=ال)/, '');
}

function thingIn(words: Word[]): Word[] {
  const thing = after(words, /the|my/) ?? words;
  const end = find(thing, NOW_AT_LAST);
  return end?.after.length === 0 ? end.before : thing;
}

/** Not done yet. */
const TO_COME = /will|would|should|must|need|want|can|could|going|have to|\S+['’](?:ll|d)|رح|راح|بدي|لازم|ناوي/;
const SMALL = /^(?:the|an?|my|to|of|for|with|and|في|من|علي|عن|مع|الي)$/;
const NOW_AT_LAST = /اليوم|اخيرا|خلص|هلا|today|finally|at last|just now/;
const I_DID = /\p{L}{2,}ت|(?:i|we|i've|we've)(?: have| just| already)*/u;
const IS_DONE =
  /(?:ان(?:ه|ها|و) )?(?:تمت?|خلصت?(?:ها?)?|انتهت|جاهزه?|ك?منجزه?|انجزت)|(?:as |is |are |it's )?(?:all )?(?:done|finished|completed?)/;
const FROM_TASKS =
  /(?:من|عن) (?:ال)?(?:مهام|مهامي|قايمه المهام)|(?:from|off|on) (?:my |the )?(?:tasks|to ?-? ?do list|task list)/;

/** What somebody only tells may be a task. This reads last, where the sentence asks for nothing else. */
export function readTold(words: Word[], context: Context): Meaning | undefined {
  const sentence = trimmed(words, /^[,.?!]$/);
  if (isAsking(words)) return undefined;
  return toldAsDue(sentence, context) ?? finishedInOtherWords(sentence, context);
}

/** A task that shares no word with what is finished is not offered. In another language it may still be the one. */
function finishedInOtherWords(sentence: Word[], { tasks }: Context): Meaning | undefined {
  const finished = finishedIn(sentence)?.filter(({ plain }) => !SMALL.test(plain));
  if (find(sentence, DENIED) || find(sentence, UNREAL) || after(sentence, MADE) || !finished?.length) return undefined;
  const isAny = find(sentence, /(?:ال)?مهام(?:ي|نا)?|tasks|everything/);
  const meant = tasks.filter((title) => isAny || finished.some(({ said }) => isKindOf(title, withoutLead(said))));
  const wishes = meant.slice(0, MOST_OFFERED).map((title) => wish(finishTask, { title }));
  if (wishes.length) return { wishes, asks: { ar: 'هل هي من مهامك؟', en: 'Is it one of your tasks?' } };
  return tasks.some((title) => languageOf(title) !== languageOf(plainOf(sentence)))
    ? { wishes: [wish(readTasks, {})], asks: { ar: 'أي مهمة أنجزت؟', en: 'Which task did you finish?' } }
    : undefined;
}

/** «عملت قهوة», "I did the dishes" speak of no task. */
const MADE = /(?:عمل|قدم)(?:ت|نا)|(?:i )?did/;

function toldAsDue(sentence: Word[], context: Context): Meaning | undefined {
  const has = find(sentence, HAS_TO);
  const following = has ? [...has.before, ...has.after] : find(sentence, HAS_TO_BE) && sentence;
  if (!following || !whenIn(following, context).days.length) return undefined;
  const { wishes } = taskIn(following, context);
  return wishes.length ? { wishes, asks: ON_YOUR_TASKS } : undefined;
}
