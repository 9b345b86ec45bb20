import { after, saidIn, type Word } from './words';

/** What the money was for stands behind these. */
const LEADS_TO = /for|on|under|to|at|in|from|a|an|the|:|-|=|,|علي|ع|عند|عن|حق|ثمن|ل|الي|من|في/;
const JOINED = /^(?:عال|لل|بال(?!ون|طو))(?=..)/u;

/** «اشتريتله دوا» */
const BOUGHT = /^(?:اشتريت|جبت|دفعت)(?:ل\S*)?$/;

/** «على التاكسي», «عالتاكسي», «للتاكسي» and "for the taxi" are all the taxi. */
export function withoutLead(words: Word[]): string {
  const rest = words.length > 1 && BOUGHT.test(words[0]?.plain ?? '') ? words.slice(1) : after(words, LEADS_TO);
  if (rest) return withoutLead(rest);
  return saidIn(words).replace(JOINED, 'ال');
}
