import type { BilingualText } from '../../platform/endpoints/records';
import { currentLang } from '../../shell/kit/language';

/** A text of the platform in the interface's language, else in the other one; empty without either. */
export function bilingual({ ar, en }: BilingualText): string {
  return (currentLang() === 'en' ? en || ar : ar || en) || '';
}
