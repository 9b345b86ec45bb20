/*
 * What counts as the same word. Most people leave out hamzas, dots and vowel marks, and digits come as the keyboard has
 * them; what is copied also brings signs that nobody sees.
 */

import { UNSEEN } from './text';

/** The forms of each letter and digit, beginning with the one that stands for all. */
const ALIKE = [
  ...['اأإآٱ', 'هة', 'وؤ', 'يىئی', 'كک'],
  ...['0٠۰', '1١۱', '2٢۲', '3٣۳', '4٤۴', '5٥۵', '6٦۶', '7٧۷', '8٨۸', '9٩۹'],
  ...['aàáâãäå', 'cç', 'eèéêë', 'iìíîï', 'nñ', 'oòóôõö', 'uùúûü', 'yýÿ'],
];
const FORMS = new Map(ALIKE.flatMap((forms) => [...forms].map((form) => [form, forms])));
const MARKS = `[${UNSEEN}\\u0300-\\u036f\\u0610-\\u061a\\u0640\\u064b-\\u065f\\u0670\\u06d6-\\u06ed]`;
const ALL_MARKS = new RegExp(MARKS, 'g');

/** The one spelling that stands for all which count as the same: two texts are alike where theirs are equal. */
export function oneSpelling(text: string): string {
  const letters = [...text.toLowerCase().replace(ALL_MARKS, '').trim()];
  return letters.map((letter) => FORMS.get(letter)?.charAt(0) ?? letter).join('');
}

/** Of a pasted page the beginning is enough, and no browser takes a pattern of the whole. */
const LONGEST_SOUGHT = 200;

/** Finds a text in others, however both are spelled. It is made once: to rewrite each of many texts takes far longer. */
export function anySpelling(sought: string): RegExp {
  const letters = [...oneSpelling(sought)].slice(0, LONGEST_SOUGHT).map((letter) => {
    const forms = FORMS.get(letter);
    return forms ? `[${forms}]` : letter.replace(/[\\^$.*+?()[\]{}|/]/, '\\$&');
  });
  return new RegExp(letters.join(`${MARKS}*`), 'iu');
}
