import { html, nothing, render, type TemplateResult } from 'lit-html';
import { mixedText } from './mixed-text';

/*
 * Lines of a panel's rows that the app makes of names and numbers. They are read in the direction of the page, whatever
 * the names in them are written in.
 */

type Part = string | TemplateResult;

/** What is known of a record, in one line: texts that people wrote, and the app's own. */
export function facts(...known: (Part | false | null | undefined)[]): TemplateResult | undefined {
  return joined(known, ' · ');
}

/** A name, and what is said of it. */
export function dashed(...parts: (Part | false | null | undefined)[]): TemplateResult | undefined {
  return joined(parts, ' — ');
}

/** Several short texts that people wrote. */
export function listed(entries: string[]): TemplateResult | undefined {
  return joined(entries, '، ');
}

/** How many of all, as "3 / 10": a result is read from the left also between Arabic words. */
export function outOf(part: number, all: number): TemplateResult {
  return html`<bdo dir="ltr">${part} / ${all}</bdo>`;
}

/** What a line says, for where it is told without its look. */
export function wordsOf(line: unknown): string {
  const place = document.createElement('span');
  render(line, place);
  return (place.textContent ?? '').replace(/\s+/g, ' ').trim();
}

function joined(all: (Part | false | null | undefined)[], sign: string): TemplateResult | undefined {
  const parts = all.filter(Boolean) as Part[];
  if (parts.length === 0) return undefined;
  return html`${parts.map((part, place) => [place ? sign : nothing, typeof part === 'string' ? mixedText(part) : part])}`;
}
