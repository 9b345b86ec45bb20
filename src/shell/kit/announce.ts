import { render } from 'lit-html';
import { mixedLines } from './mixed-text';

/** Says a text to who hears the page instead of seeing it; the same text a second time is said again. */
export function announce(text: string): void {
  const line = document.createElement('p');
  render(mixedLines(text), line);
  document.getElementById('said')?.replaceChildren(line);
}
