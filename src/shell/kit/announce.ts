import { render } from 'lit-html';
import { mixedLines } from './mixed-text';

/** By then a screen reader has taken the text; read in passing, it would say everything twice. */
const TAKEN_MS = 5000;

/** Says a text to who hears the page instead of seeing it; the same text a second time is said again. */
export function announce(text: string): void {
  const line = document.createElement('p');
  render(mixedLines(text), line);
  document.getElementById('said')?.replaceChildren(line);
  setTimeout(() => line.remove(), TAKEN_MS);
}
