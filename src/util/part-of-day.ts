/** What people say of an hour beside its number, such as "م", "المسا" or "in the morning". */

import { anySpelling, oneSpelling } from './spelling';

/**
 * Words that say nothing but the hour, and those that may also belong to what follows, with the hours at which both are
 * said; those after midnight go on from 24.
 */
const PARTS_OF_DAY: [hourAlone: string[], alsoMore: string[], first: number, last: number][] = [
  [['ص', 'صباحا', 'am', 'a.m', 'in the morning'], ['صباح', 'صباحي', 'صبح', 'قبل الظهر', 'قبل الضهر', 'morning'], 0, 11],
  [['م', 'مساء', 'مساءا', 'pm', 'p.m', 'in the evening'], ['مسا', 'مسائي', 'evening'], 12, 23],
  [['ظهرا', 'ضهرا'], ['ظهر', 'ضهر'], 11, 15],
  [['in the afternoon'], ['بعد الظهر', 'بعد الضهر', 'afternoon'], 12, 17],
  [['عصرا'], ['عصر'], 13, 18],
  [['مغربا'], ['مغرب'], 16, 20],
  [[], ['عشا', 'عشاء', 'dinner'], 18, 21],
  [[], ['بعد المغرب', 'بعد صلاة المغرب'], 17, 23],
  [[], ['بعد العشا', 'بعد العشاء', 'بعد صلاة العشا', 'بعد صلاة العشاء', 'after dinner'], 18, 23],
  [[], ['بعد الافطار', 'after iftar'], 17, 23],
  [[], ['تراويح', 'صلاة التراويح', 'بعد التراويح', 'بعد صلاة التراويح', 'taraweeh', 'tarawih'], 19, 25],
  [['ليلا', 'at night'], ['ليل', 'ليلة', 'منتصف الليل', 'night', 'tonight', 'midnight'], 19, 28],
  [[], ['قبل النوم', 'عند النوم', 'وقت النوم', 'قبل ما انام', 'before bed', 'bedtime'], 19, 28],
  [['فجرا'], ['فجر', 'بعد منتصف الليل', 'سحور', 'suhoor'], 0, 6],
];
const HOURS = new Map(
  PARTS_OF_DAY.flatMap(([alone, more, ...hours]) => [...alone, ...more].map((word) => [oneSpelling(word), hours])),
);

/** Patterns that hold the word. An article stands before a word, and never before "م": "الم" is a pain. */
export const HOUR_ALONE = anyOf(PARTS_OF_DAY.flatMap(([alone]) => alone));
export const PART_OF_DAY = `(?:[وف]?(?:[بكعه]?ال|لل|[بل])?\\p{M}*(?=\\p{L}\\p{M}*\\p{L}))?${anyOf(PARTS_OF_DAY.flatMap(([alone, more]) => [...alone, ...more]))}`;

function anyOf(words: string[]): string {
  return `(${words.map((word) => anySpelling(word).source).join('|')})\\p{M}*(?![\\p{L}\\p{M}\\p{N}])`;
}

/** The hour that is meant by one from the clock in a part of the day; none where it lies outside. */
export function hourIn(part: string, typed: number): number {
  const [first = 0, last = 0] = HOURS.get(oneSpelling(part)) ?? [];
  const hours = typed >= 1 && typed <= 12 ? [typed % 12, (typed % 12) + 12] : [typed];
  const isThere = (hour: number) => hour >= first && hour <= last;
  return hours.find((hour) => isThere(hour) || isThere(hour + 24)) ?? Number.NaN;
}
