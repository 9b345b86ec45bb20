import { randomInt } from 'node:crypto';
import type { QuizQuestion } from '../../../src/support/learning/lesson';
import type { Answer } from './answer';
import type { Texts } from './told';

/** How the app's tutor asks for a lesson or a quiz. */
const REQUEST = /^أنت معلّم.*«(.+)» لمستوى (مبتدئ|متوسط|متقدم)/s;
const HIGHEST = new Map([
  ['مبتدئ', 10],
  ['متوسط', 30],
  ['متقدم', 100],
]);

interface Operation {
  topic: RegExp;
  sign: string;
  meaning: string;
  rules: string[];
  /** Two numbers whose result is whole and not negative. */
  task: (highest: number) => [first: number, second: number, result: number];
}

const operations: Operation[] = [
  {
    topic: /طرح|subtract/i,
    sign: '−',
    meaning: 'الطرح هو أن تأخذ من عدد عددًا آخر، وترى كم بقي.',
    rules: [
      'الترتيب مهم: نبدأ بالعدد الذي نأخذ منه.',
      'طرح الصفر لا يغيّر شيئًا.',
      'للتأكد، اجمع الناتج والعدد الذي طرحته.',
    ],
    task(highest) {
      const [result, second] = [numberTo(highest), numberTo(highest)];
      return [result + second, second, result];
    },
  },
  {
    topic: /ضرب|multipl|times table/i,
    sign: '×',
    meaning: 'الضرب هو جمع العدد نفسه عدة مرات.',
    rules: ['الترتيب لا يغيّر الناتج.', 'الضرب في واحد لا يغيّر العدد.', 'الضرب في صفر ناتجه صفر دائمًا.'],
    task(highest) {
      const [first, second] = [numberTo(highest), numberTo(10)];
      return [first, second, first * second];
    },
  },
  {
    topic: /قسمة|divi/i,
    sign: '÷',
    meaning: 'القسمة هي توزيع عدد على أجزاء متساوية.',
    rules: ['الترتيب مهم: نبدأ بالعدد الذي نوزّعه.', 'القسمة على واحد لا تغيّر العدد.', 'لا تصحّ القسمة على صفر.'],
    task(highest) {
      const [result, second] = [numberTo(highest), numberTo(10)];
      return [result * second, second, result];
    },
  },
  {
    topic: /جمع|حساب|addition|arithmetic/i,
    sign: '+',
    meaning: 'الجمع هو ضمّ عدد إلى عدد آخر لنعرف كم صارا معًا.',
    rules: ['الترتيب لا يغيّر الناتج.', 'جمع الصفر لا يغيّر شيئًا.', 'في الأعداد الكبيرة اجمع الآحاد أولًا، ثم العشرات.'],
    task(highest) {
      const [first, second] = [numberTo(highest), numberTo(highest)];
      return [first, second, first + second];
    },
  },
];

export const ORGANISED_DAY: Texts = {
  ar: 'عندي في التطبيق درس عن تنظيم اليوم. تجده بين الدروس. من نفسي أعلّم الحساب وحده.',
  en: 'The app has a lesson on organising your day. You find it among the lessons. By myself I teach arithmetic only.',
};

/** Teaches what can be computed. Of anything else it says that it can't. */
export function teach(command: string): Answer | undefined {
  const [, topic = '', level = ''] = REQUEST.exec(command) ?? [];
  if (!topic) return undefined;
  const operation = operations.find((each) => each.topic.test(topic));
  if (!operation)
    return say(
      /وقت|يوم|time|day/i.test(topic)
        ? ORGANISED_DAY.ar
        : 'من نفسي لا أعلّم إلا الحساب: الجمع والطرح والضرب والقسمة. وفي التطبيق دروس جاهزة، تجدها بين الدروس.',
    );
  const highest = HIGHEST.get(level) ?? 10;
  return say(command.includes('JSON') ? quiz(operation, highest) : lesson(operation, highest));
}

function lesson({ sign, meaning, rules, task }: Operation, highest: number): string {
  const [first, second, result] = task(highest);
  const [nextFirst, nextSecond] = task(highest);
  const points = rules.map((rule, place) => `${place + 1}. ${rule}`);
  const example = `مثال: ${first} ${sign} ${second} = ${result}`;
  return [meaning, ...points, example, `فكّر: كم ناتج ${nextFirst} ${sign} ${nextSecond}؟`].join('\n');
}

function quiz({ sign, task }: Operation, highest: number): string {
  const questions = [0, 1, 2].map((): QuizQuestion => {
    const [first, second, result] = task(highest);
    const answer = randomInt(3);
    // The wrong ones stand on both sides of the right one, or on one of them.
    const choices = [0, 1, 2].map((place) => String(result + place - answer));
    return { q: `${first} ${sign} ${second} = ?`, choices, answer };
  });
  return JSON.stringify(questions);
}

/** Five questions for a teacher to copy; nothing but arithmetic has any. */
export function questionsIn(topic: string): string | undefined {
  const operation = operations.find((each) => each.topic.test(topic));
  if (!operation) return undefined;
  const rows = [1, 2, 3, 4, 5].map((place) => {
    const [first, second] = operation.task(30);
    return `${place}) ${first} ${operation.sign} ${second} = ____`;
  });
  return rows.join('\n');
}

function numberTo(highest: number): number {
  return randomInt(2, highest + 1);
}

function say(reply: string): Answer {
  return { reply: { reply, source: 'local', model: 'rules' } };
}
