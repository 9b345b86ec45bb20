/*
 * How a line that mixes Arabic and Latin is read. A browser by itself takes the line's first letter for the direction of
 * the whole, and lets the parts of a phone number or of a name change places beside Arabic words.
 */

import { UNSEEN } from './text';

export type Direction = 'rtl' | 'ltr';

/** A piece of a line; one with a `kind` is read from left to right, whatever stands around it. */
export interface Piece {
  text: string;
  kind?: Kind;
}

type Kind = 'address' | 'number' | 'words';

/** What is read from right to left; the digits of these scripts are not. */
const RTL = '\\u0590-\\u065f\\u066d-\\u06ef\\u06fa-\\u08ff\\ufb1d-\\ufdff\\ufe70-\\ufefc';
const RTL_LETTER = new RegExp(`[${RTL}]`);
const RTL_WORDS = new RegExp(`[${RTL}]+`, 'g');
const ADDRESS = '(?:https?://|www\\.)\\S+';
const ADDRESSES = new RegExp(ADDRESS, 'g');
/** A name of several words counts as one, or a film's title would turn the Arabic sentence around it. */
const LATIN_WORDS =
  /(?<![\p{L}\p{N}_.@/\\-])(?:\p{Lu}[\p{L}'’]*(?: (?:[a-z]{1,3} ){0,2}\p{Lu}[\p{L}'’]*)*|\p{L}[\p{L}'’]*)(?![\p{L}\p{N}_@/\\]|\.\p{L})/gu;
/** Codes, currencies and units say nothing of a line's language. */
const CODE = /^(?:\p{Lu}{2,3}|[kcm]m|kg|ml)$/u;

const BEGINS_ARABIC = new RegExp(`^[^\\p{L}]*[${RTL}]`, 'u');
const ENGLISH = /\b(?:a|an|and|are|at|for|from|in|is|me|my|of|on|the|to|with|you)\b/;

/** The direction of most of a text's words; none where it could be either. */
export function directionOf(text: string): Direction | undefined {
  const words = text.replace(ADDRESSES, ' ');
  const arabic = words.match(RTL_WORDS)?.length ?? 0;
  const latin =
    words
      .replace(RTL_WORDS, ' ')
      .match(LATIN_WORDS)
      ?.filter((word) => !CODE.test(word)).length ?? 0;
  if (arabic > latin) return 'rtl';
  // Names stand in sentences of either language, these words only in an English one. However long a name is, what it
  // names may stand before it, as in "بطاقة Loyalty card (10% off)".
  const isOpen = arabic === latin || BEGINS_ARABIC.test(words);
  return isOpen && !ENGLISH.test(words) ? undefined : 'ltr';
}

/**
 * Whether a text is nothing but Latin, such as "LG 8 kg" or "7/1 30g + 8/0 60g". Its codes and units say nothing of a
 * whole line's language, but it keeps its order.
 */
export function isLatinAlone(text: string): boolean {
  return /[A-Za-z]/.test(text) && !RTL_LETTER.test(text);
}

/** What is nothing but numbers and their signs, such as "60 + 40". With Arabic digits it is written from the right. */
const FORMULA = /^(?=.*[0-9])(?=.*(?:[+×x÷*=]| [-/] ))[0-9 .,/()+×x÷*=-]+$/;

/** The pieces of one line that is read in the given direction. */
export function piecesOf(line: string, direction: Direction): Piece[] {
  if (direction === 'rtl' && FORMULA.test(line)) return [{ text: line, kind: 'number' }];
  if (direction === 'rtl' && isLatinAlone(line)) return [{ text: line, kind: 'words' }];
  const pieces: Piece[] = [];
  const isMixed = RTL_LETTER.test(line);
  let end = 0;
  for (const run of runsOf(line)) {
    const { from, to } = trimmed(line, run);
    const text = line.slice(from, to);
    if (keepsItsOrder(text, run.kind, direction, isMixed)) continue;
    if (from > end) pieces.push({ text: line.slice(end, from) });
    pieces.push({ text, kind: run.kind });
    end = to;
  }
  if (end < line.length) pieces.push({ text: line.slice(end) });
  return pieces;
}

/** A browser reads it rightly without help. */
function keepsItsOrder(text: string, kind: Kind, direction: Direction, isMixed: boolean): boolean {
  if (direction === 'rtl') return /^[0-9]+(?:[.,:/][0-9]+)*$/.test(text) || JOINED.test(text);
  // From left to right only a number beside Arabic words changes places, and only one in groups could break.
  return kind === 'words' || (!isMixed && !/[ -]/.test(text));
}

interface Run {
  from: number;
  to: number;
  kind: Kind;
}

const MEASURES =
  'دينار|دنانير|قرش|قروش|ليرة|ريال|درهم|دولار|يورو|كيلو|كغ|غرام|لتر|متر|دقيقة|دقائق|ساعة|ساعات|يوم|أيام|شهر|أشهر|سنة|سنوات|مرة|مرات|حبة|حبات';
const NUMBER = '\\p{Nd}[\\p{Nd}.,]{0,12}';
/** What may be a phone number, a date or a code, and not a range. */
const SIX_DIGITS = '(?:[^\\p{Nd}]*\\p{Nd}){6}';
const YEAR = '(?:19|20)[0-9]{2}';
const CLOCK_TIME = '[0-9]{1,2}:[0-9]{2}';
/** A dose, a sum or a range, such as 1×3, 2-0-1 or 5-7: its signs are read as the words around it are. */
const JOINED = new RegExp(
  `^(?:${NUMBER}(?:[+×÷*–]${NUMBER})+|(?!${SIX_DIGITS})${NUMBER}(?:-${NUMBER})+|${NUMBER}=${NUMBER}|${YEAR}-${YEAR}|${CLOCK_TIME}-${CLOCK_TIME})$`,
  'u',
);
const WESTERN = '[0-9][0-9.,]{0,12}';
const SUM = `(?:${WESTERN} ?[-+×x÷*/] ?){1,6}${WESTERN}`;
/** Sizes or amounts, such as 38 40 42 44; the groups of a phone number are longer, or begin with 0. */
const LIST = '(?![0٠۰])\\p{Nd}{1,2}(?: \\p{Nd}{1,2}){2,8}(?![ -]?\\p{Nd})';
/** Numbers that belong together, or that no Latin name before them takes in. Each is looked for in a few characters. */
const NUMBERS = [
  // An IBAN.
  '\\p{Lu}{2}\\p{Nd}{2}(?: ?[\\p{Lu}\\p{Nd}]{4}){2,7}(?: ?[\\p{Lu}\\p{Nd}]{1,3})?(?![\\p{L}\\p{Nd}])',
  // The groups of a phone, card or order number.
  `(?!${LIST})\\+?(?:\\((?=[+\\p{Nd}]{1,5}\\)))?\\+?(?:0\\p{Nd}{1,2} - )?(?:\\p{Nd}(?:\\) ?| \\(|[ -])?){5,18}\\p{Nd}(?![-/:._]?[\\p{L}\\p{Nd}])`,
  // *123#, which phones dial.
  '\\*[\\p{Nd}*]{2,20}#',
  // 12 × 4 = 48
  `${SUM} ?= ?${WESTERN}|${WESTERN} ?= ?${SUM}`,
  // 5 kg, 10:30 AM
  `(?:(?<![${RTL}])[-+])?\\p{Nd}[\\p{Nd}.,:]{0,12} (?!x \\p{Nd})(?:\\p{Lu}{2,3}|[\\p{Ll}°]{1,2}\\p{Lu}?)(?![\\p{L}\\p{Nd}])`,
  // The price in "Netflix 12 دينار", the dose in "Panadol 1 × 3", the place in "2- Nutella 3- بيض".
  `\\p{Nd}(?:[\\p{Nd}.,:/-]{0,12}\\p{Nd})?(?= (?:${MEASURES}|[+×x÷*/] \\p{Nd})|[-_+×÷*=/–](?:[ ${RTL}]|$))`,
];
/**
 * The sign in Panadol/بندول, حليب/Nido or "KitKat- شوكولاتة" belongs to the line, and that of the blood group O- to its
 * letter.
 */
const LATIN = `(?![-_+/–][${RTL}]|(?<=[\\p{Ll}\\p{Nd}])[-_] |(?<=[${RTL})\\]])[^\\p{L}\\p{Nd}])[^\\s()[\\]{}${RTL}${UNSEEN}]`;
/** The sign in "خبز ×2" belongs to neither. */
const JOINING = '[+×÷*=:/](?=\\p{Nd})';
const TOKENS = new RegExp(
  `(${ADDRESS})|(${NUMBERS.join('|')})|([()[\\]{}])|["'“”«]|${JOINING}|(?:${LATIN}|\\(${LATIN}*\\)|\\[${LATIN}*\\])+|([${RTL}]+)`,
  'gu',
);
/** What stands in brackets behind a Latin name and belongs to it, as in "Galaxy A15 (6 GB RAM)". */
const IN_BRACKETS = new RegExp(`\\([^()[\\]{}${RTL}]+\\)|\\[[^()[\\]{}${RTL}]+\\]`, 'uy');
/** A code such as INV-2024/001 stands on one line, as a number does. */
const NUMBER_CODE = /^(?=.{0,12}\p{Nd})[\p{L}\p{Nd}]{1,12}(?:[-/][\p{L}\p{Nd}]{1,12}){1,4}$/u;
const LETTER = /\p{L}/u;
const DIGIT = /\p{Nd}/u;

/** Where the line is read from left to right. */
function runsOf(line: string): Run[] {
  const runs: Run[] = [];
  /** The Latin words that just went by; more of them, and a number, go with them. */
  let words: Run | undefined;
  let signBetween = false;
  let end = 0;
  for (const { 0: token, 1: address, 2: number, 3: bracket, 4: arabic, index: from } of line.matchAll(TOKENS)) {
    if (from < end) continue;
    const to = from + token.length;
    const isWord = !address && !number && !arabic && LETTER.test(token);
    const isNumber = number || (!arabic && DIGIT.test(token));
    if (bracket) {
      end = words ? endOfBrackets(line, from) : 0;
      if (words && end) words.to = end;
      else words = undefined;
    } else if (isTimes(line, from)) {
      runs.push({ from, to, kind: 'words' });
    } else if (words && (isWord || (isNumber && !number && !signBetween))) {
      words.to = to;
      words.kind = 'words';
    } else if (address || isWord || isNumber) {
      const run: Run = {
        from,
        to,
        kind: address ? 'address' : isWord && !NUMBER_CODE.test(token) ? 'words' : 'number',
      };
      runs.push(run);
      words = isWord ? run : undefined;
    } else if (arabic) words = undefined;
    signBetween = !isWord && !isNumber;
  }
  return runs;
}

/** The letter in "1 x 3" is a sign. */
function isTimes(line: string, from: number): boolean {
  return /^\p{Nd} [xX] \p{Nd}$/u.test(line.slice(from - 2, from + 3));
}

function endOfBrackets(line: string, from: number): number {
  IN_BRACKETS.lastIndex = from;
  return IN_BRACKETS.test(line) ? IN_BRACKETS.lastIndex : 0;
}

/** Without the marks at its end that belong to the sentence. */
function trimmed(line: string, { from, to }: Run): { from: number; to: number } {
  const opened = /[([{]/.test(line.slice(from, to));
  let end = to;
  while (end > from + 1 && (opened ? /[.,:;!?…،؛؟"'”»*]/ : /[.,:;!?…،؛؟"'”»*)\]}]/).test(line.charAt(end - 1))) end--;
  return { from, to: end };
}
