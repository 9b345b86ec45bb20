import { ammanClock } from '../../../../src/util/time';
import type { Question, Said } from '../question';
import type { Taken, Wish } from './deed';
import { isKindOf } from './reading/goods';
import { type Money, withNumbers } from './reading/money';
import { type When, whenIn } from './reading/when';
import { plainOf, type Word, wordsOf } from './reading/words';
import { defaultOf } from './tools';
import { isQuestion } from './understand';

/*
 * A language model fills in what people haven't said: an hour, an amount, a name. What it wants to do is done only where
 * the user's own words hold each value, and is offered where they don't.
 */

export function isSaidByUser({ deed, given }: Wish, question: Question): boolean {
  const messages = stillMeant(question);
  const words = messages.flatMap(({ content }) => wordsOf(content));
  const said = messages.map(whenOf);
  const numbers = said.flatMap(({ rest }) => rest.flatMap(withNumbers)).flatMap(({ money }) => money ?? []);
  const values = valuesIn(deed.takes, given);
  return (
    isWhenSaid(values, said) &&
    values.every(({ taken, value }) => {
      if (taken.type === 'number') return value === taken.default || isAmong(numbers, value, 'default' in taken);
      return taken.type === 'boolean' || 'enum' in taken || 'format' in taken || areWordsOf(words, String(value));
    })
  );
}

/** The message, and those before it that the assistant has asked back about, newest first. */
function stillMeant({ command, history }: Question): Said[] {
  const messages: Said[] = [{ role: 'user', content: command }];
  for (let place = history.length - 1; place > 0; place -= 2) {
    const [asked, answer] = history.slice(place - 1);
    if (asked?.role !== 'user' || answer?.reply?.receipts || !isQuestion(answer)) break;
    messages.push(asked);
  }
  return messages;
}

interface Value {
  taken: Exclude<Taken, { type: 'array' }>;
  value: unknown;
}

function valuesIn(takes: Record<string, Taken>, given: object): Value[] {
  return Object.entries(given).flatMap(([name, value]) => {
    const taken = takes[name] as Taken;
    if (taken.type !== 'array') return [{ taken, value }];
    return (value as object[]).flatMap((entry) => valuesIn(taken.entry, entry));
  });
}

function whenOf({ content, at = Date.now() }: Said): When {
  const [today = '', now = ''] = ammanClock(new Date(at).toISOString()).split(' ');
  return whenIn(wordsOf(content), { today, now });
}

/** Of several messages the newest that names an hour or a day holds: "no, at nine". */
function isWhenSaid(values: Value[], said: When[]): boolean {
  const formats = values.map(({ taken }) => 'format' in taken && taken.format);
  if (!formats.some(Boolean)) return true;
  const isDaily = formats.includes('time') && !formats.includes('date');
  const newest = (name: 'days' | 'times') => said.find((when) => when[name].length)?.[name];
  return (
    !said.some(({ isUnclear }) => isUnclear) &&
    said.find(({ rhythm }) => rhythm)?.rhythm === (isDaily ? 'daily' : undefined) &&
    values.every(({ taken, value }, place) => {
      if (!formats[place]) return true;
      const [only, ...others] = newest(formats[place] === 'time' ? 'times' : 'days') ?? [defaultOf(taken)];
      return value === only && !others.length;
    })
  );
}

/** A count is a number alone. An amount of money has its currency, or «دفعت 5 مرات» would cost five dinars. */
function isAmong(numbers: Money[], value: unknown, isCount: boolean): boolean {
  return numbers.some((number) => !number.isOther && Boolean(number.isPlain) === isCount && number.value === value);
}

/** What stands before a word in one piece with it: «بالحليب», «وللزبون». */
const ATTACHED = /^[وف]?(?:[بكل]?ال|لل|[بكل])?(?=..)/u;
/** Models turn "my" into "your", and add what a sentence needs. */
const SMALL = /^(?:your|to|and|و|\p{P})$/u;

function areWordsOf(words: Word[], text: string): boolean {
  const said = words.flatMap(({ plain }) => [plain, plain.replace(ATTACHED, '')]).join(' ');
  return isKindOf(said, plainOf(wordsOf(text).filter(({ plain }) => !SMALL.test(plain))));
}
