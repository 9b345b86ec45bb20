import type { ShoppingItem } from '../../../../src/platform/endpoints/household';
import type { Receipt, Told } from '../told';
import { type Context, type Deed, type Meaning, wish } from './deed';
import { type Thing, thingsIn } from './reading/things';
import { find, isAll, type Word } from './reading/words';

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
    ar: `أضف ${items.map(thingInWords).join('، ')} إلى قائمة التسوق`,
    en: `Add ${items.map(thingInWords).join(', ')} to the shopping list`,
  }),
  async carryOut({ hands }, { items }) {
    const receipts: Receipt[] = [];
    for (const given of items) {
      const { item } = await hands.change<{ item: ShoppingItem }>('POST', PATH, { ...given, bought: false });
      receipts.push({ deed: 'shopping_add', id: item.id, name: item.name, given });
    }
    const names = items.map(thingInWords);
    return {
      result: { ar: `أضفت إلى قائمتك: ${names.join('، ')}.`, en: `I added to your list: ${names.join(', ')}.` },
      receipts,
    };
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
  forGuest: ({ items }) => listTold(items),
};

export const readList: Deed<Record<never, never>> = {
  name: 'shopping_list',
  about: 'Tells what is left on the shopping list.',
  takes: {},
  sentence: () => ({ ar: 'ماذا على قائمتي؟', en: 'What is on my list?' }),
  async carryOut({ hands }) {
    const { items } = await hands.read<{ items: ShoppingItem[] }>(PATH);
    return listTold(items.filter(({ bought }) => !bought));
  },
};

function listTold(items: Thing[]): Told {
  const names = items.map(thingInWords);
  if (!names.length) return { result: { ar: 'قائمتك فارغة.', en: 'Your list is empty.' } };
  return { result: { ar: `بقي على قائمتك: ${names.join('، ')}.`, en: `Still on your list: ${names.join(', ')}.` } };
}

function thingInWords({ name, qty, unit }: Thing): string {
  return [qty === 1 && !unit ? '' : qty, unit, name].filter(Boolean).join(' ');
}

const ADDED =
  /(?:ضيف|ضيفي|اضف|add|put) (?<things>.*) (?:على|الى|ل|on|to) (?:قائمه التسوق|القائمه|the shopping list|the list)/;

export function readShopping(words: Word[], _context: Context): Meaning | undefined {
  if (isAll(words, /ماذا على قائمتي \?|what is on my list \?/)) return { wishes: [wish(readList, {})] };
  const found = find(words, ADDED);
  if (!found || found.before.length || found.after.length) return undefined;
  const inner = found.found.slice(1, -2);
  return { wishes: [wish(buy, { items: thingsIn(inner) })] };
}
