import { expect, test } from 'vitest';
import { functionFor } from '../features/skill-factory';
import { useSkill } from './skills';

const skills = [
  { name: 'عدّ كلمات النص وحروفه', kind: 'text-stats' },
  { name: 'Sum up the sales of my shop', kind: 'sales-report' },
].flatMap(({ name, kind }) => {
  const does = functionFor(kind, '');
  return does ? [{ name, ...does }] : [];
});

test.each([
  ['عد كلمات النص وحروفه: صباح الخير يا عمّان. كيف الحال؟', 'الكلمات: 6'],
  ['كم كلمة في «صباح الخير»', 'الكلمات: 2'],
  ['احسب المبيعات:\nالصنف، الكمية، السعر\nخبز، ١٢، 0.5\nجبن، 2، 3', 'المجموع: 12'],
  ['شغّل مهارة عدّ كلمات النص وحروفه', 'ثم نقطتين (:)'],
  ['اكتب لي كلمات شكر لأمي', undefined],
  ['ذكّرني: اتصل بالمورّد', undefined],
])('“%s” runs the skill that it names or fits', (command, said) => {
  const answer = useSkill({ command, lang: 'ar', instructions: '', history: [], skills }, '');
  if (said) expect(answer?.reply?.reply).toContain(said);
  else expect(answer).toBeUndefined();
});

test('a language model translates a sentence, and none of its words are counted', () => {
  const ask = (command: string) => useSkill({ command, lang: 'ar', instructions: '', history: [], skills }, '', false);
  expect(ask('ترجم هذه الجملة: صباح الخير')).toBeUndefined();
  expect(ask('عدّ كلمات النص وحروفه: صباح الخير')?.reply?.reply).toContain('الكلمات: 2');
});
