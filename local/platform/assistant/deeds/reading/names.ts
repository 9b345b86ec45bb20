import { isUnit } from './things';
import { type Word, wordsOf } from './words';

/** How people speak of something that has a name: with a part of it, with other endings, or with more words around it. */

/** Those whose names share most words with what is said, and more than half of it: "call Khaled" is not "call Ahmad". */
export function meantBy<One>(said: Word[], all: One[], nameOf: (one: One) => string, partsOf = stemsOf): One[] {
  const sought = partsOf(said);
  const shared = all.map((one) => {
    const parts = partsOf(wordsOf(nameOf(one)));
    return sought.filter((part) => part && parts.includes(part)).length;
  });
  const most = Math.max(1, sought.length / 2 + 0.1, ...shared);
  const meant = all.filter((_, place) => shared[place] === most);
  // «المقابلة» is «أقابل المشرف».
  return meant.length || partsOf === rootsOf ? meant : meantBy(said, all, nameOf, rootsOf);
}

/** What Arabic words of one root have in common; of others nothing. */
function rootsOf(words: Word[]): string[] {
  const roots = stemsOf(words).map((stem) => stem.replace(/^[اتمني]/u, '').replace(/[اوي]/gu, ''));
  return roots.map((root) => (/^[ء-ي]{2,}$/u.test(root) ? root : ''));
}

export function stemsOf(words: Word[]): string[] {
  return [...new Set(words.map(stemOf).filter(Boolean))];
}

/** «قهوتي» is «القهوة»; little words are none, but «رز» and "tv" are things. */
export function stemOf({ plain }: Word): string {
  const bare = plain.replace(/^و?[بلك]?ال|^و?عال|^و?لل|'s$/u, '');
  const stem = /[ء-ي]/.test(bare)
    ? bare.replace(/(?:ت?(?:ي|نا|ك|ها|هم|هن)|ه|ات)$/, '')
    : bare.replace(/(?<=...)(?:ed|ing)$|s$/, '');
  // «ماي» is water.
  if (LITTLE.test(bare) || (stem !== 'ما' && LITTLE.test(stem)) || isUnit(bare)) return '';
  return stem.length > 2 ? stem : /^\p{L}{2,4}$/u.test(bare) ? bare : '';
}

const LITTLE =
  /^(?:my|the|and|for|are|what|how|much|many|when|where|who|which|take|does|did|have|with|that|this|like|about|to|at|on|in|of|an|me|it|is|we|no|ok|so|by|do|go|if|or|up|us|شو|ايش|كيف|متي|وين|مين|كم|قديش|اذا|علي|عند|كان|بدو|اللي|هو|هي|من|مع|عن|في|ما|لا|يا|كل|لو|بس|اه|او|ان|مش|مو)$/;
