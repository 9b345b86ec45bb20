import type { UserAsset } from '../../../../src/platform/endpoints/assets';
import type { DayGatherResult, DayPlan } from '../../../../src/platform/endpoints/daily-life';
import type { HouseholdBill, KidsAppointment } from '../../../../src/platform/endpoints/household';
import type { MemoryCard } from '../../../../src/platform/endpoints/memory';
import type { UserTask } from '../../../../src/platform/endpoints/tasks';
import type { Automation } from '../../../../src/store/app-state';
import type { TravelEvent, TravelFlight, TravelHotel } from '../../../../src/store/records/travel';
import { ammanClock, ammanDay } from '../../../../src/util/time';
import { Refusal } from '../../refusal';
import type { Question } from '../question';
import type { Texts, Told } from '../told';
import type { Deed } from './deed';
import type { Hands } from './hands';
import { cardsAbout } from './memory';
import { isKindOf } from './reading/goods';
import { stemOf } from './reading/names';
import { type Word, wordsOf } from './reading/words';
import { onThePhone } from './tasks';
import { dayInWords, hourInWords, inARow, listed, momentInWords, say, tellAll } from './wording';

/** Something on a day. */
interface Entry {
  day?: string;
  /** As HH:MM. */
  time?: string;
  text: Texts;
  /** It doesn't go away with its day. */
  stays?: boolean;
  isDaily?: boolean;
}

const same = (text: string): Texts => ({ ar: text, en: text });

/** What comes daily stands on the given day. */
function source<Row>(path: string, list: string, entryOf: (row: Row, day: string) => Entry) {
  return async (hands: Hands, day: string): Promise<Entry[]> => {
    const { [list]: rows = [] } = await hands.read<Record<string, Row[]>>(path);
    return rows.map((row) => entryOf(row, day));
  };
}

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
  sentence: ({ day }) => say('ماذا عندي {on}؟', 'What do I have {on}?', { on: onDay(day) }),
  async carryOut({ hands }, { day }) {
    const on = onDay(day);
    return tellAll(
      (await entriesOn(day, hands)).map(({ time, text }) => inARow([time && hourInWords(time), text], ': ')),
      say('لا شيء عندك {on}.', 'You have nothing {on}.', { on }),
      say('عندك {on}', 'You have {on}', { on }),
    );
  },
  forGuest: () => onThePhone,
};

/** "today", "on Sunday 10/1". */
function onDay(day: string): Texts {
  const { ar, en } = dayInWords(day);
  return { ar, en: /^[A-Z]/.test(en) ? `on ${en}` : en };
}

async function entriesOn(day: string, hands: Hands): Promise<Entry[]> {
  const isToday = day === ammanDay();
  const kept = await entriesWithDay(day, hands);
  const isOn = (entry: Entry) => entry.day === day || (isToday && entry.stays && entry.day && entry.day < day);
  const all = [...kept.filter(isOn), ...(await planned(day, hands)), ...(await calendar(day, hands))];
  // An appointment has its own reminder, and a plan is made of what there is. Two reminders at other hours are two.
  const isReminder = ({ isDaily }: Entry) => isDaily !== undefined;
  const isAgain = (one: Entry, other: Entry) =>
    one.text.ar === other.text.ar && (one.time === other.time || !isReminder(one) || !isReminder(other));
  const once = all.filter((entry, place) => all.findIndex((other) => isAgain(entry, other)) === place);
  return once.sort((one, other) => (one.time || 'z').localeCompare(other.time || 'z'));
}

async function entriesWithDay(day: string, hands: Hands): Promise<Entry[]> {
  return (await Promise.all(sources.map((entriesIn) => entriesIn(hands, day)))).flat();
}

async function planned(day: string, hands: Hands): Promise<Entry[]> {
  const { plan } = await hands.read<{ plan: DayPlan | null }>(`/api/vorla/batch11a/day-plan?day=${day}`);
  return plan?.items.map((item) => ({ text: same(item) })) ?? [];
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
    const lines = found.map(lineOf);
    if (lines.length) return { result: lines.length > 1 ? listed(lines) : inARow([...lines, '.'], '') };
    if (!name) return { result: { ar: 'لا مواعيد قادمة عندك.', en: 'You have no appointments to come.' } };
    // "The plumber comes on Mondays" is kept without a day.
    const { items } = await hands.read<{ items: MemoryCard[] }>('/api/memory/items');
    const cards = items.map(({ text }) => text);
    const none = { ar: `لا موعد عندي باسم «${name}».`, en: `I have no day noted for “${name}”.` };
    return { result: cardsAbout(wordsOf(name), cards) ?? none };
  },
  forGuest: () => onThePhone,
};

const MOST_TOLD = 5;

/** «شو تذكيراتي؟»: those to come, and the daily ones. */
export async function remindersTold({ hands }: Question): Promise<Told> {
  if (!hands) return onThePhone;
  const today = ammanDay();
  const isSet = ({ isDaily, day = '' }: Entry) => isDaily !== undefined && day >= today;
  return tellAll(
    (await entriesWithDay(today, hands)).filter(isSet).map(lineOf),
    { ar: 'لا تذكيرات عندك.', en: 'You have no reminders.' },
    { ar: 'تذكيراتك', en: 'Your reminders' },
  );
}

function lineOf({ day, time, text, isDaily }: Entry): Texts | undefined {
  return inARow([text, momentInWords({ day: isDaily ? undefined : day, time })]);
}

const APPOINTMENT = /^(?:appointments?|(?:ال)?موعدي?|مواعيدي?)$/;

function isNamed(text: string, name: string): boolean {
  const words = wordsOf(text);
  const sought = wordsOf(name).filter((word) => stemOf(word) && !APPOINTMENT.test(word.plain));
  const isThere = (word: Word) => words.some((other) => stemOf(other) === stemOf(word)) || isKindOf(text, word.said);
  return sought.every(isThere);
}

/** Who asks so wants to know a day or an hour. */
export const ASKS_WHEN =
  /متي|ايمتي|ايمتا|امتي|وينتا|(?:اي|كم) ساعه|الساعه كم|اي يوم|(?:when|what time|what day|which day)(?:['’]?s)?/;
