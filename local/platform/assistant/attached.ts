import type { Lang } from '../../../src/store/app-state';
import type { Answer, Reply } from './answer';
import type { SentFile } from './question';

/** The assistant's own rules read no files; they name those that came with the message, and so prove that they did. */
export function namingFiles(answer: Answer, files: SentFile[], language: Lang): Answer {
  if (!files.length) return answer;
  const names = files.map(({ name }) => name);
  const received = `${language === 'en' ? 'I received' : 'وصلني'}: ${names.join(language === 'en' ? ', ' : '، ')}`;
  const named = (reply: Reply) =>
    reply.source === 'model' ? reply : { ...reply, reply: `${received}\n\n${reply.reply}` };
  const { reply, compose } = answer;
  return { ...answer, reply: reply && named(reply), compose: compose && (async () => named(await compose())) };
}
