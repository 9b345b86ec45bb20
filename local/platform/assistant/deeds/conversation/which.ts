import type { Context } from '../deed';
import type { Part } from '../hearing/examples';
import type { Heard } from '../hearing/hear';
import { whenOf } from '../hearing/request';
import { isAll, trimmed, type Word } from '../reading/words';
import { inOtherHalf } from '../reminders/answers';
import { namedBy, type Topic } from './state';

/** Which of several things people mean, by its place, its name or its time: "the second one", «تبعت بكرا», "both". */

export const LAST_ONE = /(?:ال)?اخي?ره?(?: واحده?| وحده| شي| اشي)?|(?:the )?last(?: one| thing)?/;
const PLACES: [RegExp, number][] = [
  [/(?:ال)?اول(?:ي|ه|اني)?(?: واحده?)?|(?:the )?(?:first|1st)(?: one)?/, 0],
  [/(?:ال)?[تث]اني(?:ه)?(?: واحده?)?|(?:the )?(?:second|2nd)(?: one)?/, 1],
  [/(?:ال)?[تث]ال[تث](?:ه)?(?: واحده?)?|(?:the )?(?:third|3rd)(?: one)?/, 2],
  [LAST_ONE, -1],
];
export const ALL =
  /[بل]?(?:ال)?(?:كل(?:هم|هن|ها|شي|اشي)?|[تث]نتين|[تث]نين|اتنين|جميع)|both(?: of them)?|all(?: of (?:them|it))?|everything/;
const SMALL = /^(?:[,.!]|the|تبع\S*|بتاع\S*|حق|ال|اللي|one|ones|at|of|for|so?r+y|اسف[هي]?)$/;

export function piecesIn({ parts }: Heard, ...names: Part[]): Word[][] {
  return parts.flatMap(({ part, words }) => (names.includes(part) ? [words] : []));
}

/** The words without what only points. */
export function bareWords(words: Word[]): Word[] {
  return trimmed(words, SMALL);
}

/** Those that any of the pieces means. `asTopic` says what there is to know of each. */
export function meantOf<One>(
  pieces: Word[][],
  all: One[],
  asTopic: (one: One) => Topic | undefined,
  context: Context,
): One[] {
  const topics = all.map(asTopic);
  const meant = new Set(
    pieces.flatMap((piece) =>
      meantBy(
        bareWords(piece),
        topics.flatMap((topic) => topic ?? []),
        context,
      ),
    ),
  );
  return all.filter((_, place) => meant.has(topics[place] as Topic));
}

function meantBy(said: Word[], topics: Topic[], context: Context): Topic[] {
  if (isAll(said, ALL)) return topics;
  const [, place] = PLACES.find(([pattern]) => isAll(said, pattern)) ?? [];
  if (place !== undefined) return topics.slice(place, place + 1 || undefined);
  if (!saysWhen(said, context)) return namedBy(said, topics);
  const { days, times, part } = whenOf([trimmed(said, GENERAL)], context, 'next');
  const then = topics.filter(({ request: { when } }) => {
    const inPart = part ? inOtherHalf({ days: [], times: [], part }, when.times).times : when.times;
    return (
      (!days.length || when.days.some((day) => days.includes(day))) &&
      (!times.length || when.times.some((time) => times.includes(time))) &&
      (!part || when.times.some((time) => inPart.includes(time)))
    );
  });
  return then.length ? then : namedBy(said, topics);
}

/** «غدا مع خالتي» is no tomorrow, and «كل يوم الصبح» no morning that was offered. */
export function saysWhen(said: Word[], context: Context): boolean {
  const { days, times, part, rhythm, isUnclear } = whenOf([trimmed(bareWords(said), GENERAL)], context, 'next');
  return !isUnclear && !rhythm && (days.length > 0 || times.length > 0 || part !== undefined);
}

/** «تذكير الساعة 9» */
const GENERAL = /^(?:(?:ال)?(?:تذكير|منبه|موعد)|reminder|alarm|appointment)$/;
