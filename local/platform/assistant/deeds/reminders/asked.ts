import { NOTE_LENGTH } from '../../../../../src/store/stored/automations';
import { dayAfter } from '../../../days';
import type { Receipt, Texts } from '../../told';
import { type Context, type Meaning, type Wish, wish } from '../deed';
import { hoursMeant, isToCome, type Moment, momentBefore, momentsOf } from '../reading/moments';
import { isIn, type Said } from '../reading/when';
import { dayInWords, hourInWords, inBoth } from '../wording';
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
  /** What else the same words may ask for. */
  or?: Pick<AskedReminder, 'what' | 'when'>;
  /** The reminder that it replaces. */
  takesBack?: Receipt[];
}

/** The name under which a reminder stays open that lacks something. */
export const OPEN = 'remind';
const MOST_OFFERED = 4;
/** What is proposed where no hour is said. In a part of the day the first two that lie there. */
const HOURS = ['09:00', '18:00'];
const HOURS_IN_PART = ['08:00', '09:00', '20:00', '19:00', '16:00', '17:00', '13:00', '14:00', '05:00'];

export function meaningOf(asked: AskedReminder, context: Context): Meaning {
  const { what, when, takesBack } = asked;
  const openWith = (given: AskedReminder) => ({ deed: OPEN, given });
  if (!what)
    return { wishes: [], asks: { ar: 'بماذا أذكّرك؟', en: 'What shall I remind you of?' }, open: openWith(asked) };
  if (what.length > NOTE_LENGTH) return { wishes: [], asks: TOO_LONG };
  const event = asked.isEvent ? eventOf(when, context) : undefined;
  const { wishes, isSure } = event ? beforeEvent(what, event, context) : wishesOf(what, when, context);
  if (isSure && asked.isClear && !when.isUnclear && !when.isLimit) return { wishes, ...(takesBack && { takesBack }) };
  const others = asked.or ? wishesOf(asked.or.what, asked.or.when, context).wishes : [];
  const offered = [...wishes, ...others].slice(0, MOST_OFFERED);
  // What wasn't offered isn't asked for again.
  const times = when.times.filter((time) => offered.some(({ given }) => (given as Once).time === time));
  const open = openWith({ ...asked, when: { ...when, times: times.length ? times : when.times } });
  return { wishes: offered, asks: questionOf(what, when, offered, context), open };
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

/** When an appointment begins, where that is sure. */
export function eventOf(when: Said, context: Context): Moment | undefined {
  const { moments, isSure } = momentsOf(when, context, '');
  return isSure && !when.isUnclear ? moments[0] : undefined;
}

function beforeEvent(what: string, event: Moment, context: Context): Possible {
  const moments = [momentBefore(event, 60), event].filter((moment) => isToCome(moment, context));
  return { wishes: moments.map((moment) => once(what, moment, context)), isSure: false };
}

function wishesOf(what: string, when: Said, context: Context): Possible {
  const { days, times, part, rhythm } = when;
  // Who names an hour that isn't understood means none of those that are proposed.
  if (when.isUnclear && !times.length && part) return { wishes: [], isSure: false };
  const hours = part
    ? HOURS_IN_PART.filter((time) => isIn(part, time))
        .slice(0, 2)
        .sort()
    : HOURS;
  if (rhythm) {
    const meant = times.length ? hoursMeant(times, what) : hours;
    const daily = meant.map((time) => everyDay(what, time));
    if (rhythm === 'daily') return { wishes: daily, isSure: times.length > 0 && meant.length === 1 && !days.length };
    const [week, on] = days.length ? [7, days] : [1, times.length ? [context.today] : []];
    const next = on.flatMap((day) =>
      meant.map((time) => ({ day: isToCome({ day, time }, context) ? day : dayAfter(day, week), time })),
    );
    return { wishes: [...next.map((moment) => once(what, moment, context)), ...daily], isSure: false };
  }
  if (!times.length) {
    // "Next month": today would be none of it.
    if (when.isUnclear && !days.length) return { wishes: [], isSure: false };
    const proposed = (days.length ? days : [context.today, dayAfter(context.today, 1)])
      .flatMap((day) => hours.map((time) => ({ day, time })))
      .filter((moment) => isToCome(moment, context))
      .sort((one, other) => `${one.day}${one.time}`.localeCompare(`${other.day}${other.time}`));
    return { wishes: proposed.slice(0, 2).map((moment) => once(what, moment, context)), isSure: false };
  }
  const { moments, isSure } = momentsOf(when, context, what);
  if (moments.length) return { wishes: moments.map((moment) => once(what, moment, context)), isSure };
  // The moment has passed: the same hour tomorrow may be meant.
  const tomorrow = times.map((time) => ({ day: dayAfter(context.today, 1), time }));
  return { wishes: tomorrow.map((moment) => once(what, moment, context)), isSure: false };
}

function once(what: string, moment: Moment, { today }: Context): Wish {
  const [on, at] = [dayInWords(moment.day, today), hourInWords(moment.time)];
  const given: Once = { what, ...moment };
  const hour = /\d$/.test(on.ar) ? `الساعة ${at.ar}` : at.ar;
  return wish(remindOnce, given, { ar: `${on.ar} ${hour}`, en: `${on.en} at ${at.en}` });
}

function everyDay(what: string, time: string): Wish {
  const at = hourInWords(time);
  return wish(remindDaily, { what, time }, { ar: `كل يوم ${at.ar}`, en: `every day at ${at.en}` });
}

function questionOf(what: string, { days, times, rhythm }: Said, wishes: Wish[], context: Context): Texts {
  const [first, ...others] = wishes.map(({ given }) => given as Once);
  const isSameDay = others.every(({ day }) => day === first?.day);
  const labels = inBoth((lang) =>
    wishes
      .map(({ label }, place) => (place && isSameDay ? hourInWords(others[place - 1]?.time ?? '') : label)?.[lang])
      .join({ ar: ' أم ', en: ' or ' }[lang]),
  );
  if (rhythm === 'other')
    return {
      ar: `أذكّرك مرة واحدة، أو كل يوم في الساعة نفسها. أيهما تريد: ${what}؟`,
      en: `I remind you once, or every day at the same hour. Which shall it be: ${what}?`,
    };
  const isOver = days.length > 0 && days.every((day) => times.every((time) => !isToCome({ day, time }, context)));
  if (isOver && times.length)
    return { ar: `هذا الوقت مضى. متى أذكّرك: ${what}؟`, en: `That time has passed. When shall I remind you: ${what}?` };
  if (!times.length) return { ar: `متى أذكّرك: ${what}؟`, en: `When shall I remind you: ${what}?` };
  return { ar: `أذكّرك ${labels.ar}: ${what}؟`, en: `Shall I remind you ${labels.en}: ${what}?` };
}
