import type { Automation } from '../../../../src/store/app-state';
import { NOTE_LENGTH } from '../../../../src/store/stored/automations';
import { ammanClock, ammanMoment, nowIso } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import type { Texts, Told } from '../told';
import { type Asking, type Context, type Deed, type Meaning, wish } from './deed';
import type { Hands } from './hands';
import { type When, whenIn } from './reading/when';
import { after, saidIn, type Word } from './reading/words';
import { dayInWords, hourInWords } from './wording';

interface Once {
  what: string;
  day: string;
  time: string;
}
type Daily = Omit<Once, 'day'>;

const what = { type: 'string', description: 'what to remind of, in the words of the user' } as const;
const time = { type: 'string', format: 'time', description: 'HH:MM, 24 hours' } as const;
const PATH = '/api/automations';

export const remindOnce: Deed<Once> = {
  name: 'remind_once',
  about: 'Reminds the user of something once.',
  takes: { what, day: { type: 'string', format: 'date', description: 'YYYY-MM-DD' }, time },
  sentence({ what, day, time }) {
    const [on, at] = [dayInWords(day, today()), hourInWords(time)];
    return { ar: `ذكّرني ${on.ar} الساعة ${at.ar}: ${what}`, en: `Remind me ${on.en} at ${at.en}: ${what}` };
  },
  async carryOut(asking, given) {
    const { what, day, time } = given;
    const runAt = ammanMoment(day, time);
    const id = await make(asking.hands, { kind: 'once', runAt, note: what });
    const [on, at] = [dayInWords(day, today()), hourInWords(time)];
    return made(
      asking,
      { deed: 'remind_once', id, name: what, given },
      {
        ar: `سأذكّرك ${on.ar} الساعة ${at.ar}: ${what}.`,
        en: `I will remind you ${on.en} at ${at.en}: ${what}.`,
      },
    );
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
  forGuest: ({ what, day, time }) =>
    commandFor({ ar: `تذكير مرة واحدة: ${what} ${day} ${time}`, en: `remind once: ${what} ${day} ${time}` }),
};

export const remindDaily: Deed<Daily> = {
  name: 'remind_daily',
  about: 'Reminds the user of something every day at the same time.',
  takes: { what, time },
  sentence({ what, time }) {
    const at = hourInWords(time);
    return { ar: `ذكّرني كل يوم الساعة ${at.ar}: ${what}`, en: `Remind me every day at ${at.en}: ${what}` };
  },
  async carryOut(asking, given) {
    const { what, time } = given;
    const id = await make(asking.hands, { kind: 'recurring', time, note: what });
    const at = hourInWords(time);
    return made(
      asking,
      { deed: 'remind_daily', id, name: what, given },
      {
        ar: `سأذكّرك كل يوم الساعة ${at.ar}: ${what}.`,
        en: `I will remind you every day at ${at.en}: ${what}.`,
      },
    );
  },
  takeBack: remindOnce.takeBack,
  forGuest: ({ what, time }) =>
    commandFor({ ar: `أتمتة: تذكير ${time} ${what}`, en: `automation: reminder ${time} ${what}` }),
};

async function make(hands: Hands, fields: object): Promise<string> {
  const body = { action: 'chat_reminder', ...fields };
  return (await hands.change<{ automation: Automation }>('POST', PATH, body)).automation.id;
}

/** The first reminder of a conversation says when reminders come: nothing runs while the app is closed. */
function made({ earlier }: Asking, receipt: NonNullable<Told['receipts']>[0], said: Texts): Told {
  const isFirst = !earlier.some(({ deed }) => deed.startsWith('remind_'));
  const comes = {
    ar: ' يصلك التذكير والتطبيق مفتوح أمامك، وإلا فعندما تفتحه.',
    en: ' It comes while the app is on your screen, or else when you next open it.',
  };
  return {
    result: isFirst ? { ar: said.ar + comes.ar, en: said.en + comes.en } : said,
    receipts: [receipt],
  };
}

/** A guest's reminders live on their phone, which makes them itself when this is sent. */
function commandFor(sentence: Texts): Told {
  return {
    words: {
      ar: `أرسل هذه، فيذكّرك التطبيق:\n${sentence.ar}`,
      en: `Send this, and the app reminds you:\n${sentence.en}`,
    },
    offers: [{ label: { ar: 'ضعها في صندوق الكتابة', en: 'Put it into the message box' }, sentence }],
  };
}

const ASKS = /ذكر(?:ني|يني)|تذكير|remind me|reminder/;
/** What leads to the thing: "… بطلب الزبون", "to call". */
const LEADS = /[:,]|اني|انه|ان|to|of|that|about/;

export function readReminder(words: Word[], context: Context): Meaning | undefined {
  const open = context.before?.open;
  const isAnswer = open?.deed === 'remind' && !after(words, ASKS);
  const following = isAnswer ? words : after(words, ASKS);
  if (!following) return undefined;
  const when = whenIn(following, context);
  const said = when.rest.map((piece) => saidIn(after(piece, LEADS) ?? piece)).filter(Boolean);
  if (isAnswer && said.length) return undefined;
  const what = isAnswer ? (open.given as Daily).what : withoutLead(said.join(' '));
  return meaningOf(what, when, context, said.length > 1);
}

function meaningOf(what: string, when: When, context: Context, isPieced: boolean): Meaning {
  const open = { deed: 'remind', given: { what } };
  if (!what) return { wishes: [], asks: { ar: 'بماذا أذكّرك، ومتى؟', en: 'What shall I remind you of, and when?' } };
  if (what.length > NOTE_LENGTH)
    return {
      wishes: [],
      asks: {
        ar: `نص التذكير أطول من ${NOTE_LENGTH} حرف. اكتبه أقصر.`,
        en: `A reminder has at most ${NOTE_LENGTH} letters. Write it shorter.`,
      },
    };
  const wishes = when.rhythm
    ? when.times.map((time) => wish(remindDaily, { what, time }))
    : momentsOf(when, context).map((moment) => wish(remindOnce, { what, ...moment }));
  if (wishes.length === 1 && !when.isUnclear && !isPieced) return { wishes };
  if (wishes.length) return { wishes, asks: { ar: 'متى بالضبط؟', en: 'When exactly?' }, open };
  const evening = { day: context.today, time: '18:00' };
  const morning = { day: dayAfter(context.today, 1), time: '09:00' };
  return {
    wishes: [evening, morning]
      .filter((moment) => isToCome(moment, context))
      .map((moment) => wish(remindOnce, { what, ...moment })),
    asks: { ar: `متى أذكّرك بـ${what}؟`, en: `When shall I remind you of ${what}?` },
    open,
  };
}

function momentsOf({ days, times }: When, context: Context) {
  return (days.length ? days : [context.today])
    .flatMap((day) => times.map((time) => ({ day, time })))
    .filter((moment) => isToCome(moment, context));
}

function isToCome({ day, time }: Omit<Once, 'what'>, { today, now }: Context): boolean {
  return `${day} ${time}` > `${today} ${now}`;
}

/** «بطلب الزبون» is the customer's order; a word that begins with this letter by itself is none of it. */
function withoutLead(said: string): string {
  return said.replace(/^ب(?=ال|طلب|موعد|دوا)/u, '');
}

function today(): string {
  return ammanClock(nowIso()).split(' ')[0] ?? '';
}
