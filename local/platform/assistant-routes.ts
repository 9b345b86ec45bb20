import type { TurnMessage } from '../../src/platform/chat-turn';
import { recordsOf } from '../../src/util/record';
import type { Answer } from './assistant/answer';
import type { Assistant } from './assistant/assistant';
import { namingFiles } from './assistant/attached';
import { approvedImports } from './features/daily-life';
import { profileForExperts } from './features/experts';
import { collectFact, rememberedCards } from './features/memory';
import { professionOf } from './features/profile';
import { activeSkills } from './features/skills';
import { flag, needed, oneOf, type Reader, readFields, text, trimmed } from './fields';
import { files } from './files';
import { accountRecords, ownRecords } from './records';
import { Refusal } from './refusal';
import type { Route } from './route';
import type { Store } from './store';
import type { Turns } from './turns';

const COMMAND_LENGTH = 4000;
const GUEST_HISTORY_LENGTH = 8;
const MOST_ATTACHMENTS = 6;

export function assistantRoutes(assistant: Assistant, turns: Turns, store: Store): Route[] {
  return [
    {
      method: 'POST',
      path: '/api/vorla/assistant',
      handle({ account, body, origin }) {
        const asking = account();
        const { lang, mode, instructions, expertRun, attachments, ...message } = readFields(body, {
          command,
          lang: language,
          mode: oneOf(['auto', 'task'], 'auto'),
          instructions: text(2000),
          expertRun: flag,
          messageId: text(128),
          conversationId: text(128),
          replyTo: text(128),
          replyText: text(200),
          attachments: attachedIds,
        });
        const names = attachments.map((id) => ownRecords(store, files, asking.id).get(id).name);
        const answer = () => {
          const history = turns.conversation(asking, message.conversationId);
          const records = accountRecords(store, asking.id);
          const own = expertRun ? profileForExperts(records, asking) : rememberedCards(records);
          const profile = [own, approvedImports(records)].filter(Boolean).join('\n');
          const isTask = mode === 'task';
          const skills = activeSkills({ account: asking, ...records });
          const known = { instructions, profession: professionOf(records), profile, skills, history };
          const question = { command: message.command, lang, isTask, expertRun, ...known };
          const given = willing(assistant(question, origin));
          if (!expertRun) collectFact(records, message.command);
          return namingFiles(given, names, lang);
        };
        return { events: turns.follow(asking, message, answer) };
      },
    },
    {
      method: 'POST',
      path: '/api/vorla/guest-chat',
      async handle({ body, origin }) {
        const question = readFields(body, { command, lang: language, history: guestHistory });
        const { reply, compose, error } = willing(assistant({ ...question, instructions: '' }, origin));
        if (error) throw new Refusal(500, error);
        return { body: reply ?? (await compose?.()) ?? {} };
      },
    },
  ];
}

const language = oneOf(['ar', 'en'], 'ar');

const command: Reader<string> = (value, name) => {
  const given = trimmed(COMMAND_LENGTH)(value, name);
  if (!given) throw new Refusal(400, 'اكتب طلبك أولًا');
  return given;
};

const attachedIds: Reader<unknown[]> = (value) => {
  const attached = recordsOf(value);
  if (attached.length > MOST_ATTACHMENTS) throw new Refusal(400, 'مرفقات أكثر مما تحمله رسالة واحدة');
  return attached.map(({ id }) => id);
};

const guestHistory: Reader<TurnMessage[]> = (value) =>
  recordsOf(value)
    .slice(-GUEST_HISTORY_LENGTH)
    .map((message) =>
      readFields(message, { role: needed(oneOf(['user', 'assistant'], undefined)), content: text(1200) }),
    );

function willing(answer: Answer): Answer {
  if (answer.status) throw new Refusal(answer.status, 'رفض المساعد المحلي هذا الطلب كما طلبت');
  return answer;
}
