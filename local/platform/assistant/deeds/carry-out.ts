import { Refusal } from '../../refusal';
import type { Answer } from '../answer';
import type { Question } from '../question';
import { answering, type Receipt, type Texts, type Told } from '../told';
import { type Asking, type Meaning, offerOf, type Wish } from './deed';
import type { Hands } from './hands';
import { deeds } from './table';
import { TAKEN_BACK } from './take-back';
import { understand, understandWhole, wishesBefore } from './understand';

/** What the message asks for, where it is understood. */
export function answerByDeed(question: Question, isAlone = true): Answer | undefined {
  const meaning = isAlone ? understand(question) : understandWhole(question);
  return meaning && answering(question, () => carryOut(question, meaning));
}

/** What was understood becomes done, offered or asked. */
export async function carryOut(question: Question, meaning: Meaning, isPartDone = false): Promise<Told> {
  const { wishes, asks, tell, takesBack = [] } = meaning;
  const { lang, hands, isGuest, history } = question;
  const [first] = wishes;
  if (asks) return first && !hands && !isGuest ? inTheChat(first) : { words: asks, offers: wishes.map(offerOf) };
  if (tell) return tell(question);
  const earlier = history.flatMap(({ reply }) => reply?.receipts ?? []);
  const all: Told[] = [];
  for (const wish of wishes) {
    if (hands) all.push(await tried(wish, { hands, lang, earlier }, isPartDone || all.length > 0));
    else all.push(isGuest ? withoutAccount(wish, question) : inTheChat(wish));
  }
  // A correction that was refused changes nothing.
  if (hands && all.every(({ receipts }) => receipts?.length)) {
    for (const receipt of takesBack) all.push(await takenBack(receipt, hands, wishes.length > 0));
  }
  return {
    result: joined(all.map(({ result }) => result)),
    words: joined(all.map(({ words }) => words)),
    offers: all.flatMap(({ offers = [] }) => offers),
    receipts: all.flatMap(({ receipts = [] }) => receipts),
    more: Object.assign({}, ...all.map(({ more }) => more)),
  };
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

function withoutAccount(wish: Wish, question: Question): Told {
  const { deed, given } = wish;
  const keep = { ar: 'سجّل الدخول، فأحفظها لك.', en: 'Sign in, and I keep it.' };
  const answer = {
    ar: 'لا أحفظ شيئاً بلا حساب. سجّل الدخول، فأجيبك من سجلاتك.',
    en: 'Without an account I keep nothing. Sign in, and I answer from your records.',
  };
  const told = deed.forGuest?.(given as never, wishesBefore(question)) ?? { words: deed.takeBack ? keep : answer };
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

function joined(texts: (Texts | undefined)[]): Texts | undefined {
  const said = texts.filter((text) => text !== undefined);
  return said.length ? { ar: said.map(({ ar }) => ar).join('\n'), en: said.map(({ en }) => en).join('\n') } : undefined;
}
