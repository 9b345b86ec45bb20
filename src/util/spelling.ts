/*
 * What counts as the same word. Most people leave out hamzas, dots and vowel marks, and digits come as the keyboard has
 * them; what is copied also brings signs that nobody sees.
 */

import { cut, UNSEEN } from './text';

/** The forms of each letter and digit, beginning with the one that stands for all. */
const ALIKE = [
  ...['اأإآٱ', 'هة', 'وؤ', 'يىئی', 'كک'],
  ...['0٠۰', '1١۱', '2٢۲', '3٣۳', '4٤۴', '5٥۵', '6٦۶', '7٧۷', '8٨۸', '9٩۹'],
  ...['aàáâãäå', 'cç', 'eèéêë', 'iìíîï', 'nñ', 'oòóôõö', 'uùúûü', 'yýÿ'],
];
const FORMS = new Map(ALIKE.flatMap((forms) => [...forms].map((form) => [form, forms])));
const MARKS = `${UNSEEN}\\u0300-\\u036f\\u0610-\\u061a\\u0640\\u064b-\\u065f\\u0670\\u06d6-\\u06ed`;
const ALL_MARKS = new RegExp(`[${MARKS}]`, 'g');

/** The one spelling that stands for all which count as the same: two texts are alike where theirs are equal. */
export function oneSpelling(text: string): string {
  const letters = [...text.toLowerCase().replace(ALL_MARKS, '').trim()];
  return letters.map((letter) => FORMS.get(letter)?.charAt(0) ?? letter).join('');
}

/** Whether two names, each in the one spelling, differ at most by an article: «أكل» and «الأكل» are one category. */
export function isSameName(one: string, other: string): boolean {
  return one === other || one === `ال${other}` || `ال${one}` === other;
}

/** Takes a word in the one spelling. */
export function withoutArticle(word: string): string {
  return word.replace(/^ال(?=..)/u, '');
}

/** Of a pasted page the beginning is enough, and no browser takes a pattern of the whole. */
const LONGEST_SOUGHT = 200;
/** A phone number is written in one piece or in groups, and each is found by the other. */
const LONG_NUMBER = /(\d(?:[\s-]*\d){5,})/;

/** Finds a text in others, however both are spelled. It is made once: to rewrite each of many texts takes far longer. */
export function anySpelling(sought: string): RegExp {
  const letters = [...oneSpelling(sought)].slice(0, LONGEST_SOUGHT).join('');
  const parts = letters
    .split(LONG_NUMBER)
    .map((part, place) => (place % 2 ? formsOf(part.replace(/\D/g, ''), `-\\s${MARKS}`) : formsOf(part, MARKS)));
  return new RegExp(parts.filter(Boolean).join(`[${MARKS}]*`), 'iu');
}

/** A pattern for letters in any of their forms, and for the signs that a text may have between them. */
function formsOf(letters: string, between: string): string {
  return [...letters]
    .map((letter) => {
      const forms = FORMS.get(letter);
      return forms ? `[${forms}]` : letter.replace(/[\\^$.*+?()[\]{}|/]/, '\\$&');
    })
    .join(`[${between}]*`);
}

/** Where a text holds what is sought, or -1. */
export type PlaceIn = (text: string) => number;

/**
 * What is found of a text as it was typed; only where that is nothing, what holds each of its words, in any order.
 * `find` looks through all there is.
 */
export function findSpelled<Found>(sought: string, find: (placeIn: PlaceIn) => Found[]): Found[] {
  const typed = anySpelling(sought);
  const found = find((text) => text.search(typed));
  if (found.length) return found;
  // The longest is the rarest, and says best where they stand.
  const [rarest, ...others] = wordsOf(sought)
    .sort((one, other) => other.length - one.length)
    .map(anyArticle);
  return rarest ? find((text) => (others.every((word) => word.test(text)) ? text.search(rarest) : -1)) : [];
}

function wordsOf(sought: string): string[] {
  return cut(oneSpelling(sought), LONGEST_SOUGHT).match(/[\p{L}\p{M}\p{N}]+/gu) ?? [];
}

const ARTICLE = anySpelling('ال').source;

/** Finds a word with and without its article. A short one counts where a word begins: inside of others it stands everywhere. */
function anyArticle(word: string): RegExp {
  const bare = withoutArticle(word);
  const pattern = anySpelling(bare);
  return bare.length > 2 ? pattern : new RegExp(`(?<!\\p{L}\\p{M}*)(?:${ARTICLE})?${pattern.source}`, 'iu');
}
