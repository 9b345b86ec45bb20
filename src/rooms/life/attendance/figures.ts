import { html, type TemplateResult } from 'lit-html';
import { t } from '../../../shell/kit/language';
import { mixedText, ownSentence } from '../../../shell/kit/mixed-text';
import type { TextKey } from '../../../shell/strings';

/** A line of the register: a name with its figures, a warning. */
export function line(content: unknown): TemplateResult {
  return html`<p class="figure">${content}</p>`;
}

/** What the platform has counted for somebody. */
export function figureLine(name: string | undefined, ...parts: string[]): TemplateResult {
  return line(html`<b>${mixedText(name ?? '')}</b> — ${figures(...parts)}`);
}

export function figures(...parts: string[]) {
  return ownSentence(parts.join(' · '));
}

export function count(text: TextKey, n: number | undefined): string {
  return t(text, { n: n ?? 0 });
}

export function minutes(text: TextKey, n: number | undefined): string {
  return t(text, { n: count('minuteCount', n) });
}

/** Days, and the minutes in them where there are any. */
export function countWithMinutes(text: TextKey, days: number | undefined, late: number | undefined): string {
  return late ? `${count(text, days)} ${minutes('attMinutesParen', late)}` : count(text, days);
}

/** Null where there is nothing to measure. */
export function compliance(percent: number | null | undefined): string {
  return percent == null ? `${t('attAnCompliance')}: —` : count('attComplianceLine', percent);
}
