import { withoutUnseen } from './text';

export function isNumber(value: unknown): value is number {
  return typeof value === 'number' && Number.isFinite(value);
}

export function clamp(value: number, least: number, most: number): number {
  return Math.min(most, Math.max(least, value));
}

/** Rounded to two decimals, halves up. */
export function roundCents(value: number): number {
  return Math.round(value * 100) / 100;
}

const EASTERN_DIGITS = /[\u0660-\u0669\u06f0-\u06f9]/g;

export function westernDigits(text: string): string {
  return text.replace(EASTERN_DIGITS, (digit) => String(digit.charCodeAt(0) & 0xf));
}

/** What was meant by a typed code, amount, day or time, or by an e-mail address: all digits are western then. */
export function typedFigures(typed: string): string {
  return westernDigits(withoutUnseen(typed));
}

/** A code as it counts, however its digits were set apart. */
export function typedCode(typed: string): string {
  return typedFigures(typed).replace(/\s/g, '');
}

/** "1,250" is a thousand and more, "0,250" and "12,5" are not. */
const GROUPED_BY_COMMAS = /^-?[1-9]\d{0,2}(,\d{3})+(\.\d*)?$/;
const GROUPED_BY_DOTS = /^-?[1-9]\d{0,2}((\.\d{3})+,\d*|(\.\d{3}){2,})$/;

/**
 * The amount in a text as people type it, in Western or Arabic digits, with a dot or a comma before the decimals. Null
 * when nothing is typed, undefined when it is no amount.
 */
export function typedAmount(typed: string): number | null | undefined {
  const text = plainAmount(typed);
  if (!text) return null;
  const ungrouped = GROUPED_BY_COMMAS.test(text)
    ? text.replaceAll(',', '')
    : GROUPED_BY_DOTS.test(text)
      ? text.replaceAll('.', '')
      : text;
  const plain = ungrouped.replace(',', '.');
  return /^-?(\d+\.?\d*|\.\d+)$/.test(plain) ? Number(plain) : undefined;
}

/** Whether the comma in a text may stand for a thousand or before the decimals: "2,250" dinars are both. */
export function isEitherAmount(typed: string): boolean {
  return /^[1-9]\d{0,2},\d{3}$/.test(plainAmount(typed));
}

function plainAmount(typed: string): string {
  return typedFigures(typed).replace(/[\s٬]/g, '').replaceAll('٫', '.').replaceAll('،', ',');
}
