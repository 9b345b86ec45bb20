import { Refusal } from '../../refusal';
import type { Answer } from '../answer';
import type { Question } from '../question';
import { answering, type Receipt, type Texts, type Told } from '../told';
import { type Asking, type Meaning, offerOf, type Wish } from './deed';
import type { Hands } from './hands';
import { SIGN_IN } from './shopping';
import { deeds } from './table';
import { NOTHING_NOTED, TAKEN_BACK } from './take-back';
import { understand, understandWhole, wishesBefore, withoutThese } from './understand';
import { inARow } from './wording';

/** What the message asks for, where it is understood. */
export function answerByDeed(question: Question, isAlone = true): Answer | undefined {
  const meaning = isAlone ? understand(question) : understandWhole(question);
  return meaning && answering(question, () => carryOut(question, meaning));
}

/** What was understood becomes done, offered or asked. */
export async function carryOut(question: Question, meaning: Meaning, isPartDone = false): Promise<Told> {
  const all: Told[] = [];
  for (const one of [meaning, ...(meaning.more ?? [])]) {
    const isBegun = isPartDone || all.some(({ receipts }) => receipts?.length);
    all.push(await carryOutOne(question, one, isBegun));
  }
  return together(all);
}

async function carryOutOne(question: Question, meaning: Meaning, isPartDone: boolean): Promise<Told> {
  const { asks, tell, takesBack = [] } = meaning;
  const { lang, hands, isGuest, history } = question;
  // Of a guest only the list in the conversation is known, and gets shorter.
  const wishes = isGuest && !meaning.wishes.length ? withoutThese(takesBack) : meaning.wishes;
  const [first] = wishes;
  if (asks) return first && !hands && !isGuest ? inTheChat(first) : { words: asks, offers: wishes.map(offerOf) };
  if (tell) return tell(question);
  if (isGuest && !first) return { words: NOTHING_NOTED.asks };
  const earlier = history.flatMap(({ reply }) => reply?.receipts ?? []);
  const replaces = [...takesBack, ...wishes.flatMap(({ replaces = [] }) => replaces)];
  const all: Told[] = [];
  for (const wish of wishes) {
    if (hands) all.push(await tried(wish, { hands, lang, earlier, replaces }, isPartDone || all.length > 0));
    else all.push(isGuest ? withoutAccount(wish, question, replaces) : inTheChat(wish));
  }
  // A correction that was refused changes nothing.
  if (hands && all.every(({ receipts }) => receipts?.length)) {
    for (const receipt of replaces) all.push(await takenBack(receipt, hands, wishes.length > 0));
  }
  return together(all);
}

function together(all: Told[]): Told {
  return {
    result: eachOnce(all.map(({ result }) => result)),
    words: eachOnce(all.map(({ words }) => words)),
    offers: all.flatMap(({ offers = [] }) => offers),
    receipts: all.flatMap(({ receipts = [] }) => receipts),
    more: Object.assign({}, ...all.map(({ more }) => more)),
  };
}

/** "Sign in, and I keep it" holds for all of them. */
function eachOnce(texts: (Texts | undefined)[]): Texts | undefined {
  const isFirst = (text: Texts | undefined, place: number) => texts.findIndex((one) => one?.en === text?.en) === place;
  return inARow(texts.filter(isFirst), '\n');
}

/** What a feature refuses is said. A turn that failed after its first deed would repeat it when the message comes again. */
async function tried({ deed, given }: Wish, asking: Asking, isPartDone: boolean): Promise<Told> {
  try {
    return await deed.carryOut(asking, given as never);
  } catch (error) {
    if (error instanceof Refusal) return { words: { ar: error.message, en: error.english } };
    if (!isPartDone) throw error;
    console.error(`The assistant failed at ${deed.name}:`, error);
    return { words: { ar: 'تعذّر الباقي.', en: 'The rest did not work.' } };
  }
}

async function takenBack(receipt: Receipt, hands: Hands, isReplaced: boolean): Promise<Told> {
  const { name } = receipt;
  try {
    await deeds.find((deed) => deed.name === receipt.deed)?.takeBack?.(hands, receipt);
  } catch (error) {
    // Its user may have deleted it already.
    const isGone = error instanceof Refusal && error.status === 404;
    if (!isGone) return { words: { ar: `بقي كما كان: ${name}.`, en: `This stays as it was: ${name}.` } };
  }
  if (isReplaced) return {};
  return {
    result: { ar: `ألغيتها: ${name}.`, en: `Taken back: ${name}.` },
    receipts: [{ ...receipt, deed: TAKEN_BACK }],
  };
}

function withoutAccount(wish: Wish, question: Question, replaces: Receipt[]): Told {
  const { deed, given } = wish;
  const answer = {
    ar: 'لا أحفظ شيئاً بلا حساب. سجّل الدخول، فأجيبك من سجلاتك.',
    en: 'Without an account I keep nothing. Sign in, and I answer from your records.',
  };
  const told =
    deed.forGuest?.(given as never, [...wishesBefore(question), ...withoutThese(replaces), wish]) ??
    (deed.takeBack ? { words: SIGN_IN, offers: [offerOf(wish)] } : { words: answer });
  // A guest's list lives in the conversation, and a task has none.
  return question.isTask && deed.takeBack && told.result ? inTheChat(wish) : told;
}

/** Nobody can answer an expert's question, and a step is no place for a record. */
export function inTheChat({ deed, given }: Wish): Told {
  const { ar, en } = deed.sentence(given as never);
  return {
    words: { ar: `هذا يُضبط في المحادثة. اكتب هناك: «${ar}»`, en: `This is set in the chat. Write there: “${en}”` },
  };
}
