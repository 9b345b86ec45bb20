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
