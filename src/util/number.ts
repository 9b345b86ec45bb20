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
