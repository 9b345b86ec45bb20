import type { ShoppingItem } from '../../../../src/platform/endpoints/household';
import type { Receipt, Texts, Told } from '../told';
import { type Asking, type Context, type Deed, type Meaning, offerOf, type Wish, wish } from './deed';
import type { Hands } from './hands';
import { aisleOf, beginsUsually, isKindOf, isSameThing, isUsualGood } from './reading/goods';
import { moneyIn } from './reading/money';
import { CORRECTS } from './reading/talk';
import { amountIn, LONGEST_NAME, type Thing, thingInWords, thingsIn, thingToSay } from './reading/things';
import { PUT, TICK } from './reading/verbs';
import { after, anyOf, find, isAll, plainOf, saidIn, trimmed, type Word, wordsOf } from './reading/words';

const PATH = '/api/vorla/household-shopping';

export const buy: Deed<{ items: Thing[] }> = {
  name: 'shopping_add',
  about: 'Puts things on the shopping list.',
  takes: {
    items: {
      type: 'array',
      description: 'the things to buy',
      entry: {
        name: { type: 'string', description: 'what it is, in the words of the user' },
        qty: { type: 'number', default: 1, description: 'how many' },
        unit: { type: 'string', description: 'such as kg, كيلو or box', optional: true },
      },
    },
  },
  sentence: ({ items }) => ({
    ar: `أضف ${items.map(thingToSay).join('، ')} إلى قائمة التسوق`,
    en: `Add ${items.map(thingToSay).join(', ')} to the shopping list`,
  }),
  async carryOut({ hands }, { items }) {
    const { added, known } = sorted(items, await toBuy(hands));
    return { result: told(added, known), receipts: await write(hands, added) };
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
  forGuest: ({ items }, earlier) => guestList([...earlier, wish(buy, { items })]),
};

/** Takes the place of what the last answer has written, which may be the same in another amount. */
export const buyInstead: typeof buy = {
  ...buy,
  carryOut: async ({ hands }, { items }) => ({ result: told(items, []), receipts: await write(hands, items) }),
};

async function write(hands: Hands, items: Thing[]): Promise<Receipt[]> {
  const receipts: Receipt[] = [];
  for (const given of items) {
    const { item } = await hands.change<{ item: ShoppingItem }>('POST', PATH, { ...given, bought: false });
    receipts.push({ deed: 'shopping_add', id: item.id, name: item.name, given: { items: [given] } });
  }
  return receipts;
}

/** What stands on the list, still to buy, isn't written there twice. */
function sorted(items: Thing[], listed: Thing[]): { added: Thing[]; known: Thing[] } {
  const added: Thing[] = [];
  const known: Thing[] = [];
  for (const item of items) {
    const same = [...listed, ...added].find(({ name }) => isSameThing(name, item.name));
    if (same) known.push(same);
    else added.push(item);
  }
  return { added, known };
}

function told(added: Thing[], known: Thing[]): Texts {
  const there = { ar: `على قائمتك من قبل: ${list(known).ar}.`, en: `Already on your list: ${list(known).en}.` };
  if (!added.length) return there;
  const done = { ar: `أضفت إلى قائمتك: ${list(added).ar}.`, en: `I added to your list: ${list(added).en}.` };
  return known.length ? { ar: `${done.ar} ${there.ar}`, en: `${done.en} ${there.en}` } : done;
}

const names = {
  type: 'array',
  description: 'the things, as the list names them',
  entry: { name: { type: 'string', description: 'what it is' } },
} as const;

interface Named {
  items: { name: string }[];
}

export const tick: Deed<Named> = {
  name: 'shopping_bought',
  about: 'Ticks things on the shopping list that were bought.',
  takes: { items: names },
  sentence: ({ items }) => ({
    ar: `اشتريت من القائمة: ${said(items, '، ')}`,
    en: `I bought from the list: ${said(items, ', ')}`,
  }),
  async carryOut(asking, given) {
    return await withListed(asking, given, tick, async ({ id }) => {
      await asking.hands.change('PATCH', `${PATH}/${id}`, { bought: true });
    });
  },
  takeBack: (hands, { id }) => hands.change('PATCH', `${PATH}/${id}`, { bought: false }),
  forGuest: ({ items }, earlier) => guestList([...earlier, wish(tick, { items })]),
};

export const takeOff: Deed<Named> = {
  name: 'shopping_remove',
  about: 'Takes things off the shopping list that are not to be bought.',
  takes: { items: names },
  removes: true,
  sentence: ({ items }) => ({
    ar: `شيل ${said(items, '، ')} من القائمة`,
    en: `Take ${said(items, ', ')} off the list`,
  }),
  async carryOut(asking, given) {
    return await withListed(asking, given, takeOff, async ({ id }) => {
      await asking.hands.change('DELETE', `${PATH}/${id}`);
    });
  },
  takeBack: (hands, { given }) => hands.change('POST', PATH, (given as Named).items[0]),
  forGuest: ({ items }, earlier) => guestList([...earlier, wish(takeOff, { items })]),
};

const EVERYTHING = /كل(?: شيء?| اشي)?|كلشي|كل الاغراض|(?:the )?everything|all of it|it all/;

/** «كل شي للعيد» is not all there is. */
function isEverything(name: string): boolean {
  return isAll(wordsOf(name), EVERYTHING);
}

const DONE = {
  shopping_bought: { ar: 'شطبت من قائمتك', en: 'Ticked on your list' },
  shopping_remove: { ar: 'شلت من قائمتك', en: 'Taken off your list' },
};

/** Does something with what the list calls so. What it only calls similarly is offered, and what it doesn't have is said. */
async function withListed(
  { hands }: Asking,
  { items }: Named,
  deed: typeof tick,
  change: (item: ShoppingItem) => Promise<void>,
): Promise<Told> {
  const listed = await toBuy(hands);
  const { found, similar, missing } = matched(items, listed);
  const receipts: Receipt[] = [];
  for (const item of found) {
    const { id, name, qty, unit } = item;
    await change(item);
    receipts.push({ deed: deed.name, id, name, given: { items: [{ name, qty, unit }] } });
  }
  const done = DONE[deed.name as keyof typeof DONE];
  const asks = similar.length > 0 && { ar: 'هل تقصد هذا؟', en: 'Do you mean this?' };
  const lacks = missing.length > 0 && {
    ar: `ليس على قائمتك: ${list(missing).ar}.`,
    en: `Not on your list: ${list(missing).en}.`,
  };
  const words = [lacks, asks].filter((text) => text !== false);
  return {
    result: found.length ? { ar: `${done.ar}: ${list(found).ar}.`, en: `${done.en}: ${list(found).en}.` } : undefined,
    words: words.length
      ? { ar: words.map(({ ar }) => ar).join(' '), en: words.map(({ en }) => en).join(' ') }
      : undefined,
    offers: similar.map(({ name }) => offerOf(wish(deed, { items: [{ name }] }, { ar: name, en: name }))),
    receipts,
  };
}

function matched<Item extends { name: string }>(items: { name: string }[], listed: Item[]) {
  const found = new Set<Item>();
  const similar = new Set<Item>();
  const missing: Thing[] = [];
  for (const { name } of items) {
    const same = isEverything(name) ? listed : listed.filter((item) => isSameThing(item.name, name));
    const alike = same.length ? [] : listed.filter((item) => isKindOf(item.name, name) || isKindOf(name, item.name));
    for (const item of same) found.add(item);
    for (const item of alike) similar.add(item);
    if (!same.length && !alike.length) missing.push({ name, qty: 1, unit: '' });
  }
  return { found: [...found], similar: [...similar], missing };
}

export const readList: Deed<Record<never, never>> = {
  name: 'shopping_list',
  about: 'Tells what is left on the shopping list.',
  takes: {},
  sentence: () => ({ ar: 'ماذا على قائمتي؟', en: 'What is on my list?' }),
  carryOut: async ({ hands }) => listTold(await toBuy(hands)),
  forGuest: (_, earlier) => guestList(earlier),
};

async function toBuy(hands: Hands): Promise<ShoppingItem[]> {
  const { items } = await hands.read<{ items: ShoppingItem[] }>(PATH);
  return items.filter(({ bought }) => !bought);
}

const LEFT = { ar: 'بقي على قائمتك', en: 'Still on your list' };

function listTold(items: Thing[]): Told {
  if (!items.length)
    return {
      result: {
        ar: 'قائمتك فارغة. اكتب ما تريد، مثل «بندورة 3 كيلو، خيار، بصل»، وأرتّبها لك.',
        en: 'Your list is empty. Write what you need, such as “3 kg tomatoes, cucumbers, onions”.',
      },
    };
  const arranged = list(items.toSorted((one, other) => aisleOf(one.name) - aisleOf(other.name)));
  return {
    result: { ar: `${LEFT.ar}: ${arranged.ar}.`, en: `${LEFT.en}: ${arranged.en}.` },
    words: { ar: 'هل أضيف شيئاً؟', en: 'Anything to add?' },
  };
}

/** What a guest's list was when it was told: of the messages before, the platform gets only the last few. */
export function listAsTold(answer: string): Wish[] {
  const [, told] = new RegExp(`^(?:${LEFT.ar}|${LEFT.en}): (.+)\\.$`, 'm').exec(answer) ?? [];
  const items = told?.split(/[،,] /).map((said): Thing => {
    const [item, ...more] = thingsIn(wordsOf(said))[0].items;
    return item && !more.length ? item : { name: said, qty: 1, unit: '' };
  });
  return items ? [wish(tick, { items: [{ name: 'everything' }] }), wish(buy, { items })] : [];
}

/** A guest's list lives in the conversation. */
function guestList(wishes: Wish[]): Told {
  if (!wishes.some(({ deed }) => deed.name === buy.name))
    return {
      words: {
        ar: 'لا أرى قائمة في رسائلك الأخيرة. اكتب ما تريد، مثل «بندورة 3 كيلو، خيار، بصل»، وأرتّبها لك.',
        en: 'I see no list in your last messages. Write what you need, such as “3 kg tomatoes, cucumbers, onions”.',
      },
    };
  let items: Thing[] = [];
  for (const { deed, given } of wishes) {
    const named = (given as { items?: Thing[] }).items ?? [];
    if (deed.name === buy.name) items.push(...sorted(named, items).added);
    if (deed.name !== tick.name && deed.name !== takeOff.name) continue;
    const { found } = matched(named, items);
    items = items.filter((item) => !found.includes(item));
  }
  const { result } = listTold(items);
  const keep = { ar: 'سجّل الدخول، فأحفظها لك.', en: 'Sign in, and I keep it.' };
  return items.length ? { result, words: keep } : { result };
}

function list(items: Thing[]): Texts {
  const said = items.map(thingInWords);
  return { ar: said.join('، '), en: said.join(', ') };
}

function said(items: { name: string }[], between: string): string {
  return items.map(({ name }) => thingToSay({ name, qty: 1, unit: '' })).join(between);
}

const LIST_AR =
  '(?:قايمه|ليسته|لسته|لايحه)(?: (?:ال)?(?:تسوق|مشتريات|بقاله|سوق|اغراض|خضار|خضره|بيت))?|قايمتي|قايمتنا|مشتريات|اغراض(?: (?:ال)?(?:بيت|سوق|مطبخ|دار)| اللي (?:بدي|بدنا|لازم) [نا]شتريها)?';
const LIST_EN =
  '(?:the |my |our )?(?:(?:(?:shopping|grocery|groceries|supermarket|market) )?list(?: of (?:the )?(?:shopping|groceries))?|shopping|groceries|things (?:i|we) (?:still )?(?:need|have) to (?:buy|get))';
const ON_LIST = new RegExp(
  `(?:(?:علي|الي|في|ع|مع) (?:ال)?|عال|عل|لل|بال|ل|ب)(?:${LIST_AR})|(?:down )?(?:to|on|in|into|onto|with) ${LIST_EN}`,
);
const OFF_LIST = new RegExp(
  `(?:من |عن |علي |عال|اللي (?:علي |في |ع|ب))(?:ال)?(?:${LIST_AR})|(?:that is |that was )?(?:off|from|on) ${LIST_EN}`,
);
/** Where it is wanted is none of its name. */
const AT_HOME = /(?:بال|لل)(?:بيت|دار|مطبخ)|at home|for the house/;
const HEAD = new RegExp(`(?:(?:ال)?(?:${LIST_AR})|${LIST_EN}) :`);
const ADD = anyOf(
  PUT,
  /(?:يا ريت |بدي (?:ا?ياكي? )?|خلينا |ارجو |اريد |i(?: want|'d like) you to |(?:can|could|shall) (?:we|i) |would you mind |شو رايك |ممكن )?(?:اضافه|[تن]ضيفي?|[تن]حطي?|[تن]سجلي?|اضيف|add(?:ing)?|put(?:ting)?|get)/,
);
/** Said without the list it is about things only where these are to buy: "we need a holiday". */
const NEED =
  /(?:جيب|هات)ي?(?:لي|لنا|وا)?(?: لي| لنا)? معك|(?:ناقصنا|ناقصني|لازمنا|لازمني)(?: (?:بالبيت|للبيت|بالمطبخ))?|(?:بدنا|لازم|بدي) [نا]شتري|بدنا|(?:we |i )?(?:still |also )?need(?: to (?:buy|get)|(?! to ))|(?:we |i )(?:should|must|have to|want to) (?:buy|get)|(?:we are |we're |we've |we have |we |i |)(?:run |ran )?out of|buy|اشتري(?:لي|لنا)?/;
/** What was named before is to go on the list, or is bought and to go off it. */
const PUT_IT =
  /(?:(?:,|\.|و|so|and|then|please|بليز) )*(?:و?(?:سجل|حط|ضيف|اكتب|زيد|نزل|دون)(?:ي|لي|يلي)?(?:ه|ها|هم|هن)|(?:add|put|write|note|stick|get|pop) (?:it|them|that|those)(?: down)?|(?:add|put|write)(?= (?:in|on|to) (?:[a-z]+ ){0,2}list$)|(?:should|must|needs? to|has to|have to) (?:go|be)|لازم [يت]كونو?)/;
const TAKE_IT =
  /(?:(?:,|\.|و|so|and|then|please|بليز|you can|بتقدري?) )*(?:و?(?:شيل|امسح|احذف|اشطب|قيم|علم)ي?(?:ه|ها|هم|هن|ي?(?: علي| عن)(?:ه|ها|هم))|(?:take|tick|cross|check|strike|remove|delete) (?:it|them|that)(?: (?:off|out)(?! (?:the|my|our)))?)/;
/** These are said of other things too. */
const TAKE = /ضيفي?|اضف|add|get(?: me| us)?/;
/** What is used up may be wanted again, which is asked. */
const GONE =
  /خلصت?(?: من)?(?: عنا)?|ما (?:ضل|عاد في) (?:عنا|عندنا|بالبيت)|(?:we're |we are |i'm )?(?:running )?low on|(?:we've |we have )?finished(?: all)?/;
const REMOVE =
  /(?:شيل|امسح|احذف|اشطب|الغ|قيم)ي?(?:لي)?|(?:remove|delete|cancel|take|cross|strike)(?: off(?! (?:the|my|our) (?:[a-z]+ )?list))?/;
const CLEAR = new RegExp(`(?:فضي?|فرغي?|امسحي?|احذفي?|clear|empty|delete|wipe) (?:ال)?(?:${LIST_AR}|${LIST_EN})`);
const BOUGHT =
  /(?:(?:انا|خلص|i|we|i've|we've|have|already|just|finally) )*(?:جبت|جبنا|اشتريت|اشترينا|شريت|شرينا|اخدت|اخذت|اخدنا|bought|got|picked up)(?: (?:اليوم|ا?مبارح|هلا))?|(?:i|we) already buy/;
/** The same, said behind the things. */
const IS_BOUGHT =
  /(?:(?:is|are|have been|has been|as|already|انه|انها|انهم|خلص|انا) )*(?:bought|انشر(?:ي|ت|و|وا)|(?:اشتري|جب|شري|اخد|اخذ)(?:ت|نا)(?:ه|ها|هم))/;
/** Why something is to go off the list. */
const NEEDLESS =
  /(?:, )?(?:(?:(?:we|i) )?(?:don't|do not|no longer) (?:need|want)|ما (?:عاد )?(?:بدنا|بدي|لازمنا|لازم)|مش (?:لازمنا|لازم))/;
/** Behind what is to be ticked. */
const REASON = /(?:, )?(?:i|i've|we|we've|they|they're|it's|because|لانه?|لاني|خلص) .+/;
/** Where and when it was bought. */
const ON_THE_WAY =
  /(?:(?:from|at|in) (?:the|my) [a-z]+|on (?:my|the) way(?: (?:home|back))?|today|this morning|yesterday|من (?:عند )?ال(?!قايمه|ليسته)\S+|اليوم|ا?مبارح|الصبح|(?:ب|ع)الطريق|وانا (?:راجع|جاي|مروح)\S*)/;
const NOT =
  /ما (?:لقيت|لقينا|كان في|في|جبت|جبنا|اشتريت|ضل)\S*|مش موجوده?|نسيت|(?:did not|didn't|couldn't|could not|can't) (?:find|get|buy)|not|no|forgot|without|except|الا|بدون|غير/;
const BUT = /[,.]|بس|لكن|but/;

const ASKS_LIST =
  /(?:ماذا|ما|شو|ايش|وش)(?: (?:في|ضل|باقي|بقي|موجود|هو))? (?:علي |ع ?|في )?(?:ال|عال|بال)?(?:قايمتي|قايمتنا|قايمه التسوق|قايمه|مشتريات|ليسته)|(?:شو|ايش|وش) (?:ناقصنا|ناقصني|ناقص|لازمنا|لازم (?:نشتري|اشتري|نجيب|اجيب)(?: من السوق)?|بدنا نشتري|ضل نشتري|باقي نشتري)(?: (?:لل)?(?:بيت|مطبخ|دار))?|(?:اقر[اي]|ورجيني|اعرض|رتب|جهز)(?:لي)?(?: لي)? (?:قايمه التسوق|القايمه|قايمتي|المشتريات|قايمه خضار)(?: ل?اليوم)?|(?:arrange|prepare) today's vegetable list(?: for me)?|(?:what is|what's|whats|what do i have) (?:still |left )?on (?:the |my |our )?(?:shopping |grocery )?list|what (?:do |did |else )?(?:we|i) (?:still |do )?(?:need|have|got)(?: still)? to (?:buy|get)|(?:show|read)(?: me)? (?:the |my )?(?:shopping |grocery )?list/;

export function readShopping(words: Word[], context: Context): Meaning | undefined {
  const asked = after(words, ASKS_LIST);
  // Who else wants to know changes nothing.
  if (asked && /^(?:[?,.].*)?$/.test(plainOf(asked))) return { wishes: [wish(readList, {})] };
  // "Can we add tea to the list?" asks for it, and "did I add tea?" doesn't.
  const wanted = trimmed(words, /^\?$/);
  if (wanted.length < words.length) return after(words, ADD) ? added(wanted, context) : undefined;
  return corrected(words, context) ?? takenOff(words) ?? bought(words) ?? added(words, context);
}

/** «لا، 3 كيلو», right after one thing was written. */
function corrected(words: Word[], { done }: Context): Meaning | undefined {
  const right = after(words, CORRECTS);
  const [last, ...more] = done.filter(({ deed }) => deed === buy.name);
  const [thing] = (last?.given as { items?: Thing[] } | undefined)?.items ?? [];
  if (!right || !last || !thing || more.length) return undefined;
  const amount = amountIn(right);
  if (!amount) return undefined;
  const item = { ...thing, ...amount, unit: amount.unit || thing.unit };
  return { wishes: [wish(buyInstead, { items: [item] })], takesBack: [last] };
}

function takenOff(words: Word[]): Meaning | undefined {
  const needless = after(beforeOrder(words, TAKE_IT, OFF_LIST) ?? [], NEEDLESS);
  const unneeded = needless && named(find(needless, /any ?more|بعد/)?.before ?? needless);
  if (unneeded) return { wishes: [wish(takeOff, { items: unneeded })] };
  const order = after(words, REMOVE);
  const found = find(order ?? [], OFF_LIST);
  const asks = { ar: 'أشيلها من القائمة؟', en: 'Shall I take it off the list?' };
  if (found && isAll(found.before, EVERYTHING))
    return { wishes: [wish(takeOff, { items: [{ name: saidIn(found.before) }] })] };
  if (isAll(words, CLEAR)) return { wishes: [wish(takeOff, { items: [{ name: 'كل شي' }] })], asks };
  const items = named(found?.before ?? order ?? []);
  if (!items || !(found || (areGoods(items) && !after(words, /take(?! off)/)))) return undefined;
  const isWhole = found && (!found.after.length || after(found.after, NEEDLESS));
  return { wishes: [wish(takeOff, { items })], ...(!isWhole && { asks }) };
}

function bought(words: Word[]): Meaning | undefined {
  const following = boughtIn(beforeOrder(words, TAKE_IT, OFF_LIST) ?? words);
  if (!following?.length || moneyIn(words)) return undefined;
  const listed = find(following, OFF_LIST);
  const clauses = clausesOf(listed ? [...listed.before, ...listed.after] : following);
  const isWhole = clauses && isAll(clauses.things, EVERYTHING);
  const items = isWhole ? [{ name: saidIn(clauses.things) }] : clauses && named(clauses.things);
  if (!items) return undefined;
  if (isWhole && clauses?.isLacking)
    return { wishes: [], asks: { ar: 'ماذا اشتريت منها؟', en: 'What did you buy of it?' } };
  const isSure = listed || clauses?.isLacking || isWhole || items.every(({ name }) => isUsualGood(name));
  return isSure ? { wishes: [wish(tick, { items })] } : undefined;
}

function boughtIn(words: Word[]): Word[] | undefined {
  const place = find(words, ON_THE_WAY);
  if (place?.before.length && !place.after.length) return boughtIn(place.before);
  const ticked = after(words, TICK);
  const told = find(ticked ?? words, IS_BOUGHT);
  if (told?.before.length && !told.after.length) return withoutOn(told.before);
  return ticked ? withoutOn(find(ticked, REASON)?.before ?? ticked) : after(words, BOUGHT);
}

/** «عالحليب» as «الحليب». */
function withoutOn([first, ...rest]: Word[]): Word[] {
  return first
    ? [{ ...first, plain: first.plain.replace(/^عال/, 'ال'), said: first.said.replace(/^عال/, 'ال') }, ...rest]
    : [];
}

/** What is named before the sentence ends with "put it on the list". */
function beforeOrder(words: Word[], order: RegExp, list: RegExp): Word[] | undefined {
  const found = find(words, order);
  const isEnd = !found?.after.length || after(found.after, list)?.length === 0;
  return found && isEnd ? found.before : undefined;
}

/** What was bought, without what was not: «جبت البندورة، اللبنة ما لقيت». */
function clausesOf(words: Word[]): { things: Word[]; isLacking: boolean } | undefined {
  const things: Word[] = [];
  let [isLacking, goesOn] = [false, false];
  for (let rest: Word[] | undefined = words; rest; ) {
    const end = find(rest, BUT);
    const clause: Word[] = end?.before ?? rest;
    const lacking = find(clause, NOT);
    // Nobody can tell how far back «… واللبنة ما لقيت» reaches, and how far on "no eggs, bread".
    if (lacking ? !lacking.after.length && !things.length : goesOn && clause.length) return undefined;
    if (!lacking) things.push(...clause, ...(end?.found ?? []));
    else if (lacking.after.length) {
      things.push(...lacking.before);
      goesOn = true;
    }
    isLacking ||= Boolean(lacking);
    rest = end?.after;
  }
  return { things: things.map((word) => (isAll([word], BUT) ? { ...word, plain: ',' } : word)), isLacking };
}

/** The things that are named; nothing where the words tell something else. */
function named(words: Word[]): Thing[] | undefined {
  const [{ items, isClear }] = thingsIn(words);
  return isClear && !moneyIn(words) ? items : undefined;
}

function added(words: Word[], context: Context): Meaning | undefined {
  const headed = after(words, HEAD);
  if (headed) return adding(headed, true);
  const put = beforeOrder(words, PUT_IT, ON_LIST);
  if (put?.length === 0) return open;
  // "Madam says buy milk, put it on the list" begins with no thing.
  if (put && find(put, NEED)?.before.length) return undefined;
  if (put) return adding(after(put, NEED) ?? put, after(put, NEED) !== undefined || areGoods(named(put)));
  const order = after(words, ADD);
  const place = find(order ?? words, ON_LIST);
  if (place) {
    const { before } = place;
    const behind = before.length ? place.after : (after(place.after, ADD) ?? place.after);
    const isMore = before.length > 0 && areGoods(named(behind));
    const things = before.length && !isMore ? before : [...before, ...behind];
    const isWhole = isMore || !before.length || !behind.length;
    const isOrdered = order !== undefined || place.after[0]?.plain === ':';
    if (!isOrdered && !named(things)?.every(({ name }) => beginsUsually(name))) return undefined;
    const isMeant = isOrdered || (!before.length && areGoods(named(things)));
    return adding(things, isWhole && isMeant) ?? (order && open);
  }
  const isSpokenOf =
    context.before?.wishes.some(({ deed }) => deed.name.startsWith('shopping_')) ||
    context.before?.open?.deed === buy.name;
  const gone = after(words, GONE);
  const taken = gone ?? after(words, TAKE);
  if (taken) return areGoods(named(taken)) ? adding(taken, !gone) : undefined;
  const needed = after(words, NEED);
  const items = named(needed ?? words);
  if (needed) return adding(needed, areGoods(items));
  if (context.before?.open && !isSpokenOf) return undefined;
  // A thing alone may be an answer, a wish or a thought.
  return areGoods(items) ? adding(words, isSpokenOf) : undefined;
}

const open: Meaning = {
  wishes: [],
  asks: { ar: 'ماذا أضيف إلى قائمتك؟', en: 'What shall I add to your list?' },
  open: { deed: buy.name, given: {} },
};

function areGoods(items: Thing[] = []): boolean {
  return items.length > 0 && items.every(({ name, unit }) => unit || isUsualGood(name));
}

function adding(said: Word[], isSure = false): Meaning | undefined {
  const place = find(said, AT_HOME);
  const words = place?.before.length && !place.after.length ? place.before : said;
  const readings = moneyIn(words) ? [] : thingsIn(words);
  const [first, other] = readings;
  if (!first?.items.length || !(first.isClear || isSure)) return undefined;
  const wishes = readings.map(({ items }) => wish(buy, { items }));
  if (isSure && first.isClear && !other) return { wishes };
  const isShort = first.items.every(({ name }) => wordsOf(name).length <= LONGEST_NAME);
  return isShort ? { wishes, asks: { ar: 'هل أضيفها إلى قائمتك؟', en: 'Shall I add this to your list?' } } : undefined;
}
