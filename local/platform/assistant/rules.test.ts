import { expect, test } from 'vitest';
import { demos } from './demos';
import { answerByRule } from './rules';

test('the help names every kind of reply, and each answers to its name alone', () => {
  for (const language of ['ar', 'en'] as const) {
    const help = answerByRule(language === 'ar' ? 'مساعدة؟' : 'Help!', language, '')?.reply?.reply ?? '';
    const names = help.split('\n• ').slice(1);
    expect(names).toHaveLength(demos.length);
    const answers = names.map((name) => JSON.stringify({ ...answerByRule(name, language, ''), stages: undefined }));
    expect(new Set(answers).size).toBe(demos.length);
  }
  expect(answerByRule('Show me a picture', 'en', '')?.reply?.media?.kind).toBe('image');
  expect(answerByRule('Write about a picture', 'en', '')).toBeUndefined();
});
