import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { parseAutomationCommand } from '../../../../../src/agent/automation-command';
import type { Said } from '../../question';
import { together } from '../testing/together';
import { understand } from '../understand';
import { type Daily, type Once, remindDaily, remindOnce } from './reminders';

/** On Sunday 3 January 2027 at 10:00, in Amman. */
beforeAll(() => {
  vi.useFakeTimers({ now: Date.parse('2027-01-03T10:00:00+03:00'), toFake: ['Date'] });
});
afterAll(() => {
  vi.useRealTimers();
});

/**
 * What becomes of the last of these messages: "04 09:00 …" is set for that day of the month, "?" only offers what follows,
 * and "instead" takes the place of the one before. Nothing where no reminder is asked for.
 */
function outcome(conversation: string): string {
  const history: Said[] = [];
  let told = '';
  for (const command of conversation.split(' | ')) {
    const { wishes, asks, takesBack } = together(understand({ command, lang: 'ar', history, instructions: '' }));
    const all = wishes.map(({ given, deed }) => {
      const { what, day = 'daily', time } = given as Daily & Partial<Once>;
      return deed.name.startsWith('remind_') ? `${day.replace('2027-01-', '')} ${time} ${what}` : deed.name;
    });
    told = `${asks ? '? ' : ''}${(takesBack ?? wishes[0]?.replaces) ? 'instead ' : ''}${all.join(' / ')}`;
    const receipts = asks ? [] : wishes.map(({ deed, given }) => ({ deed: deed.name, id: '1', name: '', given }));
    history.push({ role: 'user', content: command });
    history.push({
      role: 'assistant',
      content: asks ? `${asks.ar}\n«هذا» أو «ذاك»` : '.',
      reply: {
        reply: '',
        receipts,
        professionButtons: asks && wishes.map(({ deed, given }) => ({ prompt: deed.sentence(given as never).en })),
      } as never,
    });
  }
  return told;
}

describe('a sentence that is clear sets its reminder', () => {
  test.each([
    ['ذكرني بكرا الساعة 9 الصبح آخذ الدوا', '04 09:00 آخذ الدوا'],
    ['ذكريني اشيل الطبخة عن النار بعد نص ساعة', '03 10:30 اشيل الطبخة عن النار'],
    ['كل يوم الساعة ٨ الصبح ذكريني بدوا السكري', 'daily 08:00 دوا السكري'],
    ['يا ابني ذكرني اخذ حبة الضغط كل يوم الساعه تسعه ونص الصبح بعد الفطور', 'daily 09:30 اخذ حبة الضغط بعد الفطور'],
    ['لو سمحت ممكن تذكرني يوم 15 الساعة 10 الصبح ادفع الايجار', '15 10:00 ادفع الايجار'],
    ['ذكرني اعطي يوسف 2 حبة دوا الساعة 8 المسا', '03 20:00 اعطي يوسف 2 حبة دوا'],
    ['ذكرني بكرا الساعة 1 الظهر بنتي تطلع من المدرسة', '04 13:00 بنتي تطلع من المدرسة'],
    ['ذكرني الليلة الساعة 12 اخذ الدوا', '04 00:00 اخذ الدوا'],
    ['ودي اروح عالدكتور يوم الثلاثا الساعه عشره ونص ذكرني قبلها بساعه', '05 09:30 اروح عالدكتور، الساعة 10:30 صباحاً'],
    ['عندي امتحان الاربعا الساعة 11 ذكرني قبلها بيوم عال 8 بالليل', '05 20:00 امتحان، الأربعاء 6/1 الساعة 11 صباحاً'],
    ['صحيني بكرا الساعة 6', '04 06:00 وقت الاستيقاظ'],
    // The thing itself says which half of the day.
    ['ذكرني بالسحور الساعة 4', '04 04:00 السحور'],
    ['remind me at 5 for fajr prayer', '04 05:00 fajr prayer'],
    ['ذكرني بصلاة الفجر الساعة 5', '04 05:00 صلاة الفجر'],
    ['ذكرني كل يوم الساعة 9 بالتراويح', 'daily 21:00 التراويح'],
    ['ذكرني أشتري خبز للسحور الساعة 5', '03 17:00 أشتري خبز للسحور'],
    ['تذكير مرة واحدة: طبيب الأسنان 2027-01-10 17:00', '10 17:00 طبيب الأسنان'],
    ['remind me 2:30 pick up Yousef from school', '03 14:30 pick up Yousef from school'],
    ['Reminder 13:30 today: coordination call, bring the figures', '03 13:30 coordination call bring the figures'],
    ["please don't forget to remind me tomorrow at 8 am to call my son", '04 08:00 call my son'],
    ['set a daily reminder at 9 pm to lock the door', 'daily 21:00 lock the door'],
    ['Kindly do the needful and remind me at half past three today regarding site visit', '03 15:30 site visit'],
    ['بدي ياك تذكرني بعد ساعتين اسقي الزرع', '03 12:00 اسقي الزرع'],
    ['والنبي فكرني بكره الساعه سبعه الصبح اصحي العيال', '04 07:00 اصحي العيال'],
    ['حطلي تذكير يومي الساعة 9 المسا للدوا', 'daily 21:00 الدوا'],
    ['ارجو تذكيري يوم الخميس الساعة 4 مساءً لعيد ميلاد سلمى', '07 16:00 عيد ميلاد سلمى'],
    ['every evening at 9:30, tell me to lock the gate', 'daily 21:30 lock the gate'],
    ['I want you remember me tomorrow at 9 am to go to the bank', '04 09:00 go to the bank'],
    ['remind me tomorrow to visit my aunt | 5 pm is fine', '04 17:00 visit my aunt'],
    ['remind me tomorrow at 5 to visit my aunt | the second one', '04 17:00 visit my aunt'],
    ['remind me to buy 1/2 kg rice at 5 pm', '03 17:00 buy 1/2 kg rice'],
    ['ذكرني بكرا عالوحدة ونص الظهر اخذ الباص', '04 13:30 اخذ الباص'],
    ['ماما ذكريني اول الشهر الساعة 10 الصبح ادفع الاجار', '2027-02-01 10:00 ادفع الاجار'],
    ['عندي طيارة السبت الساعة 3 الفجر صحيني قبلها ب 3 ساعات', '09 00:00 طيارة، الساعة 3 صباحاً'],
    ['remind me an hour before the meeting tomorrow at 10 am', '04 09:00 meeting, at 10 am'],
    ['ذكرني بموعد الدكتور بكرا الساعة 10 الصبح', '04 10:00 موعد الدكتور'],
    ['ذكرني بكرا الساعة 9 الصبح اتصل بامي وضيف حليب عالقائمة', '04 09:00 اتصل بامي / shopping_add'],
    ['ذكرني الاربعاء 10:15 الصبح عندي دكتور عيون', '06 10:15 دكتور عيون'],
    ['ذكرني ازبط المنبه على 5 الصبح', '04 05:00 ازبط المنبه'],
    ['remind me to read chapter 5 tomorrow at 8 pm', '04 20:00 read chapter 5'],
    ['remind me on Thursday at 9 am to buy meat for Friday', '07 09:00 buy meat for Friday'],
    ["Half six every evening, my insulin. Don't let me forget, I get so tired", 'daily 18:30 insulin'],
  ])('%s', (said, set) => {
    // Whether it is done at once or offered, is up to how sure the assistant is.
    expect(outcome(said).replace('? ', '')).toBe(set);
  });
});

describe('what is half clear, or cannot be set, is only offered', () => {
  test.each([
    ['ذكّرني بطلب الزبون', '03 18:00 طلب الزبون / 04 09:00 طلب الزبون'],
    ['remind me at 9 to call mom', '03 21:00 call mom / 04 09:00 call mom'],
    ['ذكرني اليوم الساعة 8 الصبح اتصل', '04 08:00 اتصل'],
    ['remind me every day at 10 to lock the door', 'daily 10:00 lock the door / daily 22:00 lock the door'],
    ['ذكرني كل خميس الساعة 5 العصر اسقي الزرع', '07 17:00 اسقي الزرع / daily 17:00 اسقي الزرع'],
    ['ذكرني كل 8 ساعات بالمضاد', 'daily 09:00 المضاد / daily 18:00 المضاد'],
    [
      'remind me every other day at 9 am to water the plants',
      '04 09:00 water the plants / daily 09:00 water the plants',
    ],
    ['remind me every day except Friday at 7 am to leave', '04 07:00 leave / daily 07:00 leave'],
    ['ذكرني كل يوم الساعة 8 المسا بالمضاد لمدة اسبوع', 'daily 20:00 المضاد لمدة اسبوع'],
    ['ذكرني الساعة 8 الصبح والساعة 8 المسا بالدوا', '03 20:00 الدوا / 04 08:00 الدوا'],
    ['ذكرني بعد صلاة العصر اروح عالعزا', '03 16:00 اروح عالعزا / 03 17:00 اروح عالعزا'],
    ['نص ستة كل مسا ذكرني بالانسولين', ''],
    ['remind me next month to renew my passport', ''],
    ['remind me Monday through Friday at 7 am to leave', '04 07:00 leave / daily 07:00 leave'],
    ['remind me of that tomorrow at 9 am', ''],
    ['ذكرني اتصل بالسباك اليوم او بكرا الساعة 5 العصر', '03 17:00 اتصل بالسباك / 04 17:00 اتصل بالسباك'],
    ['ذكرني بكرا قبل الساعة 5 العصر اسلم الواجب', '04 17:00 اسلم الواجب'],
    [`Remind me tomorrow at 9 am: ${'sing '.repeat(50)}`, ''],
  ])('%s', (said, offered) => {
    expect(outcome(said)).toBe(`? ${offered}`);
  });
});

test.each([
  'بدي اعزم بيت حماي يوم الجمعه ذكريني الخميس الصبح اطلع اللحمه',
  'remind me at 6 pm to tell Ali the meeting is tomorrow',
  'ذكرني بكرا ٤ العصر تدريب السلة وخمسة ونص درس بيانو',
  'set alarm 7am weekdays',
  'remind me after two hours of work to rest',
  'ذكرني الاثنين اللي بعد الجاي الساعة 9 الصبح',
  'remind me to tell Ali that the meeting is at 5 pm',
  'ذكرني احكي لمحمد انه الاجتماع تاجل لبكرا الساعة 11',
  'remind me tomorrow at 9 am if it rains to close the windows',
  'بتذكرني بأيام الجامعة الساعة 8 الصبح',
  'لا تذكرني بكرا الساعة 9 الصبح',
  'ذكرتني بايام الجيش الله يرحم هذيك الايام',
  'اخوي ذكرني بالموعد بكرا الساعة 5 العصر',
  'ذكرني اخوي بالموعد امبارح الساعة 5 العصر',
  'ذكرني شو حكيت',
  'this song reminds me of home at 8 pm',
  'remind him to call at 5 pm',
  "don't remind me of tomorrow at 9 am",
  'my wife will remind me at 8 am',
  'remind me what I said',
])('«%s» sets no reminder at once', (said) => {
  expect(outcome(said)).toMatch(/^$|^\? /);
});

test.each([
  ['ذكّرني بطلب الزبون | بكرا الساعة 9', '04 09:00 طلب الزبون'],
  ['ذكرني | بالدوا | بكرا الساعة 8 | الصبح', '04 08:00 الدوا'],
  ['remind me tomorrow at 5 to call mom | pm', '04 17:00 call mom'],
  ['remind me tomorrow at 9 am | to call the bank', '04 09:00 call the bank'],
  ['remind me tomorrow at 9 am | never mind', ''],
  ['ذكرني كل خميس اكب الزبالة | الخميس الجاي الساعة 5 العصر', '07 17:00 اكب الزبالة'],
  ['ذكرني بموعد الدكتور بكرا الساعة 10 الصبح | قبلها بساعتين', 'instead 04 08:00 موعد الدكتور، الساعة 10 صباحاً'],
  ['ذكرني بكرا الساعة 9 الصبح بالدوا | لا، الأربعاء', 'instead 06 09:00 الدوا'],
  ['ذكرني بالمقابلة يوم الخميس الساعة وحدة الظهر | قصدي الخميس اللي بعده', 'instead 14 13:00 المقابلة'],
  ['ذكرني بكرا الساعة 9 الصبح بالدوا | لا مش بكرا الاربعا', 'instead 06 09:00 الدوا'],
  ['ذكرني بكرا الساعة 9 الصبح بالدوا | خليها 9 ونص', 'instead 04 09:30 الدوا'],
  ['ذكرني بكرا الساعة 9 الصبح بالدوا | لا المسا', 'instead 04 21:00 الدوا'],
  ['ذكرني بكرا الساعة 9 الصبح بالدوا | لا قصدي اليوم | المسا', 'instead 03 21:00 الدوا'],
  ['ذكرني كل يوم الساعة 9 الصبح بالدوا | وكمان الساعة 8 المسا', 'daily 20:00 الدوا'],
  ['ذكرني بكرا الساعة 9 الصبح بالدوا | وبكرا؟', 'day_look'],
  ['remind me 2:30 pick up Yousef | ay no 3 pm, school is finish late today', 'instead 03 15:00 pick up Yousef'],
  ['remind me tomorrow at 9 am to call mom | make it 3 | in the afternoon', 'instead 04 15:00 call mom'],
  ['remind me tomorrow at 9 am to call mom | make it 3 | Remind me tomorrow at 3 pm: call mom', '04 15:00 call mom'],
  ['remind me tomorrow at 9 am to call mom | Wednesday is my birthday', ''],
])('«%s» ends with «%s»', (conversation, told) => {
  expect(outcome(conversation).replace('? ', '')).toBe(told);
});

test('at one in the night, tomorrow may be either day', () => {
  vi.setSystemTime(Date.parse('2027-01-04T01:00:00+03:00'));
  expect(outcome('ذكرني بكرا الساعة 9 الصبح بالدوا')).toBe('? 04 09:00 الدوا / 05 09:00 الدوا');
  vi.setSystemTime(Date.parse('2027-01-03T10:00:00+03:00'));
});

test.each(['عشاء عند أمي', 'call mom'])('a guest’s phone reads the command for «%s» as it is meant', (what) => {
  const commands = [
    remindOnce.forGuest?.({ what, day: '2027-01-04', time: '08:00' }, []),
    remindDaily.forGuest?.({ what, time: '08:00' }, []),
  ].flatMap((told) => Object.values(told?.offers?.[0]?.sentence ?? {}));
  expect(commands.map(parseAutomationCommand)).toMatchObject([
    { note: what, runAt: '2027-01-04T05:00:00.000Z' },
    { note: what, runAt: '2027-01-04T05:00:00.000Z' },
    { note: what, time: '08:00' },
    { note: what, time: '08:00' },
  ]);
});
