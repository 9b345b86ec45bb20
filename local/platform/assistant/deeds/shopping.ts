import type { ShoppingItem } from '../../../../src/platform/endpoints/household';
import type { Receipt, Texts, Told } from '../told';
import { type Deed, offerOf, type Wish, wish } from './deed';
import type { Hands } from './hands';
import { aisleOf, isKindOf, isSameThing } from './reading/goods';
import { type Thing, thingInWords, thingsIn, thingToSay } from './reading/things';
import { isAll, wordsOf } from './reading/words';
import { inARow, say } from './wording';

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
  sentence: ({ items }) =>
    say('أضف {items} إلى قائمة التسوق', 'Add {items} to the shopping list', { items: inARow(items.map(thingToSay)) }),
  async carryOut({ hands, replaces }, { items }) {
    const listed = (await toBuy(hands)).filter(({ id }) => !replaces.some((receipt) => receipt.id === id));
    const added = withoutListed(items, listed);
    const known = listed.filter(({ name }) => items.some((item) => isSameThing(item.name, name)));
    const receipts: Receipt[] = [];
    for (const given of added) {
      const { item } = await hands.change<{ item: ShoppingItem }>('POST', PATH, { ...given, bought: false });
      receipts.push({ deed: 'shopping_add', id: item.id, name: item.name, given: { items: [given] } });
    }
    const done = list({ ar: 'أضفت إلى قائمتك', en: 'I added to your list' }, added);
    const there = list({ ar: 'على قائمتك من قبل', en: 'Already on your list' }, known);
    return { result: inARow([done, there], ' '), receipts };
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
  forGuest: (_, wishes) => guestList(wishes),
};

/** What stands on the list, still to buy, isn't written there twice. */
function withoutListed(items: Thing[], listed: Thing[]): Thing[] {
  const isListed = ({ name }: Thing, place: number) =>
    [...listed, ...items.slice(0, place)].some((other) => isSameThing(other.name, name));
  return items.filter((item, place) => !isListed(item, place));
}

export interface Named {
  items: { name: string }[];
}

export const tick = withListed({
  name: 'shopping_bought',
  about: 'Ticks things on the shopping list that were bought.',
  sentence: ({ items }) => say('اشتريت من القائمة: {items}', 'I bought from the list: {items}', { items: said(items) }),
  done: { ar: 'شطبت من قائمتك', en: 'Ticked on your list' },
  change: (hands, { id }) => hands.change('PATCH', `${PATH}/${id}`, { bought: true }),
  takeBack: (hands, { id }) => hands.change('PATCH', `${PATH}/${id}`, { bought: false }),
});

export const takeOff = withListed({
  name: 'shopping_remove',
  about: 'Takes things off the shopping list that are not to be bought.',
  removes: true,
  sentence: ({ items }) => say('شيل {items} من القائمة', 'Take {items} off the list', { items: said(items) }),
  done: { ar: 'شلت من قائمتك', en: 'Taken off your list' },
  change: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
  takeBack: (hands, { given }) => hands.change('POST', PATH, (given as Named).items[0]),
});

type Change = Omit<Deed<Named>, 'takes' | 'carryOut'> & {
  done: Texts;
  change: (hands: Hands, item: ShoppingItem) => Promise<unknown>;
};

/** Does something with what the list calls so. What it only calls similarly is offered, and what it doesn't have is said. */
function withListed({ done, change, ...about }: Change): Deed<Named> {
  const deed: Deed<Named> = {
    ...about,
    takes: {
      items: {
        type: 'array',
        description: 'the things, as the list names them',
        entry: { name: { type: 'string', description: 'what it is' } },
      },
    },
    async carryOut({ hands }, { items }) {
      const { found, similar, missing } = matched(items, await toBuy(hands));
      const receipts: Receipt[] = [];
      for (const item of found) {
        const { id, name, qty, unit } = item;
        await change(hands, item);
        receipts.push({ deed: deed.name, id, name, given: { items: [{ name, qty, unit }] } });
      }
      const lacks = list({ ar: 'ليس على قائمتك', en: 'Not on your list' }, missing);
      const asks = similar.length ? { ar: 'هل تقصد هذا؟', en: 'Do you mean this?' } : undefined;
      return {
        result: list(done, found),
        words: inARow([lacks, asks], ' '),
        offers: similar.map(({ name }) => offerOf(wish(deed, { items: [{ name }] }, { ar: name, en: name }))),
        receipts,
      };
    },
    forGuest: (_, wishes) => guestList(wishes),
  };
  return deed;
}

const EVERYTHING =
  /كل(?: ?شيء?| اشي|ها|ه|هم)?|كل الاغراض|(?:ال)?(?:قايمه|لسته|ليسته)(?: كلها)?|(?:the )?everything|all(?: of (?:it|them))?|it all|(?:(?:the|my) )?(?:whole |entire )?(?:shopping )?list/;

/** «كل شي للعيد» is not all there is. */
function isEverything(name: string): boolean {
  return isAll(wordsOf(name), EVERYTHING);
}

function matched<Item extends { name: string }>(items: { name: string }[], listed: Item[]) {
  const each = items.map(({ name }) => {
    const same = isEverything(name) ? listed : listed.filter((item) => isSameThing(item.name, name));
    const alike = listed.filter((item) => isKindOf(item.name, name) || isKindOf(name, item.name));
    // "The noodles" are the "instant noodles", where no others are to buy.
    const isOnly = alike.length === 1 && alike.every((item) => isKindOf(item.name, name));
    const found = same.length || !isOnly ? same : alike;
    return { name, found, similar: found.length ? [] : alike };
  });
  return {
    found: [...new Set(each.flatMap(({ found }) => found))],
    similar: [...new Set(each.flatMap(({ similar }) => similar))],
    missing: each.flatMap(({ name, found, similar }) => (found.length || similar.length ? [] : thing(name))),
  };
}

export const readList: Deed<Record<never, never>> = {
  name: 'shopping_list',
  about: 'Tells what is left on the shopping list.',
  takes: {},
  sentence: () => ({ ar: 'ماذا على قائمتي؟', en: 'What is on my list?' }),
  carryOut: async ({ hands }) => listTold(await toBuy(hands)),
  forGuest: (_, wishes) => guestList(wishes),
};

async function toBuy(hands: Hands): Promise<ShoppingItem[]> {
  const { items } = await hands.read<{ items: ShoppingItem[] }>(PATH);
  return items.filter(({ bought }) => !bought);
}

const WRITE_IT = {
  ar: 'اكتب ما تريد، مثل «بندورة 3 كيلو، خيار، بصل»، وأرتّبها لك.',
  en: 'Write what you need, such as “3 kg tomatoes, cucumbers, onions”.',
};
const LEFT = { ar: 'بقي على قائمتك', en: 'Still on your list' };

function listTold(items: Thing[]): Told {
  if (!items.length) return { result: inARow([{ ar: 'قائمتك فارغة.', en: 'Your list is empty.' }, WRITE_IT], ' ') };
  const arranged = items.toSorted((one, other) => aisleOf(one.name) - aisleOf(other.name));
  return {
    result: list(LEFT, arranged),
    words: { ar: 'هل أضيف شيئاً؟', en: 'Anything to add?' },
  };
}

/** What a guest's list was when it was told: of the messages before, the platform gets only the last few. */
export function listAsTold(answer: string): Wish[] {
  const [, told] = new RegExp(`^(?:${LEFT.ar}|${LEFT.en}): (.+)\\.$`, 'm').exec(answer) ?? [];
  const items = told?.split(/[،,] /).map((said): Thing => {
    const [item, ...more] = thingsIn(wordsOf(said)).items;
    return item && !more.length ? item : thing(said);
  });
  return items ? [wish(tick, { items: [{ name: 'everything' }] }), wish(buy, { items })] : [];
}

/** A guest's list lives in the conversation. */
function guestList(wishes: Wish[]): Told {
  const none = { ar: 'لا أرى قائمة في رسائلك الأخيرة.', en: 'I see no list in your last messages.' };
  if (!wishes.some(({ deed }) => deed.name === buy.name)) return { words: inARow([none, WRITE_IT], ' ') };
  let items: Thing[] = [];
  for (const { deed, given } of wishes) {
    const named = (given as { items?: Thing[] }).items ?? [];
    if (deed.name === buy.name) items.push(...withoutListed(named, items));
    if (deed.name !== tick.name && deed.name !== takeOff.name) continue;
    const { found } = matched(named, items);
    items = items.filter((item) => !found.includes(item));
  }
  const { result } = listTold(items);
  return items.length ? { result, words: SIGN_IN, offers: [offerOf(wish(buy, { items }))] } : { result };
}

export const SIGN_IN = { ar: 'سجّل الدخول، فأحفظها لك.', en: 'Sign in, and I keep it.' };

/** "Still on your list: 3 kg tomatoes, eggs."; nothing where there are none. */
function list(heading: Texts, items: Thing[]): Texts | undefined {
  const said = inARow(items.map(thingInWords));
  return said && say('{heading}: {said}.', '{heading}: {said}.', { heading, said });
}

function said(items: { name: string }[]): Texts | undefined {
  const everything = { ar: 'كل شي', en: 'everything' };
  return inARow(items.map(({ name }) => (isEverything(name) ? everything : thingToSay(thing(name)))));
}

function thing(name: string): Thing {
  return { name, qty: 1, unit: '' };
}
