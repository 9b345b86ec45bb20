import { anySpelling } from '../../../../src/util/spelling';
import { ORGANISED_DAY, questionsIn } from '../tutor';
import type { OfferedAnswer } from './offered';
import { asking, proposing, ready, sameAs, taskToday } from './prepared';

const APOLOGY = 'اكتب رسالة قصيرة أعتذر فيها عن موعد الغد';

/** Only what is written here can be written anew. */
const otherwise: OfferedAnswer = ({ history, command }) => {
  const isApology = anySpelling(APOLOGY).test(history.findLast(({ role }) => role === 'user')?.content ?? '');
  if (isApology && anySpelling('أقصر').test(command))
    return {
      result: {
        ar: '«أعتذر عن موعد الغد. نختار يوماً آخر؟»',
        en: '“I am sorry about tomorrow. Shall we choose another day?”',
      },
    };
  return {
    words: {
      ar: 'لأصوغ نصاً من جديد أحتاج نموذجاً لغوياً، وليس عندي واحد. انسخه، وغيّره كما تحب.',
      en: 'To word a text anew I need a language model, and I have none. Copy it, and change it as you like.',
    },
  };
};

/** What the lessons tell people to try. They are Arabic. */
export const lessons: [sentence: string, answer: OfferedAnswer][] = [
  [
    'اقترح عليّ عشاءً سريعًا من البيض والبندورة',
    ready(
      'شكشوكة: بندورة مقطّعة بزيت وملح على نار هادئة عشر دقائق، ثم البيض فوقها حتى ينضج.',
      'Shakshuka: chopped tomatoes with oil and salt on a low flame for ten minutes, then the eggs on top until they are done.',
    ),
  ],
  [
    APOLOGY,
    ready(
      '«مرحباً، أعتذر عن موعد الغد. هل يناسبك يوم آخر؟ {name}»',
      '“Hello, I am sorry that I must miss tomorrow’s appointment. Would another day suit you? {name}”',
    ),
  ],
  ['اجعلها أقصر', otherwise],
  ['بلهجة أكثر ودًّا', otherwise],
  [
    'خطّط لي حفل تخرّج أختي',
    asking(
      'متى الحفل، وكم ضيفاً؟ نبدأ بأربع مهام، وكل واحدة بيومها:',
      'When is it, and how many guests? We begin with four tasks, each on its own day:',
      {
        offers: [
          ['الضيوف', 'the guests'],
          ['المكان', 'the place'],
          ['الطعام', 'the food'],
          ['الكعكة', 'the cake'],
        ].map(([ar = '', en = '']) => ({
          label: { ar, en },
          sentence: taskToday(`حفل التخرّج: ${ar}`, `graduation party: ${en}`).sentence,
        })),
      },
    ),
  ],
];

const ARITHMETIC_ONLY = { ar: 'الحساب وحده عندي.', en: 'I know arithmetic only.' };

const arithmetic: OfferedAnswer = (_, topic = '') => {
  const questions = questionsIn(topic);
  return questions ? { result: { ar: questions, en: questions } } : { words: ARITHMETIC_ONLY };
};

/** The tests that a teacher is offered. */
export const tests: [sentence: string, answer: OfferedAnswer][] = [
  ['اكتب خمسة أسئلة في {topic}', arithmetic],
  ['Write five questions in {topic}', arithmetic],
];

/** Skills whose work one of the deeds does, by their names in the catalogue. */
export const skills: [name: string, answer: OfferedAnswer][] = [
  ['إعداد ملخص مالي شهري', sameAs('كم صرفت هذا الشهر؟', 'What did I spend this month?')],
];

/** What stands as an example in the fields of tutor, experts and skills. Some write it into the conversation. */
export const examples = {
  eduTutorTopicPh: { words: ORGANISED_DAY },
  expTaskPh: asking(
    'خطة كهذه تحتاج نموذجاً لغوياً، وليس عندي واحد. أقسّمها معك إلى مهام، إن كتبت لي خطواتها.',
    'A plan like that needs a language model, and I have none. Write me its steps, and I keep them as tasks.',
  ),
  foundryDescPh: asking(
    'هذه موجودة في الورشة: «حساب إجمالي المبيعات».',
    'There is one already in the workshop: “حساب إجمالي المبيعات”.',
    { offers: [proposing('افتح غرفة الورشة', 'open room workshop')] },
  ),
};
