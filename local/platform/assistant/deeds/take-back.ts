import { oneSpelling } from '../../../../src/util/spelling';
import { languageOf } from '../../language-of';
import type { Question } from '../question';
import type { Receipt, Texts, Told } from '../told';
import { type Context, type Deed, type Meaning, offerOf, wish } from './deed';
import type { Hands } from './hands';
import { after, find, isAll, isSame, plainOf, saidIn, trimmed, type Word, wordsOf } from './reading/words';
import { buy, takeOff } from './shopping';

/*
 * The last answer is taken back at a word. Anything older is removed only by a sentence that names it whole, which the
 * assistant offers.
 */

/** The receipt of what is no more. */
export const TAKEN_BACK = 'take_back';

type Kind = 'reminder' | 'task' | 'bill' | 'expense' | 'memory' | 'price';

interface Removed {
  kind: Kind;
  name: string;
}

interface Kept {
  id: string | number;
  name: string;
}

/** Where records of a kind lie, and how people speak of them. */
interface Place {
  deeds: string[];
  path: string;
  all: (hands: Hands) => Promise<Kept[]>;
  /** Where that is not a DELETE of its own. */
  end?: (hands: Hands, id: Kept['id']) => Promise<unknown>;
  /** What its whole sentence begins with. */
  sentence: Texts;
  /** How a request names the kind. */
  asked: RegExp;
  noun: Texts;
}

type Row = { id: string | number } & Record<string, string>;

const lying = (path: string, list: string, nameOf: (row: Row) => string | undefined) => ({
  path,
  all: async (hands: Hands) => {
    const { [list]: rows = [] } = await hands.read<Record<string, Row[]>>(path);
    return rows.map((row) => ({ id: row.id, name: nameOf(row) ?? '' }));
  },
});

const places: Record<Kind, Place> = {
  reminder: {
    deeds: ['remind_once', 'remind_daily'],
    ...lying('/api/automations', 'automations', ({ note }) => note),
    sentence: { ar: 'احذف التذكير', en: 'Delete the reminder' },
    noun: { ar: 'تذكير', en: 'reminder' },
    asked: /(?:ه?ال)?(?:تذكير|تذكيرات|موعد|مواعيد)|(?:the |my )?(?:reminder|appointment|meeting)s?/,
  },
  task: {
    deeds: ['task_add'],
    ...lying('/api/vorla/user-tasks', 'tasks', ({ title }) => title),
    sentence: { ar: 'احذف المهمة', en: 'Delete the task' },
    noun: { ar: 'مهمة', en: 'task' },
    asked: /(?:ه?ال)?(?:مهمه|مهام)|مهامي|(?:the |my )?tasks?/,
  },
  bill: {
    deeds: ['bill_add'],
    ...lying('/api/vorla/household-bills', 'bills', ({ name }) => name),
    sentence: { ar: 'احذف الفاتورة', en: 'Delete the bill' },
    noun: { ar: 'فاتورة', en: 'bill' },
    asked: /(?:ه?ال)?(?:فاتوره|فواتير)|(?:the |my )?bills?/,
  },
  expense: {
    deeds: ['expense_add'],
    ...lying('/api/vorla/household-budget', 'expenses', ({ note, category }) => note || category),
    path: '/api/vorla/household-budget/expenses',
    sentence: { ar: 'احذف المصروف', en: 'Delete the expense' },
    noun: { ar: 'مصروف', en: 'expense' },
    asked: /(?:ه?ال)?(?:مصروف|مصاريف)|(?:the |my )?expenses?/,
  },
  memory: {
    deeds: ['remember'],
    ...lying('/api/memory/items', 'items', ({ text }) => text),
    sentence: { ar: 'احذف من الذاكرة', en: 'Delete from memory' },
    noun: { ar: 'ذكرى', en: 'memory' },
    asked: /من (?:ال)?ذاكر(?:ه|تك)|from (?:your )?memory/,
  },
  price: {
    deeds: ['price_note'],
    ...lying('/api/vorla/market-prices', 'prices', ({ name }) => name),
    end: (hands, id) => hands.change('POST', '/api/vorla/market-prices', { action: 'delete', id }),
    sentence: { ar: 'احذف السعر', en: 'Delete the price' },
    noun: { ar: 'سعر', en: 'price' },
    asked: /(?:ه?ال)?(?:سعر|اسعار)|(?:the |my )?prices?/,
  },
};
const kinds = Object.keys(places) as Kind[];

export const remove: Deed<Removed> = {
  name: 'remove',
  about: 'Removes a record by its name.',
  takes: {
    kind: { type: 'string', enum: kinds, description: 'what it is' },
    name: { type: 'string', description: 'its name, as it is kept' },
  },
  removes: true,
  sentence({ kind, name }) {
    const { ar, en } = places[kind].sentence;
    return { ar: `${ar}: ${name}`, en: `${en}: ${name}` };
  },
  async carryOut({ hands }, { kind, name }) {
    const { path, all, end } = places[kind];
    const found = (await all(hands)).filter((kept) => isSame(kept.name, name));
    const [record] = found;
    if (!record) return none(kind, name);
    if (found.length > 1)
      return {
        words: {
          ar: `«${name}» مكتوبة ${found.length} مرات، فاحذف ما تريده من مكانها في التطبيق.`,
          en: `“${name}” is there ${found.length} times. Delete the one you mean where it stands in the app.`,
        },
      };
    await (end ? end(hands, record.id) : hands.change('DELETE', `${path}/${record.id}`));
    return {
      result: { ar: `حذفتها: ${record.name}.`, en: `Deleted: ${record.name}.` },
      receipts: [{ deed: TAKEN_BACK, ...record, given: {} }],
    };
  },
  forGuest: () => ON_THE_PHONE,
};

/** Without an account nothing is kept anywhere else. */
const ON_THE_PHONE: Told = {
  words: {
    ar: 'سجلاتك على هاتفك وحده، فاحذفها من مكانها في التطبيق.',
    en: 'Your records are on your phone alone. Delete them where they stand in the app.',
  },
};

const STOP = /^[,.:?!]$/;
const NO = '(?:(?:لا|خلص|طيب|no|ay no|oops|actually|ok|sorry)(?: ,)? )*';
const REMOVE =
  "(?:الغ|امسح|احذف|شيل|اشطب|كنسل|تراجع|انسي?|رجع)(?:ي|ي?لي)?(?: عن)?|delete|remove|cancel|erase|scratch|scrap|undo|revert|drop|forget|take back|get rid of|(?:بطلت|ما عاد|مش) (?:بدي|بدنا)|i (?:don['’]?t|do not|no longer) (?:want|need)";
/** The last thing that was done, whatever it was. */
const LAST =
  '(?:اخر (?:شي|اشي|شغله|وحده|واحد|امر|اضافه)|هاي|هاد|هاذا|هذا|هذه|هالشي|هالشغله|الموضوع|ا?ياها?|اللي|الي|يلي|it|that|this|them|those|the last (?:one|thing)|what|whatever)';
/** «… اللي عملته هسا», "… you just did". */
const JUST_DONE =
  "(?: (?:(?:اللي|الي|يلي) )?(?:ب?عملت\\S*|سجلت\\S*|ضفت\\S*|اضفت\\S*|حطيت\\S*|كتبت\\S*|(?:you|i)(?: have|['’]ve)?(?: just)? (?:did|done|added|noted|set|made|wrote|put|recorded|logged|saved)(?: down)?))?(?: (?:هسا|هلا|هلق|الان|هسه|قبل شوي\\S*|now|just now|a (?:moment|minute) ago))?";
const TAKE_IT_BACK = new RegExp(
  `${NO}(?:(?:${REMOVE})(?:ها|ه|هم| ${LAST})${JUST_DONE}|take (?:it|that|this) back|(?:i )?changed my mind|غيرت رايي)(?: any ?more)?`,
);
const DELETE = new RegExp(`${NO}(?:${REMOVE})`);
/** Around the kind this means the one of the last answer: "that last …", «… اللي سجلته قبل شوي». */
const JUST_SET = new RegExp(
  `^(?: (?:that|this|the|last|new|اخر|هذا|هاد|هاي|,))*${JUST_DONE}(?: (?:${REMOVE})(?:ها|ه| it))?$`,
);
const MANY = /s$|تذكيرات|مواعيد|مهام|فواتير|مصاريف/;
/** Around the kind this names none of them. */
const ABOUT = /(?:(?:كل|جميع|اخر|all|(?:the )?last|about|of|for|to|تبعت?|عن|[:,]) ?)+/;

export function readTakeBack(words: Word[], context: Context): Meaning | undefined {
  const sentence = trimmed(words, STOP);
  const removed = removedBy(sentence);
  if (removed) return { wishes: [wish(remove, removed)] };
  if (isAll(sentence, TAKE_IT_BACK) || isAll(sentence, DELETE)) return takeBack(context);
  return named(sentence, context) ?? explained(sentence, context);
}

function removedBy(sentence: Word[]): Removed | undefined {
  const colon = find(sentence, /:/);
  const isBefore = (text: string) => colon && oneSpelling(text) === plainOf(colon.before);
  const kind = kinds.find((kind) => Object.values(places[kind].sentence).some(isBefore));
  return colon && kind && { kind, name: saidIn(colon.after) };
}

function takeBack({ done, lastDone, before }: Context): Meaning {
  const [offered, ...others] = before?.asks ? before.wishes : [];
  if (offered?.deed.removes && !others.length) return { wishes: [offered] };
  const standing = done.filter(isStanding);
  if (standing.length) return { wishes: [], takesBack: standing.toReversed() };
  if (done.length) return { wishes: [], asks: { ar: 'أُلغيت كلها.', en: 'All of it is taken back already.' } };
  if (before?.asks) return NOTHING_NOTED;
  return {
    wishes: removalsOf(lastDone),
    asks: { ar: 'ماذا أحذف بالضبط؟', en: 'What exactly shall I delete?' },
  };
}

const NOTHING_NOTED: Meaning = {
  wishes: [],
  asks: { ar: 'تمام، لم أسجّل شيئاً.', en: 'All right, I noted nothing.' },
};

/** «امسح الشاورما» after two expenses, and «الغي تذكير الدوا» at any time. */
function named(sentence: Word[], { done, lastDone }: Context): Meaning | undefined {
  const rest = after(sentence, DELETE);
  if (!rest?.length) return undefined;
  const last = done.filter((receipt) => isStanding(receipt) && isSame(receipt.name, saidIn(rest)));
  if (last.length === 1) return { wishes: [], takesBack: last };
  for (const kind of kinds) {
    const found = find(rest, places[kind].asked);
    if (!found) continue;
    const said = [...found.before, ...found.after];
    const ofKind = done.filter((receipt) => isStanding(receipt) && places[kind].deeds.includes(receipt.deed));
    if (
      ofKind.length === 1 &&
      !MANY.test(plainOf(found.found)) &&
      JUST_SET.test(said.map(({ plain }) => ` ${plain}`).join(''))
    )
      return { wishes: [], takesBack: ofKind };
    if (found.before.length && found.after.length) continue;
    const name = saidIn(after(said, ABOUT) ?? said);
    return { wishes: [], tell: (question) => choice(question, kind, name) };
  }
  const named = lastDone.filter(({ name }) => isSame(name, saidIn(rest.slice(0, wordsOf(name).length))));
  return named.length
    ? { wishes: removalsOf(named), asks: { ar: 'أحذف هذه؟', en: 'Shall I delete this?' } }
    : undefined;
}

/** "No, delete it, I found one in the fridge": who says more may want more. */
function explained(sentence: Word[], { done, before }: Context): Meaning | undefined {
  if (before?.asks && after(sentence, TAKE_IT_BACK)) return NOTHING_NOTED;
  const wishes = after(sentence, TAKE_IT_BACK) ? removalsOf(done) : [];
  return wishes.length ? { wishes, asks: { ar: 'أحذفها؟', en: 'Shall I delete it?' } } : undefined;
}

async function choice({ hands }: Question, kind: Kind, name: string): Promise<Told> {
  if (!hands) return ON_THE_PHONE;
  const all = await places[kind].all(hands);
  const sought = oneSpelling(name).replace(/^(?:ال|my |the )/, '');
  const named = all.filter((kept) => oneSpelling(kept.name).includes(sought));
  // What is written in another language can't be compared.
  const fitting = named.length ? named : all.filter((kept) => languageOf(kept.name) !== languageOf(name));
  if (!fitting.length) return none(kind, name);
  return {
    words: { ar: 'أحذف هذا؟', en: 'Shall I delete this?' },
    offers: fitting.slice(0, MOST_OFFERED).map(({ name }) => offerOf(wish(remove, { kind, name }))),
  };
}

function none(kind: Kind, name: string): Told {
  const { ar, en } = places[kind].noun;
  return {
    words: name
      ? { ar: `لا ${ar} عندك باسم «${name}».`, en: `You have no ${en} “${name}”.` }
      : { ar: `لا ${ar} عندك.`, en: `You have no ${en}.` },
  };
}

const MOST_OFFERED = 3;

export function removalsOf(receipts: Receipt[]) {
  return receipts.flatMap(({ deed, name }) => {
    if (deed === buy.name) return [wish(takeOff, { items: [{ name }] })];
    const kind = kinds.find((kind) => places[kind].deeds.includes(deed));
    return kind ? [wish(remove, { kind, name })] : [];
  });
}

function isStanding({ deed }: Receipt): boolean {
  return deed !== TAKEN_BACK;
}
