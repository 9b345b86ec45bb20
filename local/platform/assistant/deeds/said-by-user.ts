import { withoutArticle } from '../../../../src/util/spelling';
import { ammanClock, ammanDay } from '../../../../src/util/time';
import type { Question, Said } from '../question';
import type { Taken, Wish } from './deed';
import { withMoney } from './reading/money';
import { type When, whenIn } from './reading/when';
import { type Word, wordsOf } from './reading/words';
import { isQuestion } from './understand';

/*
 * A language model fills in what people haven't said: an hour, an amount, a name. What it wants to do is done only where
 * the user's own words hold each value, and is offered where they don't.
 */

export function isSaidByUser({ deed, given }: Wish, question: Question): boolean {
  const messages = stillMeant(question);
  const words = messages.flatMap(({ content }) => wordsOf(content));
  const values = valuesIn(deed.takes, given);
  return (
    isWhenSaid(values, messages.map(whenOf)) &&
    values.every(({ taken, value }) => {
      if (taken.type === 'number') return value === taken.default || isAmountIn(words, value, 'default' in taken);
      return taken.type === 'boolean' || 'enum' in taken || 'format' in taken || areAmong(words, String(value));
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
  const given = (format: string) =>
    values.filter(({ taken }) => 'format' in taken && taken.format === format).map(({ value }) => value);
  const [days, times] = [given('date'), given('time')];
  if (!days.length && !times.length) return true;
  const newest = (name: 'days' | 'times') => said.find((when) => when[name].length)?.[name] ?? [];
  // An hour without a day is one of today, or of every day.
  const saidDays = newest('days').length || !times.length ? newest('days') : [ammanDay()];
  const rhythm = times.length && !days.length ? 'daily' : undefined;
  return (
    !said.some(({ isUnclear }) => isUnclear) &&
    said.find((when) => when.rhythm)?.rhythm === rhythm &&
    isOnly(days, saidDays) &&
    isOnly(times, newest('times'))
  );
}

function isOnly(given: unknown[], said: string[]): boolean {
  return given.every((value) => said.length === 1 && value === said[0]);
}

/** A count is a number alone; an amount of money has its currency, or «دفعت 5 مرات» would cost five dinars. */
function isAmountIn(words: Word[], value: unknown, isCount: boolean): boolean {
  return withMoney(words).some(
    ({ money }) => money && !money.isOther && !money.isPlain !== isCount && money.value === value,
  );
}

/** What stands before a word in one piece with it: «بالحليب», «وللزبون». */
const ATTACHED = /^[وف]?(?:[بكل]?ال|لل|[بكل])?(?=..)/u;
/** Models turn "my" into "your", and add what a sentence needs. */
const SMALL = /^(?:an?|the|my|your|to|of|and|و|\p{P})$/u;

function areAmong(words: Word[], text: string): boolean {
  const said = new Set(words.flatMap(({ plain }) => [plain, plain.replace(ATTACHED, '')]));
  return wordsOf(text).every(({ plain }) => SMALL.test(plain) || said.has(plain) || said.has(withoutArticle(plain)));
}
