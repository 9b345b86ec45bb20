import { html } from 'lit-html';

/** Web addresses and phone numbers: in an Arabic line their parts would change places. */
const RUNS_LEFT_TO_RIGHT = /(https?:\/\/\S*[^\s.,:;!?)\]»"'،؛؟]|(?:\+|\b0)\d(?:[ -]?\d){6,})/;

/** A message as it was written, each of its lines in the direction of its own words. */
export function textLines(text: string) {
  return text
    .trimEnd()
    .split('\n')
    .map((line) => html`<div dir="auto">${lineParts(line)}</div>`);
}

function lineParts(line: string) {
  const parts = line.split(RUNS_LEFT_TO_RIGHT);
  return parts.length === 1
    ? line
    : parts.map((part, place) => (place % 2 ? html`<bdi dir="ltr">${part}</bdi>` : part));
}
