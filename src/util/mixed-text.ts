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

/** The pieces of one line that is read in the given direction. */
export function piecesOf(line: string, direction: Direction): Piece[] {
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
  if (direction === 'rtl') return /^[0-9]+(?:[.,:/][0-9]+)*$/.test(text);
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
/** Numbers that belong together, or that no Latin name before them takes in. Each is looked for in a few characters. */
const NUMBERS = [
  // An IBAN.
  '\\p{Lu}{2}\\p{Nd}{2}(?: ?[\\p{Lu}\\p{Nd}]{4}){2,7}(?: ?[\\p{Lu}\\p{Nd}]{1,3})?(?![\\p{L}\\p{Nd}])',
  // The groups of a phone, card or order number.
  '[+(]{0,2}(?:0\\p{Nd}{1,2} - )?(?:\\p{Nd}(?:\\) ?| \\(|[ -])?){5,18}\\p{Nd}(?![-/:._]?[\\p{L}\\p{Nd}])',
  // 12 × 4 = 48
  `(?:${NUMBER} ?[-+×÷*/] ?){1,6}${NUMBER} ?= ?${NUMBER}`,
  // 1080 × 1920, 3 / 10. In a sentence "5 - 7" is from 5 to 7, and read as its words are; alone it is a formula.
  `${NUMBER}(?: [+×x÷*/] ${NUMBER}){1,6}(?![-/:]?\\p{Nd})`,
  `^${NUMBER}(?: [-+] ${NUMBER}){1,6}$`,
  // 5 kg, 10:30 AM
  '[-+]?\\p{Nd}[\\p{Nd}.,:]{0,12} (?:\\p{Lu}{2,3}|[\\p{Ll}°]{1,2}\\p{Lu}?)(?![\\p{L}\\p{Nd}])',
  // The price in "Netflix 12 دينار".
  `${NUMBER}(?= (?:${MEASURES}))`,
];
const LATIN = `[^\\s()[\\]{}${RTL}${UNSEEN}]`;
const TOKENS = new RegExp(
  `(${ADDRESS})|(${NUMBERS.join('|')})|([()[\\]{}])|["'“”«]|(?:${LATIN}|\\(${LATIN}*\\)|\\[${LATIN}*\\])+|([${RTL}]+)`,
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

function endOfBrackets(line: string, from: number): number {
  IN_BRACKETS.lastIndex = from;
  return IN_BRACKETS.test(line) ? IN_BRACKETS.lastIndex : 0;
}

/** What an Arabic file name may have before its ending. */
const ENDS_NAME = new RegExp(`[${RTL})\\]]`);

/** Without the marks that belong to the words around it: a sentence's at its end, the point in an Arabic file name. */
function trimmed(line: string, { from: first, to }: Run): { from: number; to: number } {
  const isEnding = /^\.\p{L}/u.test(line.slice(first, first + 2)) && ENDS_NAME.test(line.charAt(first - 1));
  const from = isEnding ? first + 1 : first;
  const opened = /[([{]/.test(line.slice(from, to));
  let end = to;
  while (end > from + 1 && (opened ? /[.,:;!?…،؛؟"'”»*]/ : /[.,:;!?…،؛؟"'”»*)\]}]/).test(line.charAt(end - 1))) end--;
  return { from, to: end };
}
