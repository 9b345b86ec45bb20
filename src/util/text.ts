/** Signs without a shape, as a pattern's range. What is copied from a contact or a chat often begins and ends with one. */
export const UNSEEN = '\\u200b-\\u200f\\u202a-\\u202e\\u2060-\\u2069\\ufeff';
const UNSEEN_SIGNS = new RegExp(`[${UNSEEN}]`, 'g');

/** What was meant by a typed or pasted text that is read as something. What is only kept stays as it was written. */
export function withoutUnseen(typed: string): string {
  return typed.replace(UNSEEN_SIGNS, '').trim();
}

/** A message as a command is looked for in it: what is pasted often has a sign before its first word that nobody sees. */
export function fromFirstWord(typed: string): string {
  return typed.replace(new RegExp(`^[\\s${UNSEEN}]+`), '').trim();
}

/** The first `length` code units, without the half of a character that the cut would split. */
export function cut(text: string, length: number): string {
  if (text.length <= length) return text;
  const last = text.charCodeAt(length - 1);
  const splitsPair = last >= 0xd800 && last <= 0xdbff;
  return text.slice(0, splitsPair ? length - 1 : length);
}

/** What has room, with dots where more follows. */
export function shortened(text: string, length: number): string {
  return text.length > length ? `${cut(text, length)}…` : text;
}

export function isText(value: unknown): value is string {
  return typeof value === 'string';
}

/** The value when it is a text, else the empty text. */
export function textOf(value: unknown): string {
  return isText(value) ? value : '';
}

/** The value written out. A missing one is the empty text, and so is a list or a record, which says nothing as text. */
export function asText(value: unknown): string {
  return value === undefined || typeof value === 'object' ? '' : String(value);
}

/** The entries of a list that are texts; anything but a list gives none. */
export function textsOf(value: unknown): string[] {
  return Array.isArray(value) ? value.filter(isText) : [];
}

export function isFilled(value: unknown): value is string {
  return isText(value) && value !== '';
}

/** The value when it is one of the choices, else the fallback. */
export function oneOf<Choice extends string | number, Fallback>(
  value: unknown,
  choices: readonly Choice[],
  fallback: Fallback,
): Choice | Fallback {
  return choices.find((choice) => choice === value) ?? fallback;
}
