import { html, nothing, type TemplateResult } from 'lit-html';
import { mixedText } from '../shell/kit/mixed-text';

/*
 * Lines of a panel's rows that the app makes of names and numbers. They are read in the direction of the page, whatever
 * the names in them are written in.
 */

export function priced(name: string, price: number): TemplateResult {
  return html`${mixedText(name)} — ${price}`;
}

/** What is known of a record, in one line: a text that people wrote, or one of the app's own. */
export function facts(...known: (string | TemplateResult | false | null | undefined)[]): TemplateResult {
  const parts = known.filter(Boolean);
  return html`${parts.map((part, place) => [place ? ' · ' : nothing, typeof part === 'string' ? mixedText(part) : part])}`;
}
