import type { Context } from '../deed';
import type { Part } from '../hearing/examples';
import type { Heard } from '../hearing/hear';
import { whenOf } from '../hearing/request';
import { isAll, trimmed, type Word } from '../reading/words';
import { inOtherHalf } from '../reminders/answers';
import { namedBy, type Topic } from './state';

/** Which of several things people mean, by its place, its name or its time: "the second one", «تبعت بكرا», "both". */

const PLACES: [RegExp, number][] = [
  [/(?:ال)?اول(?:ي|ه|اني)?(?: واحده?)?|(?:the )?(?:first|1st)(?: one)?/, 0],
  [/(?:ال)?[تث]اني(?:ه)?(?: واحده?)?|(?:the )?(?:second|2nd)(?: one)?/, 1],
  [/(?:ال)?[تث]ال[تث](?:ه)?(?: واحده?)?|(?:the )?(?:third|3rd)(?: one)?/, 2],
  [/(?:ال)?اخي?ره?(?: واحده?| شي| اشي)?|(?:the )?last(?: one| thing)?/, -1],
];
export const ALL =
  /[بل]?(?:ال)?(?:كل(?:هم|هن|ها|شي|اشي)?|[تث]نتين|[تث]نين|اتنين|جميع)|both(?: of them)?|all(?: of (?:them|it))?|everything/;
const SMALL = /^(?:[,.!]|the|تبع\S*|بتاع\S*|حق|ال|اللي|one|ones|at|of|for)$/;

export function piecesIn({ parts }: Heard, ...names: Part[]): Word[][] {
  return parts.flatMap(({ part, words }) => (names.includes(part) ? [words] : []));
}

/** The words without what only points. */
export function bareWords(words: Word[]): Word[] {
  return trimmed(words, SMALL);
}

/** Those that any of the pieces means. `asTopic` says what there is to know of each. */
export function meantOf<One>(pieces: Word[][], all: One[], asTopic: (one: One) => Topic, context: Context): One[] {
  const topics = all.map(asTopic);
  const meant = new Set(pieces.flatMap((piece) => meantBy(bareWords(piece), topics, context)));
  return all.filter((_, place) => meant.has(topics[place] as Topic));
}

function meantBy(said: Word[], topics: Topic[], context: Context): Topic[] {
  if (isAll(said, ALL)) return topics;
  const [, place] = PLACES.find(([pattern]) => isAll(said, pattern)) ?? [];
  if (place !== undefined) return topics.slice(place, place + 1 || undefined);
  const named = namedBy(said, topics);
  if (named.length) return named;
  const { days, times, part, rhythm, isUnclear } = whenOf([said], context, 'next');
  // «غدا مع خالتي» is no tomorrow, and «كل يوم الصبح» no morning that was offered.
  if (isUnclear || rhythm || (!days.length && !times.length && !part)) return [];
  return topics.filter(({ request: { when } }) => {
    const inPart = part ? inOtherHalf({ days: [], times: [], part }, when.times).times : when.times;
    return (
      (!days.length || when.days.some((day) => days.includes(day))) &&
      (!times.length || when.times.some((time) => times.includes(time))) &&
      (!part || when.times.some((time) => inPart.includes(time)))
    );
  });
}
