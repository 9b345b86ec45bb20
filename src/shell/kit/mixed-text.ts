import { html, nothing } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import type { Lang } from '../../store/app-state';
import { type Direction, directionOf, isLatinAlone, type Piece, piecesOf } from '../../util/mixed-text';
import { asText } from '../../util/text';
import { currentLang } from './language';

/** What begins an entry of a list; its further lines stand below its words. */
const LIST_MARK = /^(\s*(?:[-–•*]|\p{Nd}{1,3}[.)-])\s+)(\S.*)$/u;

const LATIN_LETTER = /[A-Za-z]/;
const ARABIC_LETTER = /[\u0621-\u064a]/;
/** Arabic words that follow each other. */
const ARABIC_WORDS = /([\u0621-\u0652]+(?:\s+[\u0621-\u0652]+)*)/;

/** Space that the browser would draw as one blank. */
const WIDE_SPACE = /^\s|\s\s|\t/;

/** A text that people or the platform wrote, inside a line of the app: a title, a name, a row's details. */
export function mixedText(written: string) {
  const text = asText(written);
  return inOneLine(text, () => directionOf(text) ?? (isLatinAlone(text) ? 'ltr' : pageDirection()));
}

/** A sentence of the app that names something foreign, as a toast does. It is read in the direction of the page. */
export function ownSentence(written: string) {
  const text = asText(written);
  // The platform may have answered in the other language altogether.
  return inOneLine(text, () => (ownLetters().test(text) ? pageDirection() : (directionOf(text) ?? pageDirection())));
}

/** A line that is Arabic in both languages. On the English page it would otherwise begin in the middle. */
export function arabicLine(text: string) {
  return guard([text], () => html`<span class="arabic-line" lang="ar" dir="rtl">${drawPieces(text, 'rtl')}</span>`);
}

/** A message as it was written, each of its lines in the direction of its own words. */
export function mixedLines(written: string) {
  const text = asText(written);
  return guard([text, currentLang()], () => {
    // What a line of numbers alone follows.
    const usual = directionOf(text) ?? pageDirection();
    return text
      .trimEnd()
      .split('\n')
      .map((line) => {
        const direction = directionOf(line) ?? usual;
        const [, mark = '', words = line] = LIST_MARK.exec(line) ?? [];
        const look = `${mark ? 'item' : ''} ${WIDE_SPACE.test(line) ? 'spaced' : ''}`;
        return html`<div dir=${direction} lang=${foreignLang(line, direction)} class=${look}>${
          mark ? html`<span>${drawPieces(mark, direction)}</span>` : nothing
        }${line.trim() ? drawPieces(words, direction) : html`<br>`}</div>`;
      });
  });
}

function inOneLine(text: string, direction: () => Direction) {
  return guard([text, currentLang()], () => {
    const dir = direction();
    return html`<bdi dir=${dir} lang=${foreignLang(text, dir)}>${drawPieces(text, dir)}</bdi>`;
  });
}

function drawPieces(line: string, direction: Direction) {
  return piecesOf(line, direction).map((piece) => drawPiece(piece, direction));
}

function drawPiece({ text, kind }: Piece, direction: Direction) {
  if (!kind) return direction === 'ltr' && ARABIC_LETTER.test(text) ? withArabicNamed(text) : breakable(text);
  // An address may hold Arabic words, and they keep their own order.
  if (kind === 'address') return html`<bdi dir="ltr">${breakable(text)}</bdi>`;
  const lang = direction === 'rtl' && LATIN_LETTER.test(text) ? 'en' : nothing;
  return html`<bdo dir="ltr" lang=${lang} class=${kind}>${breakable(text)}</bdo>`;
}

/*
 * Screen readers take the voice of the language that stands in the page, and the English one is silent at Arabic
 * letters.
 */

/** The language of a line whose letters are not the page's. */
function foreignLang(line: string, direction: Direction): Lang | typeof nothing {
  if (direction === pageDirection()) return nothing;
  if (direction === 'rtl') return ARABIC_LETTER.test(line) ? 'ar' : nothing;
  return LATIN_LETTER.test(line) ? 'en' : nothing;
}

function withArabicNamed(text: string) {
  return text
    .split(ARABIC_WORDS)
    .map((part, place) => (place % 2 ? html`<span lang="ar">${breakable(part)}</span>` : breakable(part)));
}

/** So many letters without a space; a browser needs seconds to break a longer run of joined ones. */
const RUN_LENGTH = 500;
const LONG_RUN = new RegExp(`\\S{${RUN_LENGTH}}(?=\\S)`, 'g');

function breakable(text: string) {
  const runs = text.length > RUN_LENGTH ? [...text.matchAll(LONG_RUN)] : [];
  if (runs.length === 0) return text;
  const characters = new Intl.Segmenter().segment(text);
  const ends = runs.flatMap(({ index }) => characters.containing(index + RUN_LENGTH)?.index ?? []);
  return [0, ...ends].map((start, place) => [place ? html`<wbr>` : nothing, text.slice(start, ends[place])]);
}

function pageDirection(): Direction {
  return currentLang() === 'en' ? 'ltr' : 'rtl';
}

function ownLetters(): RegExp {
  return currentLang() === 'en' ? LATIN_LETTER : ARABIC_LETTER;
}
