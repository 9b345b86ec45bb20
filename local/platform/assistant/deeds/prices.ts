import type { PriceBookEntry } from '../../../../src/platform/endpoints/market-prices';
import { ammanClock, ammanDay } from '../../../../src/util/time';
import type { Told } from '../told';
import { type Context, type Deed, type Meaning, wish } from './deed';
import { isKindOf, isSameThing, isUsualExpense, isUsualGood } from './reading/goods';
import { type MoneyWord, withMoney, withNumbers } from './reading/money';
import { TELLS } from './reading/talk';
import { bare, isUnit } from './reading/things';
import { PUT } from './reading/verbs';
import { after, find, plainOf, saidIn, trimmed, type Word, without, wordsOf } from './reading/words';
import { amountInWords, dayInWords, inBoth, listed } from './wording';

const PATH = '/api/vorla/market-prices';

interface Price {
  name: string;
  price: number;
  market?: string;
}

export const notePrice: Deed<Price> = {
  name: 'price_note',
  about: 'Keeps the price of something in the price book.',
  takes: {
    name: { type: 'string', description: 'what it is, with its amount, such as "a kilo of tomatoes"' },
    price: { type: 'number', description: 'in dinars' },
    market: { type: 'string', description: 'where it costs that', optional: true },
  },
  sentence({ name, price, market }) {
    const dinars = amountInWords(price);
    return {
      ar: `سجّل سعر ${name}: ${dinars.ar}${market ? ` عند ${market}` : ''}`,
      en: `Note the price of ${name}: ${dinars.en}${market ? ` at ${market}` : ''}`,
    };
  },
  async carryOut({ hands }, given) {
    const { name, price, market = '' } = given;
    const kept = await hands.change<{ price: PriceBookEntry }>('POST', PATH, { name, price, market });
    const dinars = amountInWords(price);
    const at = market && { ar: `، ${market}`, en: `, ${market}` };
    return {
      result: {
        ar: `حفظت السعر: ${name} ${dinars.ar}${at ? at.ar : ''}، اليوم.`,
        en: `Kept the price: ${name} ${dinars.en}${at ? at.en : ''}, today.`,
      },
      receipts: [{ deed: 'price_note', id: kept.price.id, name, given }],
    };
  },
  takeBack: (hands, { id }) => hands.change('POST', PATH, { action: 'delete', id }),
};

export const askPrice: Deed<{ name?: string }> = {
  name: 'price_ask',
  about: 'Tells the last price of something that the user has noted.',
  takes: { name: { type: 'string', description: 'what it is; without it all prices are told', optional: true } },
  sentence: ({ name }) =>
    name
      ? { ar: `كم سعر ${name}؟`, en: `What is the price of ${name}?` }
      : { ar: 'ما الأسعار في دفتري؟', en: 'Which prices are in my book?' },
  async carryOut({ hands }, { name }) {
    const { prices } = await hands.read<{ prices: PriceBookEntry[] }>(PATH);
    if (!name) return allOf(prices);
    const last = prices.find((entry) => isKindOf(entry.name, name));
    if (!last)
      return {
        result: {
          ar: `لا سعر لـ«${name}» في دفترك، وأسعار السوق لا تصلني. اكتب لي ما دفعته فأحفظه.`,
          en: `You have noted no price of ${name} yet, and market prices do not reach me. Tell me what you paid and I will keep it.`,
        },
      };
    const dinars = amountInWords(last.price);
    const on = dayInWords(ammanClock(last.createdAt).slice(0, 10), ammanDay());
    const at = last.market && `${last.market}`;
    return {
      result: {
        ar: `آخر سعر كتبته: ${[`${last.name} ${dinars.ar}`, at, on.ar].filter(Boolean).join('، ')}. أسعار السوق اليوم لا تصلني.`,
        en: `The last price you noted: ${[`${last.name} ${dinars.en}`, at, on.en].filter(Boolean).join(', ')}. Today’s market prices do not reach me.`,
      },
    };
  },
  forGuest: () => ({
    words: {
      ar: 'أسعار السوق لا تصلني. سجّل الدخول واكتب لي ما تدفعه، فأحفظه.',
      en: 'Market prices do not reach me. Sign in and tell me what you pay, and I keep it.',
    },
  }),
};

/** Newest first, each thing once. */
function allOf(prices: PriceBookEntry[]): Told {
  const last = prices.filter((price, place) => prices.findIndex(({ name }) => isSameThing(name, price.name)) === place);
  if (!last.length) return { result: { ar: 'لا أسعار في دفترك بعد.', en: 'There are no prices in your book yet.' } };
  const said = inBoth((lang) => listed(last.map(({ name, price }) => `${name} ${amountInWords(price)[lang]}`)));
  return { result: { ar: `الأسعار في دفترك:${said.ar}`, en: `The prices in your book:${said.en}` } };
}

const NOTE = new RegExp(`(?:${PUT.source}|احفظي?(?:لي)?|keep) (?:سعر|(?:the )?price of)`);
const ASK =
  /(?:كم|قديش|اديش|شو|ما|ما هو) (?:صار |هو |كان )?(?:سعر|ثمن|حق)|سعر|بكم|بقديش|(?:what is|what's|whats|tell me) the price of|price of/;
/** These also ask for other things than a price. */
const HOW_MUCH = /(?:كم|قديش|اديش)|how much (?:is|are|does|do|for)/;
const TODAY = /(?:اليوم|اخر مره|last time|هلا|هسه|الان|today|now|these days|cost|costs|\?|\.|!)$/;
const AT = /عند|في|من|at|in|from/;
const COSTS = /^(?:ب|بـ|=|:|is|are|costs?|for|as|صار ب|صارت ب|at)$/;
const LONGEST_NAME = 5;

export function readPrice(words: Word[], context: Context): Meaning | undefined {
  const order = after(words, NOTE);
  if (order) return noted(order);
  return asked(words) ?? another(words, context) ?? answered(words, context) ?? told(words);
}

/** An amount alone, right after its price was asked for. */
function answered(words: Word[], { before }: Context): Meaning | undefined {
  const [last] = before?.wishes ?? [];
  const { name = '' } = last?.deed.name === askPrice.name ? (last.given as { name?: string }) : {};
  const amount = withNumbers(withMoney(words));
  const meaning = amount.length === 1 ? priceOf(name, amount, 0, 0) : undefined;
  return meaning && { ...meaning, asks: KEEP_PRICE };
}

const KEEP_PRICE = { ar: 'أحفظ هذا السعر؟', en: 'Shall I keep this price?' };

/** What stands before the colon is the name, whatever it says. */
function noted(words: Word[]): Meaning | undefined {
  const colon = find(words, /:/);
  const amounts = withNumbers(withMoney(colon?.after ?? words)) as MoneyWord[];
  const place = amounts.findIndex(({ money }) => money && !money.isOther);
  const name = saidIn(colon?.before ?? trimmed(amounts.slice(0, place), COSTS));
  const { unit, rest } = unitBehind(amounts, place);
  return priceOf(unit ? counted(name, unit) : name, rest, place, colon ? 0 : place);
}

function priceOf(name: string, words: MoneyWord[], place: number, from: number): Meaning | undefined {
  const { value: price, isOther } = words[place]?.money ?? {};
  const rest = words.slice(place + 1);
  const market = saidIn(after(rest, AT) ?? []) || marketIn(saidIn(rest));
  const isPlace = market ? rest.length <= LONGEST_NAME && !find(without(rest, /اللي/), TELLS) : !rest.length;
  if (!name || !price || isOther || place !== from || !isPlace) return undefined;
  return { wishes: [wish(notePrice, { name, price, ...(market && { market }) })] };
}

/** «بالسوق المركزي», «بسوق الجمعة». */
function marketIn(said: string): string {
  return /^ب(?=ال|سوق|محل)/u.test(said) ? said.slice(1) : '';
}

function asked(words: Word[]): Meaning | undefined {
  const following = after(words, ASK) ?? after(words, HOW_MUCH);
  if (!following) return undefined;
  const inner = withoutEnds(following);
  const name = nameIn(inner);
  const isPlain = name && !find(inner, TELLS) && !/\d/.test(plainOf(inner)) && inner.length <= LONGEST_NAME;
  const isName = isUsualExpense(name) || (after(words, ASK) && !inner.some((word) => isUsualGood(word.plain)));
  return isPlain && isName ? { wishes: [wish(askPrice, { name })] } : undefined;
}

function withoutEnds(words: Word[]): Word[] {
  const found = find(words, TODAY);
  return found ? withoutEnds(found.before) : words;
}

/** «كيلو البندورة» is asked for as «بندورة»: the book may know it by another amount. */
function nameIn(words: Word[]): string {
  const [first, ...rest] = words;
  if (first && rest.length && (isUnit(first.plain) || /^(?:a|of|the|من)$/.test(first.plain))) return nameIn(rest);
  return saidIn(words);
}

/** What else says that it is a price to keep. */
const KEEP_IT =
  /(?:(?:,|و|and|so|please) )*(?:(?:سجل|احفظ|اكتب)ي?(?:ه|ها)?(?: لي)? (?:ه?ال)?سعر(?: عندك)?|(?:note|save|keep|record) (?:that|the price)(?: down)?)/;
const HAS_COST =
  /(?:(?:it|they|has|have) )*(?:is|are|costs?|for|at|=|:|ب|بـ|صارت? ب|(?:gone|went|go|come|came|risen|dropped|fallen) (?:up |down )?to)/;
/** What people think of a price. */
const COMMENT = /[,.] (?:they|they've|it|it's|what a|why|غلي\S*|صاير\S*|شو|ليش) .+/;
const NOW = /now|today|these days|اليوم|هلا|هلق|هسا|هسه|هالايام/;

/** «كيلو الجاج ب 1.85 عند اللحام» may be a price to keep, or a complaint. */
function told(words: Word[]): Meaning | undefined {
  const order = find(words, KEEP_IT);
  const statement = order ? [...order.before, ...order.after] : without(words, COMMENT);
  const sentence = trimmed(without(statement, NOW), /^[.!,]$/);
  const said = withNumbers(withMoney(after(sentence, LEADS) ?? sentence));
  const place = said.findIndex(({ money }) => money);
  const stated = after(said.slice(0, place), /سعر|the price of/);
  const before = stated ?? said.slice(0, place);
  const lead = find(before, HAS_COST);
  const isLed = lead?.after.length === 0;
  const { unit, rest } = unitBehind(said, place);
  const thing = bare(saidIn(isLed ? lead.before : before));
  const name = unit ? counted(thing, unit) : thing;
  // "Note that my shoe size is 43" names no money.
  const isOrdered = order && (!said[place]?.money?.isPlain || find(order.found, /ه?(?:ال)?سعر|price/));
  const isCounted = isUnit(wordsOf(name).find(({ plain }) => !/^an?$/.test(plain))?.plain ?? '');
  const isPriced = isCounted || (isLed && isUsualGood(thing) && !Number.isInteger(said[place]?.money?.value));
  if (place < 1 || !thing || !(stated || isOrdered || isPriced) || find(wordsOf(thing), TELLS)) return undefined;
  const meaning = before.length > LONGEST_NAME + 1 ? undefined : priceOf(name, rest, place, place);
  return meaning && !order ? { ...meaning, asks: KEEP_PRICE } : meaning;
}

const LEADS = new RegExp(`(?:${PUT.source} )?(?:صارت?|that|ان|انه)|${PUT.source}`);
const UNIT_BEHIND = /,|for|per|a|an|one|the|each|ل|لل|ال|كل/;

/** «الكيلو», "a kilo", "for one kilo" behind the amount, and the sentence without it. */
function unitBehind(words: MoneyWord[], place: number): { unit: string; rest: MoneyWord[] } {
  const behind = words.slice(place + 1);
  const end = behind.findIndex((word) => !find([word], UNIT_BEHIND));
  const unit = behind[end]?.said.replace(/^(?:ال|لل)/u, '') ?? '';
  const isBehind = isUnit(wordsOf(unit)[0]?.plain ?? '');
  return isBehind
    ? { unit, rest: [...words.slice(0, place + 1), ...behind.slice(end + 1)] }
    : { unit: '', rest: words };
}

function counted(thing: string, unit: string): string {
  return /^[a-z]/.test(unit) ? `a ${unit} of ${thing.replace(/^the /i, '')}` : `${unit} ${thing}`;
}

/** «والرز؟», after another price. */
function another(words: Word[], { before }: Context): Meaning | undefined {
  if (before?.wishes.at(-1)?.deed.name !== askPrice.name) return undefined;
  const rest = after(words, /(?:and|what about|how about|طيب|و)(?: the)?/) ?? words;
  const name = saidIn(rest).replace(/^و(?=.{2})/u, '');
  return isUsualExpense(name) ? { wishes: [wish(askPrice, { name })] } : undefined;
}
