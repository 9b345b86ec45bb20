import type { UserAsset } from '../../../../src/platform/endpoints/assets';
import type { DayGatherResult, DayPlan } from '../../../../src/platform/endpoints/daily-life';
import type { HouseholdBill, KidsAppointment } from '../../../../src/platform/endpoints/household';
import type { UserTask } from '../../../../src/platform/endpoints/tasks';
import type { Automation } from '../../../../src/store/app-state';
import type { TravelEvent, TravelFlight, TravelHotel } from '../../../../src/store/records/travel';
import { ammanClock, ammanDay } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import { Refusal } from '../../refusal';
import type { Texts } from '../told';
import { type Context, type Deed, type Meaning, wish } from './deed';
import type { Hands } from './hands';
import { whenIn } from './reading/when';
import { after, anyOf, isAll, saidIn, trimmed, type Word } from './reading/words';
import { onThePhone, readTasks } from './tasks';
import { dayInWords, hourInWords, inBoth, listed } from './wording';

/** Something on a day. */
export interface Entry {
  day?: string;
  /** As HH:MM. */
  time?: string;
  text: Texts;
  /** It doesn't go away with its day. */
  stays?: boolean;
  isDaily?: boolean;
}

interface Source<Row> {
  path: string;
  list: string;
  entry: (row: Row, day: string) => Entry;
}

const same = (text: string): Texts => ({ ar: text, en: text });
const source = <Row>(path: string, list: string, entry: Source<Row>['entry']) =>
  ({ path, list, entry }) as unknown as Source<object>;

/** All that the account keeps with a day. */
const sources = [
  source<Automation>('/api/automations', 'automations', ({ kind, action, runAt, time, note }, day) => {
    const [on, at] = kind === 'once' ? ammanClock(runAt).split(' ') : [day, time];
    return { day: action === 'chat_reminder' ? on : undefined, time: at, text: same(note), isDaily: kind !== 'once' };
  }),
  source<KidsAppointment>('/api/vorla/kids-appointments', 'appointments', ({ date, time, childName, title }) => ({
    day: date,
    time,
    text: same(`${childName}: ${title}`),
  })),
  source<UserTask>('/api/vorla/user-tasks', 'tasks', ({ title, date, done }) => ({
    day: done ? undefined : date,
    text: { ar: `مهمة: ${title}`, en: `task: ${title}` },
    stays: true,
  })),
  source<HouseholdBill>('/api/vorla/household-bills', 'bills', ({ name, amount, dueDate, paid }) => ({
    day: paid ? undefined : (dueDate ?? undefined),
    text: { ar: `للدفع: ${name}، ${amount} دينار`, en: `to pay: ${name}, ${amount} JD` },
    stays: true,
  })),
  source<UserAsset>('/api/vorla/user-assets', 'assets', ({ name, expiryDate }) => ({
    day: expiryDate,
    text: { ar: `تنتهي: ${name}`, en: `expires: ${name}` },
  })),
  source<TravelFlight>('/api/vorla/travel/flights', 'flights', ({ flightNumber, flightDate, destination }) => ({
    day: flightDate ?? undefined,
    text: { ar: `رحلة ${flightNumber} ${destination}`, en: `flight ${flightNumber} ${destination}` },
  })),
  source<TravelHotel>('/api/vorla/travel/hotels', 'hotels', ({ hotelName, checkIn }) => ({
    day: checkIn ?? undefined,
    text: { ar: `فندق ${hotelName}`, en: `hotel ${hotelName}` },
  })),
  source<TravelEvent>('/api/vorla/travel/weekend-events', 'events', ({ title, eventDate }) => ({
    day: eventDate ?? undefined,
    text: same(title),
  })),
];

export const lookAtDay: Deed<{ day: string }> = {
  name: 'day_look',
  about: 'Tells what is on a day: reminders, tasks, bills, appointments.',
  takes: { day: { type: 'string', format: 'date', description: 'the day that is asked about' } },
  sentence({ day }) {
    const { ar, en } = onDay(day);
    return { ar: `ماذا عندي ${ar}؟`, en: `What do I have ${en}?` };
  },
  async carryOut({ hands }, { day }) {
    const entries = await entriesOn(day, hands);
    const on = onDay(day);
    if (!entries.length) return { result: { ar: `لا شيء عندك ${on.ar}.`, en: `You have nothing ${on.en}.` } };
    const lines = inBoth((lang) => listed(entries.map((entry) => lineOf(entry, lang))));
    return { result: { ar: `عندك ${on.ar}:${lines.ar}`, en: `You have ${on.en}:${lines.en}` } };
  },
  forGuest: () => onThePhone,
};

/** "today", "on Sunday 10/1". */
function onDay(day: string): Texts {
  const { ar, en } = dayInWords(day, ammanDay());
  return { ar, en: /^[A-Z]/.test(en) ? `on ${en}` : en };
}

async function entriesOn(day: string, hands: Hands): Promise<Entry[]> {
  const isToday = day === ammanDay();
  const kept = await entriesWithDay(day, hands);
  const isOn = (entry: Entry) => entry.day === day || (isToday && entry.stays && entry.day && entry.day < day);
  const all = [...kept.filter(isOn), ...(await planned(day, hands))];
  const texts = all.map(({ text }) => text.ar);
  // An appointment has its own reminder, and a plan is made of what there is.
  const once = all.filter(({ text }, place) => texts.indexOf(text.ar) === place);
  return once.sort((one, other) => (one.time || 'z').localeCompare(other.time || 'z'));
}

/** All there is; what comes daily stands on the given day. */
export async function entriesWithDay(day: string, hands: Hands): Promise<Entry[]> {
  const kept = await Promise.all(
    sources.map(async ({ path, list, entry }) => {
      const { [list]: rows = [] } = await hands.read<Record<string, object[]>>(path);
      return rows.map((row) => entry(row, day));
    }),
  );
  return kept.flat();
}

async function planned(day: string, hands: Hands): Promise<Entry[]> {
  const { plan } = await hands.read<{ plan: DayPlan | null }>(`/api/vorla/batch11a/day-plan?day=${day}`);
  const items = plan?.items.map((item) => ({ text: same(item) })) ?? [];
  return [...items, ...(await calendar(day, hands))];
}

async function calendar(day: string, hands: Hands): Promise<Entry[]> {
  try {
    const path = '/api/vorla/batch11a/day-plan/gather';
    const { calendar } = await hands.change<DayGatherResult>('POST', path, { day });
    return calendar.items.map(({ title, when }) => ({ time: when.split(' ')[1], text: same(title) }));
  } catch (error) {
    // An account for reading only has no such gathering.
    if (error instanceof Refusal) return [];
    throw error;
  }
}

function lineOf({ time, text }: Entry, lang: keyof Texts): string {
  return time ? `${hourInWords(time)[lang]}: ${text[lang]}` : text[lang];
}

const ASKS = anyOf(
  /(?:ماذا|شو|ايش|وش)(?: في| فيه)? (?:عندي|عنا|لدي|علي|عليي)(?: (?:شي|اشي|مواعيد|شغل|التزامات))?/,
  /(?:ما(?: هي)?|شو|ايش|وش)?(?: هو)? ?(?:مواعيدي|برنامجي|جدولي|برنامج|جدول)/,
  /(?:هل|في) (?:عندي|لدي|علي) (?:شي|اشي|مواعيد|موعد|شغل|التزامات)/,
  /(?:هل )?(?:في|فيه) (?:شي|اشي)(?: (?:عندي|علي))?(?: ولا (?:انا )?(?:فاضي|فاضيه))?/,
  /(?:شو|ايش|ماذا)(?: (?:الاشياء|الشغلات))?(?: اللي)? (?:لازم|ضروري|علي) (?:اعمل|اخلص|اسوي|انجز|ان افعل)(?:ها|ه)?/,
  /what am i doing|am i (?:free|busy)|(?:is there )?anything i (?:should|must|have to|need to) do/,
  /what(?: is|['’]?s)(?: going| planned)? on(?: my (?:calendar|schedule|agenda|plate))?(?: for)?/,
  /what(?: is|['’]?s) (?:planned|my (?:day|schedule|plan|agenda)(?: like)?)(?: for| on)?/,
  /what (?:do (?:i|we) have|have i got)(?: on| planned)?(?: for| on)?/,
  /(?:do i have|have i got|is there) (?:anything|something|any (?:appointments|plans))(?: on| planned)?(?: for| on)?/,
  /my (?:day|schedule|plans?|agenda|appointments)(?: for| on)?/,
);
/** Without a day these ask for something else. */
const ASKS_WITH_DAY =
  /(?:ورجيني|ارني|اعرض|show me|list) (?:مهامي|مهام|مواعيدي|مواعيد|my tasks|my plans)|what i have|what(?: is|['’]?s)(?: going| planned| up)?|(?:ما(?: هي)?|شو|ايش|وش) (?:مهامي|مهام|المهام)|مهامي|مهام|(?:what are )?my tasks(?: for| on)?|what(?: is|['’]?s) left to do|what do i (?:need|have) to do/;
/** Without a question mark they tell something. */
const ASKS_IF =
  /(?:(?:في|فيه|هل|عندي) )*(?:شي|اشي|مواعيد|موعد|شغل)|(?:انا )?(?:فاضي|فاضيه|مشغول|مشغوله)|anything(?: on| planned)?|something(?: on| planned)?/;
const TELL_ME = /ذكرني|ذكريني|احكيلي|قولي?لي|قلي|خبرني|خبريني|(?:remind|tell) me/;
/** «طيب واللي بعده؟» */
const DAY_AFTER =
  /و?(?:اليوم )?اللي بعد(?:ه|ها|و)|وبعده|(?:and |what about )*(?:the (?:day|one) after(?: that)?|the next day)/;
const GOES_ON = /(?:and|و|what about|how about|شو عن|ماذا عن|and what about)+/;

export function readDay(words: Word[], context: Context): Meaning | undefined {
  const goesOn = context.before?.wishes.some(({ deed }) => [lookAtDay.name, readTasks.name].includes(deed.name));
  const shown = context.before?.wishes.at(-1)?.given as { day?: string } | undefined;
  if (goesOn && shown?.day && isAll(trimmed(words, /^[,.?!]$/), DAY_AFTER))
    return { wishes: [wish(lookAtDay, { day: dayAfter(shown.day, 1) })] };
  const when = whenIn(goesOn ? withoutAnd(words) : words, context);
  if (when.rhythm) return undefined;
  const said = when.rest.flat().filter((word) => saidIn([word]));
  const asked = after(said, TELL_ME);
  const around = asked?.length ? asked : said;
  const isAsked = around.length
    ? isAll(around, ASKS) ||
      (words.at(-1)?.plain === '?' && isAll(around, ASKS_IF)) ||
      (when.days.length > 0 && isAll(around, ASKS_WITH_DAY))
    : goesOn && when.days.length > 0;
  if (!isAsked) return undefined;
  const { today } = context;
  // «هالأسبوع» is no day.
  const days = when.days.length ? when.days : when.isUnclear ? [today, dayAfter(today, 1)] : [today];
  const wishes = days.map((day) => wish(lookAtDay, { day }));
  return wishes.length > 1 ? { wishes, asks: { ar: 'أي يوم؟', en: 'Which day?' } } : { wishes };
}

/** «وبعد بكرا؟», "and Wednesday?", "what about Thursday?" */
function withoutAnd(words: Word[]): Word[] {
  const [first, ...others] = after(words, GOES_ON) ?? words;
  const isJoined = first && /^و../.test(first.plain);
  return first
    ? [isJoined ? { ...first, plain: first.plain.slice(1), said: first.said.slice(1) } : first, ...others]
    : [];
}
