import { after, saidIn, type Word } from './words';

/** What the money was for stands behind these. */
const LEADS_TO = /for|on|under|to|at|in|from|a|an|the|:|-|=|,|علي|ع|عند|عن|حق|ثمن|ل|الي|من|في/;
const JOINED = /^(?:عال|لل|بال(?!ون|طو))(?=..)/u;

/** «على التاكسي», «عالتاكسي», «للتاكسي» and "for the taxi" are all the taxi. */
export function withoutLead(words: Word[]): string {
  const rest = after(words, LEADS_TO);
  return rest ? withoutLead(rest) : saidIn(words).replace(JOINED, 'ال');
}
