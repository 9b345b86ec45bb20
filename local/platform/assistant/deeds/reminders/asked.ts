import { NOTE_LENGTH } from '../../../../../src/store/stored/automations';
import { dayAfter } from '../../../days';
import type { Texts } from '../../told';
import { type Context, type Meaning, type Wish, wish } from '../deed';
import { coming, hoursMeant, isToCome, type Moment, momentBefore, momentsOf } from '../reading/moments';
import { isIn, type Said, together } from '../reading/when';
import { isAll, wordsOf } from '../reading/words';
import { dayInWords, hourInWords, inARow, say } from '../wording';
import { type Once, remindDaily, remindOnce } from './reminders';

/** A reminder as somebody asks for it, and what becomes of it: it is set, offered, or something is asked. */
export interface AskedReminder {
  /** Empty where nobody has said it yet. */
  what: string;
  when: Said;
  /** Whether each word of the sentence is accounted for. */
  isClear: boolean;
  /** The hour is that of the appointment, of which people want to hear before. */
  isEvent?: boolean;
}

const MOST_OFFERED = 4;
/** What is proposed where no hour is said. In a part of the day the first two that lie there. */
const HOURS = ['09:00', '18:00'];
const HOURS_IN_PART = ['08:00', '09:00', '20:00', '19:00', '16:00', '17:00', '13:00', '14:00', '05:00', '04:00'];

export function meaningOf(asked: AskedReminder, context: Context): Meaning {
  const { what, when } = asked;
  if (!what) return { wishes: [], asks: { ar: 'بماذا أذكّرك؟', en: 'What shall I remind you of?' } };
  if (what.length > NOTE_LENGTH) return { wishes: [], asks: TOO_LONG };
  const event = asked.isEvent && !when.rhythm ? eventOf(asked, context) : undefined;
  const { wishes, isSure } = event ? beforeEvent(what, event, context) : wishesOf(what, when, context);
  if (isSure && asked.isClear && !when.isUnclear && !when.isLimit) return { wishes };
  const offered = wishes.slice(0, MOST_OFFERED);
  return { wishes: offered, asks: questionOf(what, when, offered, context) };
}

const TOO_LONG: Texts = {
  ar: `نص التذكير أطول من ${NOTE_LENGTH} حرف. اكتبه أقصر.`,
  en: `A reminder has at most ${NOTE_LENGTH} letters. Write it shorter.`,
};

interface Possible {
  wishes: Wish[];
  /** The only one is what was meant. */
  isSure: boolean;
}

const AT_NIGHT = /طي[اّ]ر|رحل|مطار|فجر|سحور|flight|plane|airport|fajr|suh/i;

/** When an appointment begins, where that is sure. */
export function eventOf({ what, when }: Pick<AskedReminder, 'what' | 'when'>, context: Context): Moment | undefined {
  // Nobody sees a dentist at 3 in the night.
  const byDay = AT_NIGHT.test(what) ? [] : when.times.filter((time) => time >= '07:00');
  const times = byDay.length ? byDay : when.times;
  const { moments, isSure } = momentsOf({ ...when, times }, context, what);
  return isSure && !when.isUnclear ? moments[0] : undefined;
}

function beforeEvent(what: string, event: Moment, context: Context): Possible {
  const moments = [event, momentBefore(event, 60)].filter((moment) => isToCome(moment, context));
  return { wishes: moments.map((moment) => once(what, moment, context)), isSure: false };
}

const DAWN = /(?:(?:وقت|صلاه|[اني]?صلي|pray|the) )?(?:ال)?(?:سحور|فجر|fajr|suh(?:oo|u)r)(?: prayer)?|[اني]?تسحر/;
const TARAWIH = /(?:(?:صلاه|[اني]?صلي|pray) )?(?:ال)?(?:تراويح|taraw\S+)(?: prayers?)?/;

/** «السحور» at 4 is before dawn, «التراويح» at 8 in the evening. Bread for it is bought at any hour. */
function withPart(what: string, said: Said): Said {
  const words = wordsOf(what);
  const part = isAll(words, DAWN) ? 'فجر' : isAll(words, TARAWIH) ? 'تراويح' : undefined;
  return part && !said.part ? { ...together([said, { part }]), isUnclear: said.isUnclear } : said;
}

function wishesOf(what: string, said: Said, context: Context): Possible {
  const when = withPart(what, said);
  const { days, times, part, rhythm } = when;
  const tomorrow = dayAfter(context.today, 1);
  const all = (moments: Moment[]) => moments.map((moment) => once(what, moment, context));
  // Who names an hour that isn't understood means none of those that are proposed. "Next month" is none of these days.
  if (when.isUnclear && !times.length && (part || !(days.length || rhythm))) return { wishes: [], isSure: false };
  const inPart = HOURS_IN_PART.filter((time) => part && isIn(part, time)).slice(0, 2);
  const hours = part ? inPart.sort() : HOURS;
  if (rhythm) {
    const meant = times.length ? hoursMeant(times, what) : hours;
    const daily = meant.map((time) => everyDay(what, time));
    if (rhythm === 'daily') return { wishes: daily, isSure: times.length > 0 && meant.length === 1 && !days.length };
    const [week, on] = days.length ? [7, days] : [1, times.length ? [context.today] : []];
    const next = on.flatMap((day) =>
      meant.map((time) => ({ day: isToCome({ day, time }, context) ? day : dayAfter(day, week), time })),
    );
    return { wishes: [...all(next), ...daily], isSure: false };
  }
  if (!times.length) return { wishes: all(coming({ days, times: hours }, context).slice(0, 2)), isSure: false };
  const { moments, isSure } = momentsOf(when, context, what);
  // The moment has passed: the same hour tomorrow may be meant.
  return { wishes: all(moments.length ? moments : coming({ days: [tomorrow], times }, context)), isSure };
}

function once(what: string, moment: Moment, { today }: Context): Wish {
  const [on, at] = [dayInWords(moment.day, today), hourInWords(moment.time)];
  const label = say(/\d$/.test(on.ar) ? '{on} الساعة {at}' : '{on} {at}', '{on} at {at}', { on, at });
  return wish(remindOnce, { what, ...moment }, label);
}

function everyDay(what: string, time: string): Wish {
  return wish(remindDaily, { what, time }, say('كل يوم {at}', 'every day at {at}', { at: hourInWords(time) }));
}

function questionOf(what: string, { days, times, rhythm }: Said, wishes: Wish[], context: Context): Texts {
  if (rhythm === 'other')
    return {
      ar: `أذكّرك مرة واحدة، أو كل يوم في الساعة نفسها. أيهما تريد: ${what}؟`,
      en: `I remind you once, or every day at the same hour. Which shall it be: ${what}?`,
    };
  const isOver = days.length > 0 && days.every((day) => times.every((time) => !isToCome({ day, time }, context)));
  if (isOver && times.length)
    return { ar: `هذا الوقت مضى. متى أذكّرك: ${what}؟`, en: `That time has passed. When shall I remind you: ${what}?` };
  if (!times.length) return { ar: `متى أذكّرك: ${what}؟`, en: `When shall I remind you: ${what}?` };
  // "Tomorrow at 8 am or 8 pm"
  const [first, ...others] = wishes.map(({ given }) => given as Once);
  const isSameDay = others.every(({ day }) => day === first?.day);
  const hours = isSameDay ? others.map(({ time }) => hourInWords(time)) : wishes.slice(1).map(({ label }) => label);
  const when = inARow([wishes[0]?.label, ...hours], { ar: ' أم ', en: ' or ' });
  return say('أذكّرك {when}: {what}؟', 'Shall I remind you {when}: {what}?', { when, what });
}
