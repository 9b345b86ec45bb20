import type { Answer } from './assistant/answer';
import { answerTo } from './assistant/rules';
import { oneOf, readFields, text } from './fields';
import { Refusal } from './refusal';
import type { Route } from './route';
import type { Turns } from './turns';

export function assistantRoutes(turns: Turns): Route[] {
  return [
    {
      method: 'POST',
      path: '/api/vorla/assistant',
      handle({ account, body, origin }) {
        const asking = account();
        const { command, lang, messageId } = readFields(body, {
          command: text(4000),
          lang: language,
          messageId: text(128),
        });
        const answer = () => willing(answerTo(commandOf(command), lang, origin));
        return { events: turns.follow(asking, messageId, command, answer) };
      },
    },
    {
      method: 'POST',
      path: '/api/vorla/guest-chat',
      handle({ body, origin }) {
        const { command, lang } = readFields(body, { command: text(4000), lang: language });
        const { reply, error } = willing(answerTo(commandOf(command), lang, origin));
        if (error) throw new Refusal(500, error);
        return { body: reply ?? {} };
      },
    },
  ];
}

const language = oneOf(['ar', 'en'], 'ar');

function commandOf(text: string): string {
  if (!text.trim()) throw new Refusal(400, 'اكتب طلبك أولًا');
  return text;
}

function willing(answer: Answer): Answer {
  if (answer.status) throw new Refusal(answer.status, 'رفض المساعد المحلي هذا الطلب كما طلبت');
  return answer;
}
