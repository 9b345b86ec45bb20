import type { PriceBookEntry } from '../../../../src/platform/endpoints/market-prices';
import { ammanClock } from '../../../../src/util/time';
import type { Texts } from '../told';
import type { Deed } from './deed';
import { isKindOf, isSameThing } from './reading/goods';
import { amountInWords, dayInWords, inARow, say, tellAll } from './wording';

const PATH = '/api/vorla/market-prices';

export const notePrice: Deed<{ name: string; price: number; market?: string }> = {
  name: 'price_note',
  about: 'Keeps the price of something in the price book.',
  takes: {
    name: { type: 'string', description: 'what it is, with its amount, such as "a kilo of tomatoes"' },
    price: { type: 'number', description: 'in dinars' },
    market: { type: 'string', description: 'where it costs that', optional: true },
  },
  sentence: ({ name, price, market }) =>
    say('سجّل سعر {name}: {dinars}{at}', 'Note the price of {name}: {dinars}{at}', {
      name,
      dinars: amountInWords(price),
      at: market && say(' عند {market}', ' at {market}', { market }),
    }),
  async carryOut({ hands }, given) {
    const { name, price, market = '' } = given;
    const kept = await hands.change<{ price: PriceBookEntry }>('POST', PATH, { name, price, market });
    const said = inARow([priceInWords({ name, price }), market, { ar: 'اليوم', en: 'today' }]);
    return {
      result: say('حفظت السعر: {said}.', 'Kept the price: {said}.', { said }),
      receipts: [{ deed: 'price_note', id: kept.price.id, name, given }],
    };
  },
  takeBack: (hands, { id }) => hands.change('POST', PATH, { action: 'delete', id }),
};

function priceInWords({ name, price }: Pick<PriceBookEntry, 'name' | 'price'>): Texts {
  return say('{name} {dinars}', '{name} {dinars}', { name, dinars: amountInWords(price) });
}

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
    // Newest first, each thing once.
    const last = prices.filter((one, place) => prices.findIndex(({ name }) => isSameThing(name, one.name)) === place);
    if (!name)
      return tellAll(
        last.map(priceInWords),
        { ar: 'لا أسعار في دفترك بعد.', en: 'There are no prices in your book yet.' },
        { ar: 'الأسعار في دفترك', en: 'The prices in your book' },
      );
    const asked = last.find((entry) => isKindOf(entry.name, name));
    if (!asked)
      return {
        result: {
          ar: `لا سعر لـ«${name}» في دفترك، وأسعار السوق لا تصلني. اكتب لي ما دفعته فأحفظه.`,
          en: `You have noted no price of ${name} yet, and market prices do not reach me. Tell me what you paid and I will keep it.`,
        },
      };
    const on = dayInWords(ammanClock(asked.createdAt).slice(0, 10));
    return {
      result: say(
        'آخر سعر كتبته: {price}. أسعار السوق اليوم لا تصلني.',
        'The last price you noted: {price}. Today’s market prices do not reach me.',
        { price: inARow([priceInWords(asked), asked.market, on]) },
      ),
    };
  },
  forGuest: () => ({
    words: {
      ar: 'أسعار السوق لا تصلني. سجّل الدخول واكتب لي ما تدفعه، فأحفظه.',
      en: 'Market prices do not reach me. Sign in and tell me what you pay, and I keep it.',
    },
  }),
};
