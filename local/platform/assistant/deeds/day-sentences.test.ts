import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import type { Question, Said } from '../question';
import type { Receipt } from '../told';
import type { Wish } from './deed';
import { together } from './testing/together';
import { understand } from './understand';

/** On Sunday 3 January 2027 at 10:00, in Amman. */
beforeAll(() => {
  vi.useFakeTimers({ now: Date.parse('2027-01-03T10:00:00+03:00'), toFake: ['Date'] });
});
afterAll(() => {
  vi.useRealTimers();
});

const known = {
  lang: 'ar' as const,
  instructions: '',
  name: 'Salma',
  businessName: 'Salma’s Bakery',
  cards: ['• Yousef is allergic to peanuts'],
  tasks: [
    'تقرير المختبر 2027-01-05',
    'تسليم الواجب 2027-01-05',
    'monthly report 2027-01-07',
    'call the bank',
    'visit the school',
  ],
};

/**
 * What becomes of the last of these messages: "task_add …" is done with these values, "?" only offers what follows, "undo"
 * takes back what was done, and "=" is an answer that changes nothing. Nothing where the sentence asks for nothing.
 */
async function outcome(conversation: string): Promise<string> {
  const history: Said[] = [];
  let told = '';
  for (const command of conversation.split(' | ')) {
    const question: Question = { ...known, command, history };
    const { wishes, asks, tell, takesBack = [] } = together(understand(question));
    const all = wishes.map(({ deed, given }) => [deed.name, ...Object.values(given)].join(' '));
    const undone = takesBack.map(({ name }) => `undo ${name}`);
    const answer = await tell?.(question);
    told = [asks && '?', ...all, ...undone, answer && `= ${(answer.result ?? answer.words)?.ar}`]
      .filter(Boolean)
      .join(' ');
    const receipts = asks ? [] : wishes.flatMap(({ deed, given }) => receiptOf(deed.name, given));
    history.push({ role: 'user', content: command });
    history.push({
      role: 'assistant',
      content: asks?.ar ?? '.',
      reply: {
        reply: '',
        ...(receipts.length && { receipts }),
        ...(asks && { professionButtons: wishes.map(buttonOf) }),
      },
    });
  }
  return told;
}

function buttonOf({ deed, given }: Wish) {
  const prompt = deed.sentence(given as never).en;
  return { key: prompt, label: prompt, prompt };
}

function receiptOf(deed: string, given: object): Receipt[] {
  const { title, text, items } = given as { title?: string; text?: string; items?: { name: string }[] };
  if (items) return items.map((item, id) => ({ deed, id, name: item.name, given: { items: [item] } }));
  const name = title ?? text;
  return name === undefined ? [] : [{ deed, id: 1, name, given }];
}

describe('a clear sentence is done or answered', () => {
  test.each([
    ['ضيف مهمة تلخيص الفصل الرابع لبكرا', 'task_add تلخيص الفصل الرابع 2027-01-04'],
    ['حطلي بالمهام تصليح الحنفية', 'task_add تصليح الحنفية'],
    ['add a task for friday: prepare the Thursday meeting', 'task_add prepare the Thursday meeting 2027-01-08'],
    ['add task call my son tomorrow', 'task_add call my son 2027-01-04'],
    ['اضف مهمة غسيل السيارة يوم الجمعة | لا، خليها السبت', 'task_add غسيل السيارة 2027-01-09 undo غسيل السيارة'],
    ["add watering the plants to tomorrow's tasks", 'task_add watering the plants 2027-01-04'],
    ['I have to finish the report on Thursday, so note it as a task', 'task_add finish the report 2027-01-07'],
    ['سلمت تقرير المختبر ✅', 'task_done تقرير المختبر'],
    ['mark “call the bank” as done', 'task_done call the bank'],
    ['done with the monthly report finally!', 'task_done monthly report'],
    ['شو ضايل علي اعمل', 'tasks_open'],
    ['what tasks do I have tomorrow?', 'day_look 2027-01-04'],
    ['شو عندي اليوم يا ابني', 'day_look 2027-01-03'],
    ['شو عندي بكرا | طيب وبعد بكرا؟ | والخميس؟', 'day_look 2027-01-07'],
    ["What's on tomorrow? | And Wednesday?", 'day_look 2027-01-06'],
    ['شو عندي بكرا | ذكرني بكرا الساعة 9 الصبح بالدوا', 'remind_once الدوا 2027-01-04 09:00'],
    ["When's my dentist appointment?", 'when_is dentist'],
    ['when is the internet bill due?', 'bills_due'],
    ['متى لازم ادفع فاتورة المي؟', 'bills_due'],
    ['am I free on Thursday?', 'day_look 2027-01-07'],
    ['خليها ببالك ابو محمود ما بوكل ثوم', 'remember ابو محمود ما بوكل ثوم'],
    [
      'no more peanut for Yousef, he is allergic. please dont forget that',
      'remember no more peanut for Yousef, he is allergic',
    ],
    ['remember that the exam is on Thursday', 'remember the exam is on Thursday'],
    ['ضيف لبنة على القائمة | لا شيليها لقيت وحدة بالثلاجة', 'undo لبنة'],
    ['اضف مهمة شراء دفاتر | شكرا | الغيها', 'undo شراء دفاتر'],
    ['what did I tell you about Yousef?', '= • Yousef is allergic to peanuts'],
    ['what do you remember about the peanuts?', '= • Yousef is allergic to peanuts'],
    ['بدي تتذكر اني بصف السيارة بالطابق الثاني', 'remember بصف السيارة بالطابق الثاني'],
    ['ابني اسمه يزن وبحب الديناصورات خليك متذكر', 'remember ابني اسمه يزن وبحب الديناصورات'],
    ['note that my shoe size is 43', 'remember my shoe size is 43'],
    ['keep in mind that I hate mushrooms', 'remember I hate mushrooms'],
    ['اضف مهمة شراء دفاتر | الغيها', 'undo شراء دفاتر'],
    ['اضف مهمة شراء دفاتر | الغي اللي عملته هسا', 'undo شراء دفاتر'],
    ['add task buy stamps | remove the task you just added', 'undo buy stamps'],
    ['add task buy stamps | delete that', 'undo buy stamps'],
    ['ضيف خبز ولبنة على القائمة | شيل اللبنة', 'undo لبنة'],
    ['سلمت الواجب', 'task_done تسليم الواجب'],
    ['I called the bank', 'task_done call the bank'],
    ['اضف مهمة كل خميس كنس الدرج', 'task_add كنس الدرج 2027-01-07'],
  ])('%s', async (said, done) => {
    // Whether it is done at once or offered, is up to how sure the assistant is.
    expect((await outcome(said)).replace('? ', '')).toBe(done);
  });
});

describe('what can be reckoned or looked up is answered', () => {
  test.each([
    ['15% من 240', '15% × 240 = 36'],
    ['كم (9 + 3 + 6) ÷ 20؟', '18 ÷ 20 = 0.9'],
    ['100 - (20 + 30)', '100 − 50 = 50'],
    ['12.5 - 7.75', '12.5 − 7.75 = 4.75'],
    ['اذا جبت 78 و 85 و 91 قديش معدلي', '(78 + 85 + 91) ÷ 3 = 84.67'],
    ['per diem 3 nights x 42.5', '3 × 42.5 = 127.5'],
    ['اقسم خمسة وأربعين على ثلاثة', '45 ÷ 3 = 15'],
    ['the bill is 64 and we are 5, how much each?', '64 ÷ 5 = 12.8'],
    ['2 + 3 × 4 - 1', '2 + 3 × 4 − 1 = 13'],
    ['كم 20% خصم على 35', '35 − 20% = 28'],
    ['انا مواليد الف وتسعميه وخمسه وخمسين كم صار عمري', '71 أو 72، حسب يوم الميلاد.'],
    ['اليوم شو بالهجري', 'الأحد، 3 كانون الثاني 2027، 25 رجب 1448 هـ.'],
    ['كم يوم ضل ل 17/1', 'الأحد، 17 كانون الثاني 2027، بعد 14 يوماً.'],
    ['how many days before my contract finish, it is march 14', 'الأحد، 14 آذار 2027، بعد 70 يوماً.'],
    ['عيد الاستقلال 25 أيار بطلع يوم شو؟', 'الثلاثاء، 25 أيار 2027، بعد 142 يوماً.'],
    ['Is January 22 a Friday?', 'الجمعة، 22 كانون الثاني 2027، بعد 19 يوماً.'],
    ['قديش باقي أيام لعشرين آذار؟', 'السبت، 20 آذار 2027، بعد 76 يوماً.'],
    ['How long is it until the end of January?', 'الأحد، 31 كانون الثاني 2027، بعد 28 يوماً.'],
    ['How many days are left in January?', 'الأحد، 31 كانون الثاني 2027، بعد 28 يوماً.'],
    ['Subtract 30 from 100', '100 − 30 = 70'],
    ['كم بيطلع 5 كيلو ب 0.75؟', '5 × 0.75 = 3.75'],
    ['متى رمضان؟', 'أول رمضان: الاثنين، 8 شباط 2027، بعد 36 يوماً. وقد تغيّره رؤية الهلال يوماً.'],
    ['what time is it?', 'الساعة 10 صباحاً.'],
    ['اكتبلي ايميل للدكتور اعتذر فيه اني تاخرت', '«مرحباً دكتور، اعتذر اني تاخرت. Salma»'],
    [
      'Make a message for madam, sorry I will be late because no taxi',
      '“Hello madam, sorry I will be late because no taxi. Salma”',
    ],
    ['write an ad for cardamom coffee 2 JD', '“Today at Salma’s Bakery: cardamom coffee 2 JD. Welcome!”'],
    [
      'write a birthday message for my sister',
      '“Hello ____, happy birthday! I wish you health and joy in the year ahead. Salma”',
    ],
    ['ساعدني اكتب رسالة لابو احمد اطلب منه يصلح السخان', '«مرحباً ابو احمد، اطلب منك تصلح السخان. Salma»'],
    ['write an apology to my boss', '“Hello ____, I am sorry for ____. Salma”'],
  ])('%s', async (said, answer) => {
    expect(await outcome(said)).toBe(`= ${answer}`);
  });
});

test.each([
  'Sitrep has to be in by COB Thursday',
  'انا سمعي خفيف واكتب لي بخط كبير لا تنسى',
  'اتصلت بالمدرسة خلص',
  'did i tell u im alergic to penicilin? keep that somwhere',
  'remember that I told you so',
  'add task to the wrong list',
  'add task buy milk and note 5 JD for it',
])('«%s» is at most offered', async (said) => {
  expect(await outcome(said)).toMatch(/^$|^[?=]/);
});

test('who only tells something, or asks for something else, has nothing changed', async () => {
  const told = [
    ...['خلصت روحي من هالدراسة', 'خلص البنزين بالسيارة', 'عندي موعد بكرا', 'ما عندي شي اليوم', 'مهمة صعبة اليوم'],
    ...[
      'تذكر لما كنا بالجامعة',
      'تذكر قديش ضحكنا',
      'ذكرتني بايام الجيش',
      'كان لازم اروح',
      'عملت اللي علي',
      'اعرف اني بحبك',
    ],
    ...['ما بدي تضيف مهمة', 'I will call the bank', "I haven't called the bank", 'my alarm at 6 am woke the baby'],
    ...['رحت 3 مرات على 2 مستشفيات', 'اخذت 5 على 10 بالامتحان', 'اليوم الاحد', 'امسح الطاولة', 'شيل اللحمة من الفريزر'],
    ...['remember when we were young', 'remember to call mom', 'I finished my coffee', 'did you finish the report?'],
    ...['undo was my favourite button', 'the task was hard', 'I have a meeting tomorrow', 'nothing on my mind today'],
    ...[
      'my day was great',
      'delete is a strong word',
      'what a day',
      '3 days ago I was in Aqaba',
      'I did it',
      'I keep it somewhere',
      'note to self',
    ],
  ];
  const outcomes = await Promise.all(told.map(async (said) => [said, await outcome(said)]));
  expect(
    outcomes.filter(([, done]) => !/^$|^[?=]|^(?:day_look|when_is|tasks_open|bills_due)/.test(done ?? '')),
  ).toEqual([]);
});
