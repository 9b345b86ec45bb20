import { html, nothing, type TemplateResult } from 'lit-html';
import { mixedText } from './mixed-text';

/*
 * Lines of a panel's rows that the app makes of names and numbers. They are read in the direction of the page, whatever
 * the names in them are written in.
 */

export function priced(name: string, price: number): TemplateResult {
  return html`${mixedText(name)} — ${price}`;
}

/** What is known of a record, in one line: a text that people wrote, or one of the app's own. */
export function facts(...known: (Part | false | null | undefined)[]): TemplateResult {
  return joined(known.filter(Boolean) as Part[], ' · ');
}

/** A name, and what is said of it. */
export function dashed(...parts: (Part | false | null | undefined)[]): TemplateResult {
  return joined(parts.filter(Boolean) as Part[], ' — ');
}

/** Several short texts that people wrote. */
export function listed(entries: string[]): TemplateResult | undefined {
  return entries.length > 0 ? joined(entries, '، ') : undefined;
}

type Part = string | TemplateResult;

function joined(parts: Part[], sign: string): TemplateResult {
  return html`${parts.map((part, place) => [place ? sign : nothing, typeof part === 'string' ? mixedText(part) : part])}`;
}
