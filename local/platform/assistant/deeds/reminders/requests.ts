import { parseAutomationCommand } from '../../../../../src/agent/automation-command';
import { ammanClock } from '../../../../../src/util/time';
import type { Receipt } from '../../told';
import { type Context, type Meaning, wish } from '../deed';
import { UNREAL } from '../reading/talk';
import { around, spansIn, together } from '../reading/when';
import { after, beginning, find, isAll, plainOf, saidIn, several, type Word } from '../reading/words';
import { answered, corrected } from './answers';
import { type AskedReminder, eventOf, meaningOf, OPEN } from './asked';
import { ALARM, remindDaily, remindOnce, WAKE_UP } from './reminders';
import { CONDITION, earlierIn, isAppointment, isQuestion, momentEarlier, readThing, thingIn, withHour } from './thing';

/*
 * How people ask to be reminded. Only a sentence in which nothing is left over is carried out.
 */

/** What stands before an order and says nothing by itself. */
const WANTS = `(?:و|and|also|كمان|بدي|بدنا|بدك|ودي|لازم|خليكي?|ا?ياكي?|ارجو|الرجاء|يرجي|يا \\S+|ماما|بابا|ممكن|بتقدري?|تقدري?|فيكي?|ياريت|يا ريت|و?(?:لا|ما) تنس\\S*|منك|اياكي?|ان|انك|(?:can|could|would|will) you|i (?:want|need)(?: you)?(?: to)?|i(?: would|'d) like(?: you)?(?: to)?|(?:don['’]?t|do not) forget to|,)`;
const COURTESY = several(new RegExp(WANTS));
const ORDER = new RegExp(
  [
    `(?:${WANTS} )*(?:و?ت?(?:(?:ذكر|فكر|نبه|صح|فيق)ي?ني|ذكرنا)|تذكيري|تنبيهي|(?:لا|ما) تخلي(?:ي)?ني انسي|(?:be|get) reminded|اصحي|افيق|(?:wake|get) up|make sure(?: that)? i|(?:remind|remember|nudge|ping|alert|notify|prompt|buzz|warn)(?: to)? (?:me|us)|(?:don['’]?t|do not) let me forget|wake me(?: up)?|tell me(?= (?:(?:at \\d|tomorrow|tonight|every) .*)?to ))`,
    `(?:${WANTS} )*(?:(?:حط|اعمل|سجل|سوي|ضع|اضبط|زبط|ظبط|ضبط|ضيف|اضف)(?:ي?لي|ي)? (?:لي )?)?(?:ال)?(?:(?:تذكير|تنبيه)ا?(?: يوميا?)?(?: مره واحده)?|منبها?(?: ع| علي)?)`,
    `(?:${WANTS} )*(?:(?:set|make|create|add|give me|put|schedule|(?:can|could) i (?:get|have))(?: me)?(?: up)? (?:the |my )?)?(?:an? )?(?:new )?(?:daily )?(?:reminder|alarm)(?: for me)?`,
  ].join('|'),
);
/** Only these are orders also in the middle of a sentence. "Songs that remind me of home" are none. */
const LATE_ORDER =
  /(?:ذكر|فكر|نبه|صح|فيق)ي?ني|(?:لا|ما) تنساني|(?:remind|nudge|alert|nag) me|wake me(?: up)?|tell me(?= to )|(?:don['’]?t|do not) let me forget/;
const WAKES = /صح|فيق|wake/;
/** «فكرني أدفع», «فكرني بالدوا». «فكرني نايم» says that somebody took me for something. */
const IS_TO_DO = /^(?:[ب:]|ا(?!ن[يهو]?$))/;
const TOLD = /(?:^| )(?:لا|ما|مش|ليش|كيف|مين|اللي|الي|يلي|هو|هي|كان|دايما|انه)$/;
const YESTERDAY = /اول امبارح|امبارح|مبارح|امس|yesterday/;
const CLOSING = several(
  /و?لا تنسي?|ضروري|اوكي|تمام|طيب|ماشي|الله يخليكي?|ok|okay|don['’]?t forget|thanks|thank you|شكرا|once|مره وحده|مره واحده|[?.!,]/,
);

export function readReminder(words: Word[], context: Context): Meaning | undefined {
  return readCommand(words) ?? readRequest(words, context);
}

/** The app's own command comes here where the app has ended before it was carried out. */
function readCommand(words: Word[]): Meaning | undefined {
  const asked = parseAutomationCommand(saidIn(words));
  if (!asked || !('action' in asked) || asked.action !== 'chat_reminder') return undefined;
  const { kind, time, runAt, note: what } = asked;
  if (kind === 'recurring') return { wishes: [wish(remindDaily, { what, time })] };
  const [day = '', hour = ''] = ammanClock(runAt).split(' ');
  return { wishes: [wish(remindOnce, { what, day, time: hour })] };
}

function readRequest(words: Word[], context: Context): Meaning | undefined {
  const sentence = withoutClosing(words);
  const order = beginning(sentence, ORDER);
  if (order) return ordered(order.after, order.found, context);
  const late = find(sentence, LATE_ORDER);
  if (late && !TOLD.test(plainOf(late.before)) && !find(late.before, UNREAL))
    return orderedLate(late.before, late.after, late.found, context);
  if (find(words, /\?/)) return undefined;
  return answered(sentence, context) ?? corrected(sentence, context);
}

function withoutClosing(words: Word[]): Word[] {
  const place = words.findIndex((_, from) => isAll(words.slice(from), CLOSING));
  return place < 0 ? words : words.slice(0, place);
}

/** What stands behind "remind me", with the time that stood before it. */
function ordered(words: Word[], order: Word[], context: Context, isClear = true): Meaning | undefined {
  if (isQuestion(words) || find(words, YESTERDAY)) return undefined;
  const read = readThing(words, context);
  const [thing] = around(words, spansIn(words, context)).flat();
  const kind = plainOf(order);
  const lang = /[ء-ي]/.test(kind) ? 'ar' : 'en';
  const isWaking = WAKES.test(kind);
  const itself = isWaking ? WAKE_UP[lang] : /منبه|alarm/.test(kind) ? ALARM[lang] : '';
  const { days, times, part, rhythm } = read.when;
  // People get up in the morning, except from a nap this afternoon.
  const isNap =
    !days.length && !rhythm && times.some((time) => time > context.now && time >= '12:00' && time < '18:00');
  const isMorning = isWaking && !part && !isNap;
  return meaningOf(
    {
      ...read,
      what: read.what ? wakingFor(order, read.what) : itself,
      when: together([
        read.when,
        ...(isMorning ? [{ part: 'صبح' }] : []),
        ...(/daily|يومي/.test(kind) ? [{ rhythm: 'daily' as const }] : []),
      ]),
      isClear:
        isClear &&
        read.isClear &&
        !/اصحي|افيق|^(?:.* to )?(?:get|wake) up/.test(kind) &&
        !(/فكر/.test(kind) && !IS_TO_DO.test(thing?.plain ?? '')),
      takesBack: replacedBy(read.what, context),
    },
    context,
  );
}

/** Who chooses one of the hours that a correction has offered corrects with it. */
function replacedBy(what: string, { before }: Context): Receipt[] | undefined {
  const open = before?.open?.deed === OPEN ? (before.open.given as AskedReminder) : undefined;
  return open?.what === what ? open.takesBack : undefined;
}

/** «عندي امتحان الاربعا الساعة 11 ذكرني قبلها بيوم», «كل يوم الساعة 8 الصبح ذكرني بالدوا». */
function orderedLate(before: Word[], following: Word[], order: Word[], context: Context): Meaning | undefined {
  const told = after(before, COURTESY) ?? before;
  const spans = spansIn(told, context);
  // «ماما ذكريني»: only the masculine form may also tell that somebody has reminded me.
  if (before.length === 1 && !spans.length && /يني$/.test(plainOf(order))) return ordered(following, order, context);
  if (beginning(told, CONDITION)) return ordered(following, order, context, false);
  if (!spans.length) return undefined;
  const pieces = around(told, spans);
  if (!pieces.some(saidIn)) return ordered([...told, ...following], order, context);
  // "My wife will remind me at 8": English marks where an order begins.
  if (
    /^(?:remind|wake|nudge|alert|nag|tell)/.test(plainOf(order)) &&
    !/^(?:[,.!?]|please|pls|so|and)$/.test(told.at(-1)?.plain ?? '')
  )
    return undefined;
  const when = together(spans.map(({ when }) => when));
  // What is said in a sentence of its own is not what to be reminded of: "… don't let me forget, there's a good chap".
  if (/^[,.!]$/.test(following[0]?.plain ?? ''))
    return meaningOf({ what: thingIn(pieces), when, isClear: false }, context);
  const earlier = earlierIn(following);
  if (!earlier && saidIn(following)) {
    if (spansIn(following, context).length) return ordered(following, order, context, false);
    return meaningOf({ what: thingIn([following]), when, isClear: false }, context);
  }
  const event = earlier && eventOf(when, context);
  const what = thingIn(pieces);
  if (!event)
    return meaningOf({ what, when, isClear: false, isEvent: !when.rhythm && isAppointment(pieces[0] ?? []) }, context);
  const reminder = momentEarlier(event, earlier, context);
  const named = withHour(what, event, reminder.when.days[0]);
  return meaningOf({ what: wakingFor(order, named), ...reminder }, context);
}

/** Whoever has to get up for it. */
function wakingFor(order: Word[], what: string): string {
  const kind = plainOf(order);
  return WAKES.test(kind) ? `${WAKE_UP[/wake/.test(kind) ? 'en' : 'ar']}: ${what}` : what;
}
