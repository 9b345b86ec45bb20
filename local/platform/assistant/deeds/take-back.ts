import { oneSpelling } from '../../../../src/util/spelling';
import { languageOf } from '../../language-of';
import type { Question } from '../question';
import type { Receipt, Texts, Told } from '../told';
import { type Deed, type Meaning, offerOf, type Wish, wish } from './deed';
import type { Hands } from './hands';
import { meantBy } from './reading/names';
import { find, isSame, plainOf, saidIn, type Word, wordsOf } from './reading/words';
import { buy, takeOff } from './shopping';
import { say } from './wording';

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
}

const lying = (path: string, list: string, nameOf: (row: Record<string, string>) => string | undefined) => ({
  path,
  async all(hands: Hands): Promise<Kept[]> {
    const { [list]: rows = [] } = await hands.read<Record<string, (Kept & Record<string, string>)[]>>(path);
    return rows.map((row) => ({ id: row.id, name: nameOf(row) ?? '' }));
  },
});

export const places: Record<Kind, Place> = {
  reminder: {
    deeds: ['remind_once', 'remind_daily'],
    ...lying('/api/automations', 'automations', ({ note }) => note),
    sentence: { ar: 'احذف التذكير', en: 'Delete the reminder' },
    asked: /(?:ه?ال)?(?:تذكير|تذكيرات|موعد|مواعيد)|(?:the |my )?(?:reminder|appointment|meeting)s?/,
  },
  task: {
    deeds: ['task_add'],
    ...lying('/api/vorla/user-tasks', 'tasks', ({ title }) => title),
    sentence: { ar: 'احذف المهمة', en: 'Delete the task' },
    asked: /(?:ه?ال)?(?:مهمه|مهام)|مهامي|(?:the |my )?tasks?/,
  },
  bill: {
    deeds: ['bill_add'],
    ...lying('/api/vorla/household-bills', 'bills', ({ name }) => name),
    sentence: { ar: 'احذف الفاتورة', en: 'Delete the bill' },
    asked: /(?:ه?ال)?(?:فاتوره|فواتير)|(?:the |my )?bills?/,
  },
  expense: {
    deeds: ['expense_add'],
    ...lying('/api/vorla/household-budget', 'expenses', ({ note, category }) => note || category),
    path: '/api/vorla/household-budget/expenses',
    sentence: { ar: 'احذف المصروف', en: 'Delete the expense' },
    asked: /(?:ه?ال)?(?:مصروف|مصاريف)|(?:the |my )?expenses?/,
  },
  memory: {
    deeds: ['remember'],
    ...lying('/api/memory/items', 'items', ({ text }) => text),
    sentence: { ar: 'احذف من الذاكرة', en: 'Delete from memory' },
    asked: /من (?:ال)?ذاكر(?:ه|تك)|from (?:your )?memory/,
  },
  price: {
    deeds: ['price_note'],
    ...lying('/api/vorla/market-prices', 'prices', ({ name }) => name),
    end: (hands, id) => hands.change('POST', '/api/vorla/market-prices', { action: 'delete', id }),
    sentence: { ar: 'احذف السعر', en: 'Delete the price' },
    asked: /(?:ه?ال)?(?:سعر|اسعار)|(?:the |my )?prices?/,
  },
};
export const kinds = Object.keys(places) as Kind[];

export const remove: Deed<Removed> = {
  name: 'remove',
  about: 'Removes a record by its name.',
  takes: {
    kind: { type: 'string', enum: kinds, description: 'what it is' },
    name: { type: 'string', description: 'its name, as it is kept' },
  },
  removes: true,
  sentence: ({ kind, name }) => say('{begins}: {name}', '{begins}: {name}', { begins: places[kind].sentence, name }),
  async carryOut({ hands }, { kind, name }) {
    const { path, all, end } = places[kind];
    const found = (await all(hands)).filter((kept) => isSame(kept.name, name));
    const [record] = found;
    if (!record) return none(name);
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

export function removedBy(sentence: Word[]): Removed | undefined {
  const colon = find(sentence, /:/);
  const isBefore = (text: string) => colon && oneSpelling(text) === plainOf(colon.before);
  const kind = kinds.find((kind) => Object.values(places[kind].sentence).some(isBefore));
  return colon && kind && { kind, name: saidIn(colon.after) };
}

export const NOTHING_NOTED: Meaning = {
  wishes: [],
  asks: { ar: 'تمام، لم أسجّل شيئاً.', en: 'All right, I noted nothing.' },
};

export async function choice({ hands }: Question, kind: Kind, name: string): Promise<Told> {
  if (!hands) return ON_THE_PHONE;
  const all = await places[kind].all(hands);
  const named = name ? meantBy(wordsOf(name), all, (kept) => kept.name) : all;
  // What is written in another language can't be compared.
  const fitting = named.length ? named : all.filter((kept) => languageOf(kept.name) !== languageOf(name));
  if (!fitting.length) return none(name);
  return {
    words: { ar: 'أحذف هذا؟', en: 'Shall I delete this?' },
    offers: fitting.slice(0, MOST_OFFERED).map(({ name }) => offerOf(wish(remove, { kind, name }))),
  };
}

function none(name: string): Told {
  return {
    words: name
      ? { ar: `لا أجد «${name}» عندك.`, en: `I find no “${name}” among your records.` }
      : { ar: 'لا أجد شيئاً كهذا عندك.', en: 'I find nothing like that among your records.' },
  };
}

const MOST_OFFERED = 3;

export function removalsOf(receipts: Receipt[]): Wish[] {
  return receipts.flatMap((receipt) => {
    const { deed, name } = receipt;
    if (deed === buy.name) return [{ ...wish(takeOff, { items: [{ name }] }), undoes: receipt }];
    const kind = kinds.find((kind) => places[kind].deeds.includes(deed));
    return kind ? [{ ...wish(remove, { kind, name }), undoes: receipt }] : [];
  });
}
