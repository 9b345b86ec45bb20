import { isUsualExpense, isUsualGood } from '../reading/goods';
import { numberAt } from '../reading/numbers';
import { isUnit } from '../reading/things';
import { spansIn } from '../reading/when';
import type { Word } from '../reading/words';
import type { Kind } from './examples';

/**
 * By what the models know a sentence: its words, pieces of them, and what the strict readers take each for. A sign is a
 * number made of all that, since learning sees millions of them. A guess says to which part each word belongs, or 0.
 */
export interface Signs {
  /** Of each word, where nothing is known of the sentence yet. */
  words: number[][];
  /** Of the whole sentence. */
  sentence: (guess: number[]) => number[];
  /** Of each word in a sentence of this kind. */
  asked: (kind: Kind, guess: number[]) => number[][];
}

/** What a word shows by itself. */
export interface Shape {
  word: number;
  /** What is left of it in any dialect. */
  bones: number;
  /** What the readers take it for. */
  is: number;
  /** Its first letters, from one to four. */
  begins: number[];
  ends: number[];
  /** Each three and four letters in a row. */
  letters: number[];
}

/** Who reads thousands of sentences keeps the shapes, since the same words stand in most of them. */
export function signsOf(said: Word[], shapes: Map<string, Shape> = new Map()): Signs {
  const all = said.map(({ plain }) => {
    const shape = shapes.get(plain) ?? shapeOf(plain);
    shapes.set(plain, shape);
    return shape;
  });
  const words = all.map((_, place) => signsOfWord(all, place));
  return {
    words,
    sentence: (guess) => signsOfSentence(all, guess),
    asked: (kind, guess) => {
      const asked = numberOf(kind);
      return words.map((word, place) => word.concat(signsOfAsked(all, place, guess, asked)));
    },
  };
}

function shapeOf(plain: string): Shape {
  const word = plain.replace(/\d/g, '0');
  const whole = `^${word}$`;
  const inside = (length: number) =>
    Array.from({ length: Math.max(0, whole.length - length + 1) }, (_, from) => whole.slice(from, from + length));
  return {
    word: numberOf(word),
    bones: numberOf(bonesOf(word)),
    is: numberOf(takenFor(plain)),
    begins: [1, 2, 3, 4].map((length) => numberOf(word.slice(0, length))),
    ends: [1, 2, 3, 4].map((length) => numberOf(word.slice(-length))),
    letters: [...inside(3), ...inside(4)].map(numberOf),
  };
}

/** Without vowels, and with one letter for all that dialects write for one another. */
function bonesOf(word: string): string {
  const alike = [...word].map((letter) => ALIKE[letter] ?? letter).join('');
  return alike.slice(0, 1) + alike.slice(1).replace(/[اويهءaeiouh]/g, '');
}

const ALIKE: Record<string, string> = { ث: 'ت', ط: 'ت', ذ: 'د', ظ: 'ض', ص: 'س', گ: 'ك', ق: 'ك', چ: 'ك' };

/** Which day it is doesn't matter to whether a word says when. */
const NOW = { today: '2027-01-03', now: '10:00' };
const MONEY =
  /^[وبل]?(?:دينار\S*|دنانير|ليره?|ليرا|ليرات|ليرتين|نيره?|نيرات|قرش|قروش|فلس|jds?|jods?|dinars?|piast(?:re|er)s?|fils)$/;

export function takenFor(plain: string): string {
  const alone = (text: string): Word[] => [{ plain: text, said: text, isApart: true }];
  if (MONEY.test(plain)) return 'money';
  if (isUnit(plain)) return 'unit';
  if (numberAt(alone(plain.replace(/^[وبل](?=..)/u, '')))) return 'number';
  if (/^\p{P}$/u.test(plain)) return 'stop';
  if (isUsualGood(plain)) return 'good';
  if (isUsualExpense(plain)) return 'expense';
  const when = spansIn(alone(plain), NOW)[0]?.when;
  if (!when) return '';
  const { days, times, part, rhythm } = when;
  return `time ${[days.length > 0, times.length > 0, Boolean(part), Boolean(rhythm)]}`;
}

function numberOf(text: string): number {
  let number = 0;
  for (let at = 0; at < text.length; at++) number = mix(number, text.charCodeAt(at));
  return number;
}

/** One number of several, whose order matters. */
function mix(one: number, two: number, three = 0): number {
  let number = Math.imul(one ^ 0x811c9dc5, 0x9e3779b1);
  number = Math.imul(number ^ (number >>> 15) ^ two, 0x85ebca6b);
  number = Math.imul(number ^ (number >>> 13) ^ three, 0xc2b2ae35);
  return number ^ (number >>> 16);
}

/** Each sign is below this. */
export const SIGNS = 1 << 19;

/** What a number says depends on its place in the list. */
function inPlace(numbers: number[], kind = 0): number[] {
  return numbers.map((number, place) => mix(place, number, kind) & (SIGNS - 1));
}

/** What no reader takes for anything. */
const PLAIN = numberOf('');
/** Stands before the first word, and behind the last one. */
const END: Shape = { ...shapeOf('\n'), is: numberOf('\n') };

function signsOfWord(all: Shape[], place: number): number[] {
  const at = (away: number) => all[place + away] ?? END;
  const [before, own, after] = [at(-1), at(0), at(1)];
  return inPlace([
    ...[0, Math.min(place, 3), before.bones, own.bones, after.bones],
    ...[after.is, mix(before.is, own.is), mix(own.is, after.is), mix(before.is, own.is, after.is)],
    ...[at(-2).ends[1] as number, before.ends[1] as number, after.begins[1] as number, at(2).begins[1] as number],
    ...own.begins,
    ...own.ends,
  ]);
}

function signsOfAsked(all: Shape[], place: number, guess: number[], kind: number): number[] {
  const at = (away: number) => all[place + away] ?? END;
  const [before, own, after] = [at(-1), at(0), at(1)];
  const part = guess[place] as number;
  return inPlace(
    [
      ...[0, before.word, own.word, after.word, mix(at(-2).word, before.word), mix(after.word, at(2).word)],
      ...[own.bones, own.begins[1] as number, mix(before.is, own.is)],
      ...[at(-2).ends[1] as number, before.ends[1] as number, after.begins[1] as number, at(2).begins[1] as number],
      // An expense has one amount: a second number is something else.
      ...[mix(part, partsIn(guess.slice(0, place))), mix(part, partsIn(guess.slice(place + 1)))],
    ],
    kind,
  );
}

function signsOfSentence(all: Shape[], guess: number[]): number[] {
  const bones = all.map((shape) => shape.bones);
  const is = all.map((shape) => shape.is);
  /** «ذكرني <time> <time> <good>» is like many others. */
  const frame = all
    .map((shape) => (shape.is === PLAIN ? shape.word : shape.is))
    .filter((one, at, all) => one !== all[at - 1]);
  const begins = guess.flatMap((part, place) => (part && part !== guess[place - 1] ? [place] : []));
  const groups = [
    ...[bones, is, all.flatMap(({ letters }) => letters)],
    ...[inTwos(bones), inTwos(frame), frame.map((one, at) => mix(one, frame[at + 2] ?? 0))],
    ...[[0], [Math.min(all.length, 12)], [[...new Set(is)].reduce((sum, one) => sum + one, 0)], [partsIn(guess)]],
    // What leads to each part, and how that begins.
    begins.map((place) => mix(guess[place] as number, (all[place - 1] ?? END).bones)),
    begins.map((place) => mix(guess[place] as number, all[place]?.begins[0] as number)),
  ];
  return [...new Set(groups.flatMap((numbers, group) => numbers.map((one) => mix(group, one) & (SIGNS - 1))))];
}

function inTwos(all: number[]): number[] {
  return [0, ...all].map((one, at) => mix(one, all[at] ?? 0));
}

/** All of them as one number. */
function partsIn(guess: number[]): number {
  return guess.reduce((found, part) => found | (1 << part), 0);
}
