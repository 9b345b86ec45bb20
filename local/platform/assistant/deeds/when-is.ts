import { ammanDay } from '../../../../src/util/time';
import type { Texts } from '../told';
import { type Entry, entriesWithDay } from './day';
import { type Deed, type Wish, wish } from './deed';
import { stemOf } from './memory';
import { isKindOf } from './reading/goods';
import { after, find, saidIn, trimmed, type Word, wordsOf } from './reading/words';
import { onThePhone } from './tasks';
import { dayInWords, hourInWords, inBoth, listed } from './wording';

/** "When is my dentist appointment?" is answered from all that the account keeps with a day. */

export const tellWhen: Deed<{ name?: string }> = {
  name: 'when_is',
  about: 'Tells when something is that is kept with a day: an appointment, a reminder, a task, a bill.',
  takes: { name: { type: 'string', description: 'what it is, in the words of the user', optional: true } },
  sentence: ({ name }) =>
    name
      ? { ar: `متى موعد ${name}؟`, en: `When is my ${name}?` }
      : { ar: 'متى مواعيدي؟', en: 'When are my appointments?' },
  async carryOut({ hands }, { name }) {
    const today = ammanDay();
    const isMeant = ({ text, time, isDaily }: Entry) => (name ? isNamed(text.en, name) : time && !isDaily);
    const found = (await entriesWithDay(today, hands))
      .filter((entry) => entry.day && (entry.stays || entry.day >= today) && isMeant(entry))
      .sort((one, other) => `${one.day}${one.time}`.localeCompare(`${other.day}${other.time}`))
      .slice(0, MOST_TOLD);
    if (!found.length)
      return {
        result: name
          ? { ar: `لا موعد عندي باسم «${name}».`, en: `I have no day noted for “${name}”.` }
          : { ar: 'لا مواعيد قادمة عندك.', en: 'You have no appointments to come.' },
      };
    const lines = (lang: keyof Texts) => found.map((entry) => lineOf(entry, today)[lang]);
    return { result: inBoth((lang) => (found.length > 1 ? listed(lines(lang)).trim() : `${lines(lang)}.`)) };
  },
  forGuest: () => onThePhone,
};

const MOST_TOLD = 5;

function lineOf({ day = '', time, text, isDaily }: Entry, today: string): Texts {
  const on = isDaily ? { ar: 'كل يوم', en: 'every day' } : dayInWords(day, today);
  const at = time ? hourInWords(time) : undefined;
  return {
    ar: `${text.ar}، ${on.ar}${at ? ` الساعة ${at.ar}` : ''}`,
    en: `${text.en}, ${on.en}${at ? ` at ${at.en}` : ''}`,
  };
}

/** What people have an appointment for is often kept in their other language. */
const ALIKE = [
  /اسنان|dentist|dental/,
  /طبيب\S*|دكتور\S*|doctor|dr/,
  /اجتماع\S*|meeting/,
  /امتحان\S*|exam/,
  /مقابل[هت]\S*|interview/,
  /رحل[هت]\S*|طيار[هت]\S*|flight/,
  /عرس|wedding/,
  /عيد ميلاد|birthday/,
  /جواز\S*|passport/,
].map(({ source }) => new RegExp(`(?:[وبل]?ال|لل)?(?:${source})`));

const SMALL = /^(?:with|the|my|of|and|to|for|at|in|مع|عند|في|علي|عن|من|ل)$/;

function isNamed(text: string, name: string): boolean {
  const words = wordsOf(text);
  const sought = wordsOf(name).filter(({ plain }) => !SMALL.test(plain));
  return sought.every((word) => {
    const stem = stemOf(word);
    const alike = ALIKE.find((names) => find([word], names));
    return (
      isKindOf(text, word.said) ||
      (stem && words.some((other) => stemOf(other) === stem)) ||
      (alike && find(words, alike))
    );
  });
}

const WHEN =
  /(?:متي|ايمتي|ايمتا|امتي|وينتا|(?:اي|كم) ساعه|الساعه كم|اي يوم)|(?:when|what time|what day|which day)(?:['’]?s)?/;
/** What has been, and what the world does, is kept nowhere here. */
const ELSEWHERE =
  /(?:كان|دفع|صرف|اشتري|جب|عمل|رح|حكي|قل|اخذ|سجل|ضف)ت?|was|were|did|has|have you|can|could|should|will you/;
/** It is the user's own. */
const OWN =
  /my|our|i|we|due|bills?|appointments?|عندي|عنا|موعد\S*|لازم|فاتوره|فواتير|ب?تستحق|مواعيد\S*|(?![بت])\S{3,}ي/;
/** What stands around the name. */
const AROUND =
  /my|our|the|an?|i|we|is|are|am|do|does|have|has|need|must|got|to|on|at|for|next|again|due|supposed|scheduled|appointments?|bills?|pay|see|seeing|going|expires?|starts?|ends?|هو|هي|عندي|عنا|علي|لازم|موعد|موعدي|مواعيد|مواعيدي|عند|فاتوره|ادفع|ندفع|اروح|مع|ب?[تي]?ستحق|ب?[تي]نتهي|ب?[تي]خلص|الجاي|الجايه|القادم|القادمه|بالضبط|بالزبط|[,.?!]/;
const APPOINTMENTS = /appointments?|موعدي?|مواعيدي?/;
const MOST_WORDS = 5;

export function whenAsked(words: Word[]): Wish[] {
  const asked = after(words, WHEN);
  if (!asked || after(asked, ELSEWHERE)) return [];
  const isAround = new RegExp(`^(?:${AROUND.source})$`);
  const name = trimmed(asked, isAround);
  const isOwn = find(asked, OWN) ?? ALIKE.some((one) => find(asked, one));
  if (!name.length) return find(asked, APPOINTMENTS) ? [wish(tellWhen, {})] : [];
  return isOwn && name.length <= MOST_WORDS ? [wish(tellWhen, { name: saidIn(name) })] : [];
}
