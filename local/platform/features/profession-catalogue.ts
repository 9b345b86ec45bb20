import type { BilingualText } from '../../../src/platform/endpoints/records';
import { oneSpelling, withoutArticle } from '../../../src/util/spelling';
import type { Profession } from './professions/entry';
import { repairs } from './professions/repairs';
import { trades } from './professions/trades';

export { catalogueAnswers } from './professions/entry';
export { SMALL_BUSINESS_IDEAS } from './professions/trades';

const CATALOGUE = [...trades, ...repairs];

/** By its words, wherever they stand in what people write; the longest name says most. */
export function knownProfession(written: string): Profession | undefined {
  const words = spaced(written);
  const lengthIn = ({ names }: Profession) =>
    Math.max(0, ...names.map((name) => (words.includes(spaced(name)) ? name.length : 0)));
  const [best] = CATALOGUE.toSorted((one, other) => lengthIn(other) - lengthIn(one));
  return best && lengthIn(best) > 0 ? best : undefined;
}

/** In one spelling, and without articles. */
function spaced(text: string): string {
  const words = oneSpelling(text).match(/[\p{L}\p{N}]+/gu) ?? [];
  return ` ${words.map(withoutArticle).join(' ')} `;
}

/** Where to begin with a profession that the catalogue doesn't know. */
export function draftStudy(profession: string): BilingualText[] {
  return [
    text('draft-1', `أساسيات العمل في مهنة «${profession}»`, `The basics of working as “${profession}”`),
    text('draft-2', 'السلامة في مكان العمل', 'Safety at work'),
    text('draft-3', 'التعامل مع الزبائن', 'Dealing with customers'),
  ];
}

function text(id: string, ar: string, en: string): BilingualText {
  return { id, ar, en };
}
