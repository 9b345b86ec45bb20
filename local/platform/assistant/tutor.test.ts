import { expect, test } from 'vitest';
import { parseQuizJson, tutorPrompt } from '../../../src/support/learning/tutor';
import { teach } from './tutor';

const results = new Map([
  ['+', (first: number, second: number) => first + second],
  ['−', (first: number, second: number) => first - second],
  ['×', (first: number, second: number) => first * second],
  ['÷', (first: number, second: number) => first / second],
]);

test.each(['الجمع', 'الطرح', 'جدول الضرب', 'Division'])(
  'what the app asks about %s gives a quiz with right answers',
  (topic) => {
    const reply = teach(tutorPrompt(topic, 'advanced', true))?.reply?.reply;
    const questions = parseQuizJson(reply) ?? [];
    expect(questions).toHaveLength(3);
    for (const { q, choices, answer } of questions) {
      const [first, sign = '', second] = q.split(' ');
      expect(choices[answer]).toBe(String(results.get(sign)?.(Number(first), Number(second))));
    }
    expect(parseQuizJson(teach(tutorPrompt(topic, 'beginner', false))?.reply?.reply)).toBeNull();
  },
);

test('of other topics it says that it can’t teach them, and a question is no lesson', () => {
  expect(teach(tutorPrompt('التاريخ', 'beginner', false))?.reply?.reply).toContain('لا أعلّم إلا الحساب');
  expect(teach('ما هو الجمع؟')).toBeUndefined();
});
