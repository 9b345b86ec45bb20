import type { Text } from './text';

/** Nouns that several families count. */
export const DAYS: Text = {
  ar: { one: 'يوم واحد', two: 'يومان', few: '{n} أيام', many: '{n} يوماً', other: '{n} يوم' },
  en: { one: '{n} day', other: '{n} days' },
};
export const HOURS: Text = {
  ar: { one: 'ساعة واحدة', two: 'ساعتان', few: '{n} ساعات', other: '{n} ساعة' },
  en: { one: '{n} hour', other: '{n} hours' },
};
export const MINUTES: Text = {
  ar: { one: 'دقيقة واحدة', two: 'دقيقتان', few: '{n} دقائق', other: '{n} دقيقة' },
  en: { one: '{n} minute', other: '{n} minutes' },
};
export const SECONDS: Text = {
  ar: { one: 'ثانية واحدة', two: 'ثانيتان', few: '{n} ثوانٍ', other: '{n} ثانية' },
  en: { one: '{n} second', other: '{n} seconds' },
};
