import type { AvatarOutfitState } from '../../src/platform/endpoints/assistant';

/** What a month is like in Amman on average, from January on. */
const MEANS_C = [8, 9, 12, 17, 21, 24, 26, 26, 24, 21, 15, 10];

/** The weather of a day in Amman (YYYY-MM-DD): the month's mean, a little up or down from day to day. */
export function weatherOf(day: string): NonNullable<AvatarOutfitState['weather']> {
  const [, month = 1, date = 1] = day.split('-').map(Number);
  const temperatureC = (MEANS_C[month - 1] ?? 17) + ((date * 3) % 5) - 2;
  const isWet = (month < 4 || month > 10) && date % 4 === 0;
  return { temperatureC, condition: isWet ? 'ماطر' : date % 3 === 0 ? 'غائم جزئيًا' : 'مشمس' };
}
