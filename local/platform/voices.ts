/** The voices of the local parts, as the device lists them; `voice` is the synthesiser's own name. */
export const LOCAL_VOICES = [
  { name: 'Local Arabic', locale: 'ar', voice: 'ar' },
  { name: 'Local English', locale: 'en-US', voice: 'en-us' },
];
