import { roundCents, typedAmount, westernDigits } from '../../../../src/util/number';
import type { Question } from '../question';
import type { Told } from '../told';

/*
 * Things with their prices, as somebody writes them who was asked for them: "parts 35, labour 15", "biscuits 2 × 4".
 */

interface Priced {
  name: string;
  /** As it was written: "2 × 4". */
  figures: string;
  sum: number;
}

export type PriceText = keyof typeof TEXTS;

const PRICED =
  /^(?<name>\D*\p{L}\D*?)\s*[:=-]?\s*(?<figures>(?<count>\d+)\s*[×x*]\s*(?<each>\d+(?:[.,٫]\d+)?)|(?<price>\d+(?:[.,٫]\d+)?))\s*(?:دينار|دنانير|ديناراً|ليرة|ليرات|jd|jod|dinars?)?\.?$/iu;

/** Undefined unless every part of the text is a thing with its price. */
function pricedIn(text: string): Priced[] | undefined {
  const parts = westernDigits(text).split(/[،؛;\n]|,(?!\d)|\s(?:و(?=\p{L})|and\s)/u);
  const priced = parts.filter((part) => part.trim()).map((part) => PRICED.exec(part.trim())?.groups);
  if (!priced.length || priced.includes(undefined)) return undefined;
  return priced.map((found) => {
    const { name = '', figures = '', count = '1', each, price } = found ?? {};
    return { name: name.trim(), figures, sum: Number(count) * (typedAmount(each ?? price ?? '') ?? 0) };
  });
}

const rows = (priced: Priced[]) => priced.map(({ name, figures }) => `${name}: ${figures}`).join('\n');

const TEXTS = {
  /** A line for each thing, and their total. */
  quote(priced: Priced[], business: string): Told {
    const total = roundCents(priced.reduce((sum, each) => sum + each.sum, 0));
    return {
      result: {
        ar: `عرض سعر — ${business}\n${rows(priced)}\nالمجموع بالدينار: ${total}`,
        en: `Price offer — ${business}\n${rows(priced)}\nTotal: ${total} JD`,
      },
    };
  },
  list(priced: Priced[], business: string): Told {
    return {
      result: { ar: `أسعار ${business} بالدينار\n${rows(priced)}`, en: `${business}, prices in JD\n${rows(priced)}` },
    };
  },
  announcement(priced: Priced[], business: string): Told {
    const offers = (of: string) => priced.map(({ name, figures }) => `${name} ${of} ${figures}`);
    return {
      result: {
        ar: `«عرض اليوم عند ${business}: ${offers('بسعر').join('، ')} دينار فقط. أهلاً بكم!»`,
        en: `“Today at ${business}: ${offers('for only').join(', ')} JD. Welcome!”`,
      },
    };
  },
};

/** The text with the prices that the message brings. */
export function textWithPrices(kind: PriceText, { command, businessName }: Question): Told | undefined {
  const priced = pricedIn(command);
  return priced && TEXTS[kind](priced, businessName?.trim() || '____');
}
