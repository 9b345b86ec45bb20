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
    const reply = teach(tutorPrompt(topic, 'advanced', true), true)?.reply?.reply;
    const questions = parseQuizJson(reply) ?? [];
    expect(questions).toHaveLength(3);
    for (const { q, choices, answer } of questions) {
      const [first, sign = '', second] = q.split(' ');
      expect(choices[answer]).toBe(String(results.get(sign)?.(Number(first), Number(second))));
    }
    expect(parseQuizJson(teach(tutorPrompt(topic, 'beginner', false), true)?.reply?.reply)).toBeNull();
  },
);

test('other topics are left to a language model, where there is one', () => {
  const prompt = tutorPrompt('التاريخ', 'beginner', false);
  expect(teach(prompt, true)?.reply?.reply).toContain('لا أعلّم إلا الحساب');
  expect(teach(prompt, false)).toBeUndefined();
  expect(teach('ما هو الجمع؟', true)).toBeUndefined();
});
