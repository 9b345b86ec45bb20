/** The dialects of the assistant's spoken voice, with the locales of the device voices that speak them. */
export const DIALECTS = [
  { id: 'formal', ar: 'الفصحى', en: 'Formal', tags: ['ar'] },
  { id: 'jordanian', ar: 'الأردنية', en: 'Jordanian', tags: ['ar-JO'] },
  { id: 'palestinian', ar: 'الفلسطينية', en: 'Palestinian', tags: ['ar-PS'] },
  { id: 'levantine', ar: 'الشامية', en: 'Levantine', tags: ['ar-SY', 'ar-LB'] },
  { id: 'gulf', ar: 'الخليجية', en: 'Gulf', tags: ['ar-SA', 'ar-AE'] },
  { id: 'saudi', ar: 'السعودية', en: 'Saudi', tags: ['ar-SA'] },
  { id: 'emirati', ar: 'الإماراتية', en: 'Emirati', tags: ['ar-AE'] },
  { id: 'egyptian', ar: 'المصرية', en: 'Egyptian', tags: ['ar-EG'] },
  { id: 'iraqi', ar: 'العراقية', en: 'Iraqi', tags: ['ar-IQ'] },
];

/** The locales of a dialect, in lower case; those of the Jordanian one for an unknown id. */
export function localesOf(dialectId: string): string[] {
  const dialect = DIALECTS.find(({ id }) => id === dialectId) ?? DIALECTS[1];
  return (dialect?.tags ?? []).map((tag) => tag.toLowerCase());
}
