import type { Automation } from '../../../../../src/store/app-state';
import { ammanMoment, nowIso } from '../../../../../src/util/time';
import { Refusal } from '../../../refusal';
import type { Texts, Told } from '../../told';
import type { Asking, Deed } from '../deed';
import { isSame } from '../reading/words';
import { inARow, momentInWords, say } from '../wording';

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
  sentence: sentenceOf,
  async carryOut(asking, given) {
    const runAt = ammanMoment(given.day, given.time);
    if (!runAt || runAt < nowIso())
      throw new Refusal(422, 'مضى هذا الوقت. متى أذكّرك؟', 'That time has passed. When shall I remind you?');
    return set(asking, remindOnce.name, given, { kind: 'once', time: '', runAt });
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
  forGuest: (given) => commandFor('تذكير مرة واحدة: {what} {day} {at}', 'remind once: {what} {day} {at}', given),
};

export const remindDaily: Deed<Daily> = {
  name: 'remind_daily',
  about: 'Reminds the user of something every day at the same time.',
  takes: { what, time },
  sentence: sentenceOf,
  carryOut: (asking, given) => set(asking, remindDaily.name, given, { kind: 'recurring', time: given.time, runAt: '' }),
  takeBack: remindOnce.takeBack,
  forGuest: (given) => commandFor('أتمتة: تذكير {at} {what}', 'automation: reminder {at} {what}', given),
};

function sentenceOf(given: Once | Daily): Texts {
  return say('ذكّرني {when}: {what}', 'Remind me {when}: {what}', { ...given, when: momentInWords(given) });
}

/**
 * Nothing is made where the account has the same already. The app makes what is written as its own command, and may end
 * before it hears of it: the message then comes here.
 */
async function set(
  { hands, earlier }: Asking,
  deed: string,
  given: Once | Daily,
  fields: Pick<Automation, 'kind' | 'time' | 'runAt'>,
): Promise<Told> {
  const { what } = given;
  const { automations } = await hands.read<{ automations: Automation[] }>(PATH);
  const { kind, time, runAt } = fields;
  const isThere = automations.some(
    (one) => one.kind === kind && one.time === time && one.runAt === runAt && isSame(one.note, what),
  );
  const said = inARow([momentInWords(given), `${what}.`], ': ');
  if (isThere) return { result: say('تذكيرك مضبوط من قبل: {said}', 'Your reminder is already set: {said}', { said }) };
  const body = { action: 'chat_reminder', ...fields, note: what };
  const { automation } = await hands.change<{ automation: Automation }>('POST', PATH, body);
  // Nothing runs while the app is closed. Who relies on being woken hears it each time, the others once.
  const isFirst = !earlier.some(({ deed }) => deed.startsWith('remind_'));
  const isRinging = [WAKE_UP, ALARM].flatMap(Object.values).some((name) => what.startsWith(name));
  const comes = isRinging ? SILENT : isFirst ? COMES : undefined;
  return {
    result: say('سأذكّرك {said}{comes}', 'I will remind you {said}{comes}', { said, comes }),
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
function commandFor(ar: string, en: string, given: Once | Daily): Told {
  const sentence = say(ar, en, { ...given, at: typedHour(given.time) });
  const tells = { ar: 'أرسل هذه في المحادثة، فيذكّرك التطبيق:', en: 'Send this in the chat, and the app reminds you:' };
  return {
    words: inARow([tells, sentence], '\n'),
    offers: [{ label: { ar: 'ضعها في صندوق الكتابة', en: 'Put it into the message box' }, sentence }],
  };
}
