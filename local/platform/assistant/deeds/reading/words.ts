import { westernDigits } from '../../../../../src/util/number';
import { isSameName, oneSpelling } from '../../../../../src/util/spelling';
import { withoutUnseen } from '../../../../../src/util/text';

/*
 * A sentence as its words. What is looked for in it is written in the one spelling, with single blanks: «ذكرني الساعه»,
 * "remind me". A comma, a colon and the end of a sentence are words of their own.
 */

export interface Word {
  /** In the one spelling, with the straight apostrophe; phones write the other one. */
  plain: string;
  /** As it was written, in any digits. */
  said: string;
  /** Whether a blank stood before it, or what says nothing. */
  isApart: boolean;
}

/** A number is a word of its own also behind an Arabic letter: «ب3.5». */
const WORD =
  /\d+(?:[:.,/٫×-]\d+)*%?|[\u0620-\u065f\u066e-\u06d3]+|[\p{L}\p{M}\p{N}]+(?:['’.]\p{L}+)*|[^\s\p{L}\p{M}\p{N}]/gu;
const STOPS = new Map(Object.entries({ '،': ',', '؛': ',', ';': ',', '؟': '?', '&': 'and', b4: 'before' }));
/** Emojis, quotation marks and brackets say nothing. */
const SILENT = /^[^\p{L}\p{N}\p{Sc},.:?!+=×*/÷%-]$/u;

/** «دكرني», «تزكر» */
const REMIND = /^([وت]{0,2})[دز]كر(?=(?:ي?ني|ي|نا)?$)/u;

export function wordsOf(text: string): Word[] {
  const whole = withoutUnseen(text).replace(/\s*\n\s*/g, '. ');
  let end = -1;
  return [...westernDigits(whole).matchAll(WORD)].flatMap(({ 0: found, index }) => {
    const plain = oneSpelling(STOPS.get(found) ?? found)
      .replace('’', "'")
      .replace(REMIND, '$1ذكر');
    if (!plain || SILENT.test(plain)) return [];
    const isApart = index > end;
    end = index + found.length;
    return [{ plain, said: whole.slice(index, end), isApart }];
  });
}

/** The words as one text, to be searched with patterns. */
export function plainOf(words: Word[]): string {
  return words.map(({ plain }) => plain).join(' ');
}

/** The words as they were written, without what only holds them together at the ends. */
export function saidIn(words: Word[]): string {
  const inner = trimmed(words, STOP);
  return inner.map(({ said, isApart }, place) => (place && isApart ? ` ${said}` : said)).join('');
}

/** Without the words at both ends that the pattern finds. */
export function trimmed(words: Word[], pattern: RegExp): Word[] {
  const isKept = ({ plain }: Word) => !pattern.test(plain);
  return words.slice(Math.max(0, words.findIndex(isKept)), words.findLastIndex(isKept) + 1);
}

const STOP = /^[,.:?!-]$/;

/** Without the letters that are written in one with the first word: «وتسعة», «بساعة». */
export function unjoined([first, ...others]: Word[], letters = /^و(?=..)/, instead = ''): Word[] {
  return first ? [{ ...first, plain: first.plain.replace(letters, instead) }, ...others] : [];
}

/** Whether two names are the same, however they are spelled and with or without an article. */
export function isSame(one: string, other: string): boolean {
  const bare = (name: string) => plainOf(trimmed(wordsOf(name), STOP));
  return isSameName(bare(one), bare(other));
}

export interface Found {
  before: Word[];
  found: Word[];
  after: Word[];
  /** What the named parts of the pattern hold. */
  parts: Record<string, string | undefined>;
}

/** The first place at which whole words hold the pattern. */
export function find(words: Word[], pattern: RegExp): Found | undefined {
  return search(words, asWords(pattern).anywhere);
}

/** The pattern where the sentence begins with it. */
export function beginning(words: Word[], pattern: RegExp): Found | undefined {
  return search(words, asWords(pattern).first);
}

function search(words: Word[], pattern: RegExp): Found | undefined {
  const text = plainOf(words);
  const match = pattern.exec(text);
  if (!match?.[0]) return undefined;
  const from = text.slice(0, match.index).split(' ').length - 1;
  const to = from + match[0].split(' ').length;
  return {
    before: words.slice(0, from),
    found: words.slice(from, to),
    after: words.slice(to),
    parts: match.groups ?? {},
  };
}

/** What follows where the sentence begins with the pattern. */
export function after(words: Word[], pattern: RegExp): Word[] | undefined {
  return beginning(words, pattern)?.after;
}

/** All but what the pattern finds, wherever it stands. */
export function without(words: Word[], pattern: RegExp): Word[] {
  const found = find(words, pattern);
  return found ? [...found.before, ...without(found.after, pattern)] : words;
}

/** Whether the whole sentence is the pattern. */
export function isAll(words: Word[], pattern: RegExp): boolean {
  return asWords(pattern).alone.test(plainOf(words));
}

/** What any of the patterns holds. */
export function anyOf(...patterns: RegExp[]): RegExp {
  return new RegExp(patterns.map(({ source }) => source).join('|'));
}

/** One or more of them in a row. */
export function several({ source }: RegExp): RegExp {
  return new RegExp(`(?:${source})(?: (?:${source}))*`, 'u');
}

const patterns = new Map<string, Record<'anywhere' | 'first' | 'alone', RegExp>>();

/** What it finds is whole words. It is known by its text: a pattern inside a function is another object at each call. */
function asWords({ source }: RegExp) {
  const known = patterns.get(source) ?? {
    anywhere: new RegExp(`(?<![^ ])(?:${source})(?![^ ])`, 'u'),
    first: new RegExp(`^(?:${source})(?![^ ])`, 'u'),
    alone: new RegExp(`^(?:${source})$`, 'u'),
  };
  patterns.set(source, known);
  return known;
}
