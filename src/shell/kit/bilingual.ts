import { currentLang } from './language';

/** A text of the platform in the interface's language, else in the other one; empty without either. */
export function bilingual({ ar, en }: { ar?: string; en?: string }): string {
  return (currentLang() === 'en' ? en || ar : ar || en) || '';
}
