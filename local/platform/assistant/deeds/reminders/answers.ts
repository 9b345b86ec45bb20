import { twoDigits } from '../../../../../src/util/time';
import type { Context, Meaning, Wish } from '../deed';
import { dayAt } from '../reading/calendar';
import { hourAt } from '../reading/clock';
import { around, isIn, type Said, spansIn, together } from '../reading/when';
import { after, beginning, find, isAll, saidIn, several, type Word } from '../reading/words';
import { type AskedReminder, eventOf, meaningOf, OPEN } from './asked';
import type { Daily, Once } from './reminders';
import { earlierIn, isOneThing, isQuestion, momentEarlier, thingIn, WITH_HOUR } from './thing';

/** How people answer what the assistant asks of a reminder, and how they correct the last one. */

/** What people say around an answer or a correction. */
const CORRECTS = several(
  /لا|no|nope|ay|oh|oops|wait|sorry|actually|اسف|عفوا|اسمع|قصدي|i mean|i meant|خليها|خليه|خليهم|غيرها|غيريها|عدلها|بدلها|انقلها|اجلها|make (?:it|that)|(?:change|move|set) (?:it|that) to|بس|فقط|only|just|,/,
);
const FILLS = several(
  /يعني|احسن|افضل|بدي|بدي اياها|يلا|let['’]?s say|maybe|instead|better|rather|بدالها|(?:is |would be |sounds |that['’]s )?(?:fine|good|perfect|great|ok|okay)|works(?: for me)?|please|منيحه?|كويسه?|مناسبه?|بناسبني|تمام|[,.!]/,
);
/** «وكمان الساعة 8 المسا»: the same once more. */
const ALSO = /و?كمان|and also|also|and/;
const NOT = /مش|مو|not|بدل|instead of/;

const NOTHING =
  /(?:خلص|خلاص|شكرا|ولا|انسي?|ما بدي|بطلت|الغي\S*|nothing|never ?mind|cancel|forget|stop|thanks|thank you|i don['’]t).*/;

/** The rest of a reminder that lacked something. */
export function answered(words: Word[], context: Context): Meaning | undefined {
  const { before } = context;
  if (before?.open?.deed !== OPEN) return undefined;
  const open = before.open.given as AskedReminder;
  const said = after(words, CORRECTS) ?? words;
  const earlier = open.isEvent ? earlierIn(said) : undefined;
  const event = earlier && eventOf(open.when, context);
  if (event) return meaningOf({ ...open, isEvent: false, ...momentEarlier(event, earlier, context) }, context);
  const { when, rest } = timesIn(said, context);
  if (open.what ? rest.length || !isTelling(when) : beginning(said, NOTHING) || isQuestion(said)) return undefined;
  const what = open.what || thingIn(rest);
  return meaningOf(
    {
      ...open,
      what,
      when: completed(open.when, inOtherHalf(when, open.when.times)),
      isClear: isOneThing(rest, context),
      isEvent: open.isEvent && !when.times.length,
    },
    context,
  );
}

/** The newer words hold, and what they leave open is known from before. */
function completed(known: Said, said: Said): Said {
  const days = said.days.filter((day) => known.days.includes(day));
  const times = said.times.filter((time) => known.times.includes(time));
  return together([
    {
      days: days.length ? days : said.days.length || said.rhythm ? said.days : known.days,
      times: said.times.length > 1 && times.length ? times : said.times.length ? said.times : known.times,
      part: said.part ?? (said.times.length === 1 ? undefined : known.part),
      rhythm: said.rhythm ?? (said.days.length || known.rhythm === 'other' ? undefined : known.rhythm),
      isUnclear: said.isUnclear,
    },
  ]);
}

/** «لا، الأربعاء», "make it 9:30": the last answer's reminder at another time. */
export function corrected(words: Word[], context: Context): Meaning | undefined {
  const { done, before } = context;
  const receipts = done.filter(({ deed }) => deed.startsWith('remind_'));
  // A guest has no receipts: the command on the phone is written anew.
  const set = receipts.length || before?.asks ? receipts : (before?.wishes ?? []).filter(isReminder);
  const [last, ...more] = set;
  const also = after(words, ALSO);
  const following = also ?? after(words, CORRECTS);
  if (!last || more.length || !following) return undefined;
  const takesBack = receipts.length && !also ? { takesBack: receipts } : {};
  const { what, day, time } = last.given as Daily & Partial<Once>;
  const earlier = day ? earlierIn(following) : undefined;
  if (day && earlier) {
    const moment = momentEarlier({ day, time }, earlier, context);
    return meaningOf({ what, ...moment, ...takesBack }, context);
  }
  const { when, rest } = timesIn(following, context);
  if (!isTelling(when) || (also && !when.times.length)) return undefined;
  // It is not clear whether the appointment is at another time, or only the reminder.
  const appointment = WITH_HOUR.exec(what);
  if (appointment && (when.times.length || when.part || appointment.groups?.date)) return { wishes: [], asks: ANEW };
  const known: Said = { days: day ? [day] : [], times: [time], ...(!day && { rhythm: 'daily' }) };
  const meant = inOtherHalf(when, [time]);
  const changed = completed(known, { ...meant, times: nearest(meant, time) });
  // Who says why doesn't ask for more: "no, 3 pm, school finishes late".
  const isReason = rest.every((piece) => /^[,.]$/.test(piece[0]?.plain ?? '')) && isOneThing(rest, context);
  return meaningOf({ what, when: changed, isClear: isReason, ...takesBack }, context);
}

function isReminder({ deed }: Wish): boolean {
  return deed.name.startsWith('remind_');
}

const ANEW = {
  ar: 'اكتب لي الموعد ووقت التذكير معاً، فأضبطه من جديد.',
  en: 'Write the appointment and the time of the reminder together, and I set it anew.',
};

function isTelling({ days, times, part, rhythm }: Said): boolean {
  return Boolean(days.length || times.length || part || rhythm);
}

/** When a short answer says, without the day that it denies: «مش الثلاثا، الاربعا». */
function timesIn(words: Word[], context: Context): { when: Said; rest: Word[][] } {
  const denied = find(words, NOT);
  const length = denied && (dayAt(denied.after, context, 'next') ?? hourAt(denied.after))?.length;
  const all = length ? [...denied.before, ...denied.after.slice(length)] : words;
  const end = all.findIndex((_, from) => from > 0 && isAll(all.slice(from), FILLS));
  const said = end < 0 ? all : all.slice(0, end);
  const spans = spansIn(said, context);
  const rest = around(said, spans).filter((piece) => saidIn(piece) && !isAll(piece, FILLS));
  return { when: together(spans.map(({ when }) => when)), rest };
}

/** «لا، المسا» is the same hour of the clock. */
function inOtherHalf(said: Said, times: string[]): Said {
  const { part } = said;
  if (said.times.length || !part) return said;
  return { ...said, times: [...new Set(times.flatMap(bothHalves))].filter((time) => isIn(part, time)) };
}

function bothHalves(time: string): string[] {
  const [hour = 0, minutes = ''] = [Number(time.slice(0, 2)), time.slice(2)];
  return [hour % 12, (hour % 12) + 12].map((each) => `${twoDigits(each)}${minutes}`);
}

const NEAR_MINUTES = 4 * 60;

/** "Make it 9:30" stays in the same half of the day where that is near. */
function nearest({ times, part }: Said, time: string): string[] {
  const inPart = part ? times.filter((each) => isIn(part, each)) : times;
  const near = inPart.filter((each) => Math.abs(minutesOf(each) - minutesOf(time)) <= NEAR_MINUTES);
  return near.length === 1 ? near : inPart;
}

function minutesOf(time: string): number {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return hours * 60 + minutes;
}
