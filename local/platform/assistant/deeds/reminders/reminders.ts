import type { Automation } from '../../../../../src/store/app-state';
import { ammanClock, ammanMoment, nowIso } from '../../../../../src/util/time';
import { Refusal } from '../../../refusal';
import type { Receipt, Texts, Told } from '../../told';
import type { Asking, Deed } from '../deed';
import type { Hands } from '../hands';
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
  sentence({ what, day, time }) {
    const [on, at] = [dayInWords(day, today()), hourInWords(time)];
    return { ar: `ذكّرني ${on.ar} الساعة ${at.ar}: ${what}`, en: `Remind me ${on.en} at ${at.en}: ${what}` };
  },
  async carryOut(asking, given) {
    const { what, day, time } = given;
    const runAt = ammanMoment(day, time);
    if (!runAt || runAt < nowIso())
      throw new Refusal(422, 'مضى هذا الوقت. متى أذكّرك؟', 'That time has passed. When shall I remind you?');
    const [on, at] = [dayInWords(day, today()), hourInWords(time)];
    const said = { ar: `${on.ar} الساعة ${at.ar}: ${what}.`, en: `${on.en} at ${at.en}: ${what}.` };
    const id = await make(asking.hands, { kind: 'once', time: '', runAt, note: what });
    return made(asking, id ? { deed: 'remind_once', id, name: what, given } : undefined, said);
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
  sentence({ what, time }) {
    const at = hourInWords(time);
    return { ar: `ذكّرني كل يوم الساعة ${at.ar}: ${what}`, en: `Remind me every day at ${at.en}: ${what}` };
  },
  async carryOut(asking, given) {
    const { what, time } = given;
    const at = hourInWords(time);
    const said = { ar: `كل يوم الساعة ${at.ar}: ${what}.`, en: `every day at ${at.en}: ${what}.` };
    const id = await make(asking.hands, { kind: 'recurring', time, runAt: '', note: what });
    return made(asking, id ? { deed: 'remind_daily', id, name: what, given } : undefined, said);
  },
  takeBack: remindOnce.takeBack,
  forGuest({ what, time }) {
    const at = typedHour(time);
    return commandFor({ ar: `أتمتة: تذكير ${at.ar} ${what}`, en: `automation: reminder ${at.en} ${what}` });
  },
};

/**
 * Gives its id; nothing where the account has the same already. The app makes what is written as its own command, and may
 * end before it hears of it: the message then comes here.
 */
async function make(hands: Hands, fields: Pick<Automation, 'kind' | 'time' | 'runAt' | 'note'>) {
  const { automations } = await hands.read<{ automations: Automation[] }>(PATH);
  const { kind, time, runAt, note } = fields;
  const isThere = automations.some(
    (one) => one.kind === kind && one.time === time && one.runAt === runAt && isSame(one.note, note),
  );
  if (isThere) return undefined;
  const body = { action: 'chat_reminder', ...fields };
  return (await hands.change<{ automation: Automation }>('POST', PATH, body)).automation.id;
}

/** What reminds without saying of what. */
export const WAKE_UP: Texts = { ar: 'وقت الاستيقاظ', en: 'Time to wake up' };
export const ALARM: Texts = { ar: 'منبّه', en: 'Alarm' };

/** Nothing runs while the app is closed. Who relies on being woken hears it each time, the others once. */
function made({ earlier }: Asking, receipt: Receipt | undefined, said: Texts): Told {
  if (!receipt)
    return { result: { ar: `تذكيرك مضبوط من قبل: ${said.ar}`, en: `Your reminder is already set: ${said.en}` } };
  const isFirst = !earlier.some(({ deed }) => deed.startsWith('remind_'));
  const isRinging = [WAKE_UP, ALARM].flatMap(Object.values).some((name) => receipt.name.startsWith(name));
  const comes = isRinging ? SILENT : isFirst ? COMES : { ar: '', en: '' };
  return {
    result: { ar: `سأذكّرك ${said.ar}${comes.ar}`, en: `I will remind you ${said.en}${comes.en}` },
    receipts: [receipt],
  };
}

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

function today(): string {
  return ammanClock(nowIso()).split(' ')[0] ?? '';
}
