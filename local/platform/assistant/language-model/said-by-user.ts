import { ammanClock } from '../../../../src/util/time';
import type { Taken, Wish } from '../deeds/deed';
import { hear } from '../deeds/hearing/hear';
import { isKindOf } from '../deeds/reading/goods';
import { type Money, withNumbers } from '../deeds/reading/money';
import { DENIED, UNREAL } from '../deeds/reading/talk';
import { type When, whenIn } from '../deeds/reading/when';
import { anyOf, find, plainOf, type Word, wordsOf } from '../deeds/reading/words';
import { ASKED, isQuestion } from '../deeds/understand';
import type { Question, Said } from '../question';
import { defaultOf } from './tools';

/*
 * A language model fills in what people haven't said: an hour, an amount, a name. It also acts on what they only tell. What
 * it wants to do is done only where the user's own words ask for it and hold each value, and is offered where they don't.
 */

export function isSaidByUser(wish: Wish, question: Question): boolean {
  const { deed, given } = wish;
  if (isAgreed(wish, question)) return true;
  if (isOnlyTold(wordsOf(question.command))) return false;
  const messages = stillMeant(question);
  const words = messages.flatMap(({ content }) => wordsOf(content));
  const said = messages.map(whenOf);
  const numbers = said.flatMap(({ rest }) => rest.flatMap(withNumbers)).flatMap(({ money }) => money ?? []);
  const values = valuesIn(deed.takes, given);
  return (
    isRhythmSaid(values, said) &&
    values.every(({ taken, value }) => {
      if (taken.type === 'number')
        return value === taken.default || isAmong(numbers, value, taken.default !== undefined);
      if (!taken.format) return !isName(taken) || areWordsOf(words, String(value));
      // Of several messages the newest that names an hour or a day holds: "no, at nine".
      const moments = said.map(({ times, days }) => (taken.format === 'time' ? times : days));
      const [only, ...others] = moments.find(({ length }) => length) ?? [defaultOf(taken)];
      return value === only && !others.length;
    })
  );
}

/** Whether what the model calls it stands in the user's own words, and not only in what was said before. */
export function isNamedByUser({ deed, given }: Wish, question: Question): boolean {
  const words = stillMeant(question).flatMap(({ content }) => wordsOf(content));
  return valuesIn(deed.takes, given).some(({ taken, value }) => isName(taken) && areWordsOf(words, String(value)));
}

/** Wherever in the message they say so, and whatever else it is about. */
export function asksToBeReminded(command: string): boolean {
  return hear(wordsOf(command)).some(({ chances }) => chances.remind > 0.1);
}

/** "Yes, but at five" is no yes to four o'clock. */
const CHANGES = /\d\S*|but|بس|لكن/;

/** However people say yes to what was just offered, the model understands it, and calls for the same again. */
function isAgreed({ deed, given }: Wish, { command, history }: Question): boolean {
  const offers = (history.at(-1)?.reply?.professionButtons ?? []) as { prompt: string }[];
  const { ar, en } = deed.sentence(given as never);
  const isWhole = isYes(command) && !find(wordsOf(command), CHANGES);
  return isWhole && offers.some(({ prompt }) => prompt === ar || prompt === en);
}

function isYes(command: string): boolean {
  return hear(wordsOf(command), ASKED).every(({ kind }) => kind === 'yes');
}

const NOT_SO = anyOf(DENIED, UNREAL);

/** Of others, of what might be or isn't wanted, or a question: nobody has asked for a record. */
function isOnlyTold(words: Word[]): boolean {
  return hear(words).every(({ kind, rest }) => kind === 'none' || rest.some((piece) => find(piece, NOT_SO)));
}

/** The message, and those before it that the assistant has asked back about, newest first. */
function stillMeant({ command, history }: Question): Said[] {
  const messages: Said[] = [{ role: 'user', content: command }];
  const last = history.at(-1);
  // With their yes, what the model has asked is the user's own word: the question alone.
  if (last && isQuestion(last) && isYes(command)) {
    messages.push({ ...last, content: last.content.trim().replace(/^.*[.!?؟\n]\s+/s, '') });
  }
  for (let place = history.length - 1; place > 0; place -= 2) {
    const [asked, answer] = history.slice(place - 1);
    if (asked?.role !== 'user' || answer?.reply?.receipts || !isQuestion(answer)) break;
    messages.push(asked);
  }
  return messages;
}

interface Value {
  taken: Taken;
  value: unknown;
}

function valuesIn(takes: Record<string, Taken>, given: object): Value[] {
  return Object.entries(given).flatMap(([name, value]) => {
    const taken = takes[name] as Taken;
    const { entry } = taken;
    return entry ? (value as object[]).flatMap((one) => valuesIn(entry, one)) : [{ taken, value }];
  });
}

function isName({ type, enum: allowed, format }: Taken): boolean {
  return type === 'string' && !allowed && !format;
}

function whenOf({ content, at = Date.now() }: Said): When {
  const [today = '', now = ''] = ammanClock(new Date(at).toISOString()).split(' ');
  return whenIn(wordsOf(content), { today, now });
}

function isRhythmSaid(values: Value[], said: When[]): boolean {
  const formats = values.flatMap(({ taken }) => taken.format ?? []);
  const rhythm = formats.includes('time') && !formats.includes('date') ? 'daily' : undefined;
  const isClear = !said.some(({ isUnclear }) => isUnclear);
  return !formats.length || (isClear && said.find(({ rhythm }) => rhythm)?.rhythm === rhythm);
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
