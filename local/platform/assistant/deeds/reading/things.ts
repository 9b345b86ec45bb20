import { find, saidIn, type Word } from './words';

/** Something to buy, as a sentence names it. */
export interface Thing {
  name: string;
  qty: number;
  unit: string;
}

const BETWEEN = /,|و|and/;
const AMOUNT = /(?<qty>\d+(?:\.\d+)?) (?<unit>كيلو|kilos?|kg)/;

/** What is listed: "3 كيلو بندورة، خيار". Things need no dictionary: what stands there is their name. */
export function thingsIn(words: Word[]): Thing[] {
  const between = find(words, BETWEEN);
  if (between) return [...thingsIn(between.before), ...thingsIn(between.after)];
  const amount = find(words, AMOUNT);
  const name = saidIn(amount ? [...amount.before, ...amount.after] : words);
  const { qty = 1, unit = '' } = amount?.parts ?? {};
  return name ? [{ name, qty: Number(qty), unit }] : [];
}
