import type { Lang } from '../../../src/store/app-state';
import type { Answer } from './answer';

/** The assistant's own rules read no files; they name those that came with the message, and so prove that they did. */
export function namingFiles(answer: Answer, names: string[], language: Lang): Answer {
  if (!names.length || !answer.reply) return answer;
  const received = `${language === 'en' ? 'I received' : 'وصلني'}: ${names.join(language === 'en' ? ', ' : '، ')}`;
  return { ...answer, reply: { ...answer.reply, reply: `${received}\n\n${answer.reply.reply}` } };
}
