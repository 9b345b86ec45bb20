import type { Automation } from '../../../../../src/store/app-state';
import { ammanClock, ammanMoment, nowIso } from '../../../../../src/util/time';
import { Refusal } from '../../../refusal';
import type { Texts, Told } from '../../told';
import type { Asking, Deed } from '../deed';
import { isSame } from '../reading/words';
import { dayInWords, hourInWords } from '../wording';

export interface Once {
  what: string;
  day: string;
  time: string;
}
export type Daily = Omit<Once, 'day'>;

const what = { type: 'string', description: 'what to remind of, in the words of the user' } as const;
const time = { type: 'string', format: 'time', description: 'the hour' } as const;
const PATH = '/api/automations';

export const remindOnce: Deed<Once> = {
  name: 'remind_once',
  about: 'Reminds the user of something once.',
  takes: { what, day: { type: 'string', format: 'date', default: 'today', description: 'the day' }, time },
  sentence: ({ what, ...moment }) => sentenceOf(onceAt(moment), what),
  async carryOut(asking, given) {
    const runAt = ammanMoment(given.day, given.time);
    if (!runAt || runAt < nowIso())
      throw new Refusal(422, 'مضى هذا الوقت. متى أذكّرك؟', 'That time has passed. When shall I remind you?');
    return set(asking, remindOnce.name, given, onceAt(given), { kind: 'once', time: '', runAt });
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
  forGuest({ what, day, time }) {
    const at = typedHour(time);
    return commandFor({
      ar: `تذكير مرة واحدة: ${what} ${day} ${at.ar}`,
      en: `remind once: ${what} ${day} ${at.en}`,
    });
  },
};

export const remindDaily: Deed<Daily> = {
  name: 'remind_daily',
  about: 'Reminds the user of something every day at the same time.',
  takes: { what, time },
  sentence: ({ what, time }) => sentenceOf(dailyAt(time), what),
  carryOut: (asking, given) =>
    set(asking, remindDaily.name, given, dailyAt(given.time), { kind: 'recurring', time: given.time, runAt: '' }),
  takeBack: remindOnce.takeBack,
  forGuest({ what, time }) {
    const at = typedHour(time);
    return commandFor({ ar: `أتمتة: تذكير ${at.ar} ${what}`, en: `automation: reminder ${at.en} ${what}` });
  },
};

function onceAt({ day, time }: Omit<Once, 'what'>): Texts {
  const [on, at] = [dayInWords(day, ammanClock(nowIso()).slice(0, 10)), hourInWords(time)];
  return { ar: `${on.ar} الساعة ${at.ar}`, en: `${on.en} at ${at.en}` };
}

function dailyAt(time: string): Texts {
  const at = hourInWords(time);
  return { ar: `كل يوم الساعة ${at.ar}`, en: `every day at ${at.en}` };
}

function sentenceOf(when: Texts, what: string): Texts {
  return { ar: `ذكّرني ${when.ar}: ${what}`, en: `Remind me ${when.en}: ${what}` };
}

/**
 * Nothing is made where the account has the same already. The app makes what is written as its own command, and may end
 * before it hears of it: the message then comes here.
 */
async function set(
  { hands, earlier }: Asking,
  deed: string,
  given: Daily,
  when: Texts,
  fields: Pick<Automation, 'kind' | 'time' | 'runAt'>,
): Promise<Told> {
  const { what } = given;
  const { automations } = await hands.read<{ automations: Automation[] }>(PATH);
  const { kind, time, runAt } = fields;
  const isThere = automations.some(
    (one) => one.kind === kind && one.time === time && one.runAt === runAt && isSame(one.note, what),
  );
  const said = { ar: `${when.ar}: ${what}.`, en: `${when.en}: ${what}.` };
  if (isThere)
    return { result: { ar: `تذكيرك مضبوط من قبل: ${said.ar}`, en: `Your reminder is already set: ${said.en}` } };
  const body = { action: 'chat_reminder', ...fields, note: what };
  const { automation } = await hands.change<{ automation: Automation }>('POST', PATH, body);
  // Nothing runs while the app is closed. Who relies on being woken hears it each time, the others once.
  const isFirst = !earlier.some(({ deed }) => deed.startsWith('remind_'));
  const isRinging = [WAKE_UP, ALARM].flatMap(Object.values).some((name) => what.startsWith(name));
  const comes = isRinging ? SILENT : isFirst ? COMES : { ar: '', en: '' };
  return {
    result: { ar: `سأذكّرك ${said.ar}${comes.ar}`, en: `I will remind you ${said.en}${comes.en}` },
    receipts: [{ deed, id: automation.id, name: what, given }],
  };
}

/** What reminds without saying of what. */
export const WAKE_UP: Texts = { ar: 'وقت الاستيقاظ', en: 'Time to wake up' };
export const ALARM: Texts = { ar: 'منبّه', en: 'Alarm' };

const COMES: Texts = {
  ar: ' يصلك التذكير والتطبيق مفتوح أمامك، وإلا فعندما تفتحه.',
  en: ' It comes while the app is on your screen, or else when you next open it.',
};
const SILENT: Texts = {
  ar: ' لا يرنّ شيء والتطبيق مغلق، فاضبط منبّه هاتفك أيضاً.',
  en: ' Nothing rings while the app is closed, so set your phone’s alarm too.',
};

/** The app asks for the half of the day where a word such as «عشاء» makes it doubtful. */
function typedHour(time: string): Texts {
  if (time >= '13:00') return { ar: time, en: time };
  return time < '12:00' ? { ar: `${time} ص`, en: `${time} am` } : { ar: `${time} م`, en: `${time} pm` };
}

/** A guest's reminders live on their phone, which makes them itself when this is sent. */
function commandFor(sentence: Texts): Told {
  return {
    words: {
      ar: `أرسل هذه في المحادثة، فيذكّرك التطبيق:\n${sentence.ar}`,
      en: `Send this in the chat, and the app reminds you:\n${sentence.en}`,
    },
    offers: [{ label: { ar: 'ضعها في صندوق الكتابة', en: 'Put it into the message box' }, sentence }],
  };
}
