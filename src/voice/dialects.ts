import { state } from '../store/live-state';

export interface Dialect {
  id: string;
  ar: string;
  en: string;
  /** The locales of the device voices that speak it. */
  tags: string[];
}

const JORDANIAN: Dialect = { id: 'jordanian', ar: 'الأردنية', en: 'Jordanian', tags: ['ar-JO'] };

/** The dialects of the assistant's spoken voice. */
export const DIALECTS: Dialect[] = [
  { id: 'formal', ar: 'الفصحى', en: 'Formal', tags: ['ar'] },
  JORDANIAN,
  { id: 'palestinian', ar: 'الفلسطينية', en: 'Palestinian', tags: ['ar-PS'] },
  { id: 'levantine', ar: 'الشامية', en: 'Levantine', tags: ['ar-SY', 'ar-LB'] },
  { id: 'gulf', ar: 'الخليجية', en: 'Gulf', tags: ['ar-SA', 'ar-AE'] },
  { id: 'saudi', ar: 'السعودية', en: 'Saudi', tags: ['ar-SA'] },
  { id: 'emirati', ar: 'الإماراتية', en: 'Emirati', tags: ['ar-AE'] },
  { id: 'egyptian', ar: 'المصرية', en: 'Egyptian', tags: ['ar-EG'] },
  { id: 'iraqi', ar: 'العراقية', en: 'Iraqi', tags: ['ar-IQ'] },
];

/** The dialect with an id; the Jordanian one for an unknown id. */
export function dialectDef(id: unknown): Dialect {
  return DIALECTS.find((dialect) => dialect.id === id) ?? JORDANIAN;
}

/** The id of the dialect that the user chose. */
export function voiceDialect(): string {
  return dialectDef(state.settings.voiceDialect).id;
}

export function speaksDialect({ tags }: Dialect, locale: string): boolean {
  return tags.some((tag) => tag.toLowerCase() === locale.toLowerCase());
}
