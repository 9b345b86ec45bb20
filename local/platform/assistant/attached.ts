import type { Lang } from '../../../src/store/app-state';
import type { Answer, Reply } from './answer';

/** The assistant reads no files; it names those that came with the message, and so proves that they did. */
export function namingFiles(answer: Answer, names: string[], language: Lang): Answer {
  if (!names.length) return answer;
  const received = `${language === 'en' ? 'I received' : 'وصلني'}: ${names.join(language === 'en' ? ', ' : '، ')}`;
  const name = (reply: Reply) => ({ ...reply, reply: `${received}\n\n${reply.reply}` });
  const { reply, compose } = answer;
  return {
    ...answer,
    ...(reply && { reply: name(reply) }),
    ...(compose && { compose: async () => name(await compose()) }),
  };
}
