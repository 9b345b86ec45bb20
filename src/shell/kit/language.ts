import type { Lang } from '../../store/app-state';
import { type TextKey, textIn } from '../strings';

let lang: Lang = 'ar';

/** The language in force; it changes only when the whole page is redrawn in the new one. */
export function currentLang(): Lang {
  return lang;
}

export function useLang(next: Lang): void {
  lang = next;
}

/**
 * The text of a key in the language in force, its placeholders filled; its words may go by the number `n`. What the
 * platform left out is none, or nothing.
 */
export function t(key: TextKey, values: Record<string, string | number> = {}): string {
  return Object.entries(values).reduce(
    (text, [name, value]) => text.replace(`{${name}}`, () => String(value ?? (name === 'n' ? 0 : ''))),
    textIn(key, lang, Number(values.n ?? 0)),
  );
}

/** A text of the table, or one that is put together anew at each drawing. */
export type Wording = TextKey | (() => string);

export function worded(wording: Wording): string {
  return typeof wording === 'function' ? wording() : t(wording);
}

/** The text of a key that is built from a value; empty when there is none. */
export function textIfAny(key: string): string {
  const text = textIn(key, lang);
  return text === key ? '' : text;
}
