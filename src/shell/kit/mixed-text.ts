import { html, nothing } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { type Direction, directionOf, type Piece, piecesOf } from '../../util/mixed-text';
import { currentLang } from './language';

/** What begins an entry of a list; its further lines stand below its words. */
const LIST_MARK = /^(\s*(?:[-–•*]|\p{Nd}{1,3}[.)-])\s+)(\S.*)$/u;

/** A name such as "LG 8 kg": its codes and units say nothing of a whole line's language, but it keeps its order. */
const LATIN_ALONE = /^[^\u0590-\u08ff]*[A-Za-z][^\u0590-\u08ff]*$/;

/** Space that the browser would draw as one blank. */
const WIDE_SPACE = /^\s|\s\s|\t/;

/** A text that people or the platform wrote, inside a line of the app: a title, a name, a row's details. */
export function mixedText(text: string) {
  return inOneLine(text, () => directionOf(text) ?? (LATIN_ALONE.test(text) ? 'ltr' : pageDirection()));
}

/** A sentence of the app that names something foreign, as a toast does. It is read in the direction of the page. */
export function ownSentence(text: string) {
  // The platform may have answered in the other language altogether.
  return inOneLine(text, () => (ownLetters().test(text) ? pageDirection() : (directionOf(text) ?? pageDirection())));
}

/** A line that is Arabic in both languages. On the English page it would otherwise begin in the middle. */
export function arabicLine(text: string) {
  return guard(
    [text],
    () => html`<span class="arabic-line" lang="ar" dir="rtl">${piecesOf(text, 'rtl').map(drawPiece)}</span>`,
  );
}

/** A message as it was written, each of its lines in the direction of its own words. */
export function mixedLines(text: string) {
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
        const draw = (part: string) => piecesOf(part, direction).map(drawPiece);
        return html`<div dir=${direction} class=${look}>${mark ? html`<span>${draw(mark)}</span>` : nothing}${draw(words)}</div>`;
      });
  });
}

function inOneLine(text: string, direction: () => Direction) {
  return guard([text, currentLang()], () => {
    const dir = direction();
    return html`<bdi dir=${dir}>${piecesOf(text, dir).map(drawPiece)}</bdi>`;
  });
}

function drawPiece({ text, kind }: Piece) {
  if (!kind) return text;
  // An address may hold Arabic words, and they keep their own order.
  if (kind === 'address') return html`<bdi dir="ltr">${text}</bdi>`;
  return html`<bdo dir="ltr" class=${kind}>${text}</bdo>`;
}

function pageDirection(): Direction {
  return currentLang() === 'en' ? 'ltr' : 'rtl';
}

function ownLetters(): RegExp {
  return currentLang() === 'en' ? /[A-Za-z]/ : /[\u0621-\u064a]/;
}
