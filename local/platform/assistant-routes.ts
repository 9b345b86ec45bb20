import type { TurnMessage } from '../../src/platform/chat-turn';
import { recordsOf } from '../../src/util/record';
import { textOf } from '../../src/util/text';
import type { Answer } from './assistant/answer';
import type { Assistant } from './assistant/assistant';
import { namingFiles } from './assistant/attached';
import type { createHands } from './assistant/deeds/hands';
import { isSentInArabic } from './assistant/offered/offered';
import { forGuest, withMailbox } from './assistant/out-of-reach';
import type { Question, Said, SentFile } from './assistant/question';
import { isStep } from './assistant/rules';
import { collectFact } from './features/memory';
import { USUAL_DIALECT } from './features/profile';
import { activeSkills } from './features/skills';
import { flag, needed, oneOf, type Reader, readFields, text, trimmed } from './fields';
import { files, sentFiles } from './files';
import { knownToAssistant, knownToExpert } from './known-of-user';
import { readerOf } from './language-of';
import { type AccountRecords, accountRecords } from './records';
import { Refusal } from './refusal';
import { withoutRemark } from './remarks';
import type { Route } from './route';
import type { Store } from './store';
import type { Turn, Turns } from './turns';

const COMMAND_LENGTH = 4000;
const GUEST_HISTORY_LENGTH = 8;
const MOST_ATTACHMENTS = 6;

interface Parts {
  assistant: Assistant;
  /** Lets the assistant act for an account. */
  handsOf: ReturnType<typeof createHands>;
  turns: Turns;
  store: Store;
  /** Where the uploads lie. */
  folder: string;
}

export function assistantRoutes({ assistant, handsOf, turns, store, folder }: Parts): Route[] {
  return [
    {
      method: 'POST',
      path: '/api/vorla/assistant',
      handle({ account, body, origin }) {
        const asking = account();
        const {
          lang: written,
          mode,
          instructions,
          expertRun,
          attachments,
          ...message
        } = readFields(body, {
          command,
          lang: language,
          mode: oneOf(['auto', 'conversation', 'task'], 'auto'),
          instructions: text(2000),
          expertRun: flag,
          messageId: text(128),
          conversationId: text(128),
          replyTo: text(128),
          replyText: text(200),
          attachments: attachedIds,
        });
        const records = accountRecords(store, asking.id);
        const own = records.mine(files).all();
        const sent = (ids: string[]) => sentFiles(own, ids, folder);
        const lang = isSentInArabic(message.command) ? readerOf(store, asking) : written;
        const inSight = [...new Set([...attachments, ...shownSince(records, message.conversationId)])];
        const answer = () => {
          const asked = { account: asking, ...records };
          const answered = turns.conversation(asking, message.conversationId);
          const question: Question = {
            command: message.command,
            quoted: message.replyText,
            // Another phone may have deleted one since.
            files: sent(inSight),
            history: [
              ...saidBefore(records, message.conversationId, answered),
              ...answered.flatMap((turn) => said(turn, sent)),
            ],
            lang,
            isTask: mode === 'task',
            isSpoken: mode === 'conversation',
            expertRun,
            skills: activeSkills(asked),
            hands: expertRun ? undefined : handsOf(asking, origin),
            ...(expertRun ? knownToExpert(asked, instructions) : knownToAssistant(asked, instructions)),
          };
          const given = withMailbox(willing(assistant(question, origin)), records, question);
          const named = namingFiles(given, sent(attachments), lang);
          return expertRun ? named : collecting(named, records, message.command);
        };
        return { events: turns.follow(asking, { ...message, files: inSight }, answer) };
      },
    },
    {
      method: 'POST',
      path: '/api/vorla/guest-chat',
      async handle({ body, origin }) {
        const { history, ...asked } = readFields(body, { command, lang: language, history: guestHistory });
        // In a conversation it ends with the question itself; only a task has none.
        const isTask = history.length === 0;
        const question = {
          ...asked,
          isTask,
          isGuest: true,
          expertRun: isTask && isStep(asked.command),
          ...withoutRemark(history.slice(0, -1)),
          instructions: '',
          dialect: USUAL_DIALECT,
        };
        const { reply, compose, error } = forGuest(willing(assistant(question, origin)), question);
        if (error) throw new Refusal(500, error);
        return { body: reply ?? (await compose?.()) ?? {} };
      },
    },
  ];
}

/** Keeps what the message tells of its writer, once it is answered: what they asked to be remembered is kept by then. */
function collecting(answer: Answer, records: AccountRecords, command: string): Answer {
  const { reply, compose } = answer;
  if (!reply && !compose) return answer;
  return {
    ...answer,
    reply: undefined,
    async compose() {
      const composed = reply ?? (await compose?.()) ?? { reply: '' };
      // What the answer asks about waits for the user's word.
      if (!composed.receipts && !composed.professionButtons) collectFact(records, command);
      return composed;
    },
  };
}

/** The files that the conversation shows since its last answer. Another phone may have put them there without a question. */
function shownSince(records: AccountRecords, conversationId: string): string[] {
  const messages = messagesOf(records, conversationId);
  const unanswered = messages.slice(messages.findLastIndex(({ data }) => data.role === 'assistant') + 1);
  return unanswered.flatMap(({ data }) => recordsOf(data.attachments)).map(({ id }) => String(id));
}

/** What was answered in the conversation before its first turn here: to a guest, or where it was taken from a file. */
function saidBefore(records: AccountRecords, conversationId: string, [first]: Turn[]): Said[] {
  const messages = messagesOf(records, conversationId);
  const turn = [first?.messageId, first?.reply.assistantMessageId];
  const here = messages.findIndex(({ names }) => names.some((name) => turn.includes(name)));
  const before = here < 0 ? messages : messages.slice(0, here);
  // What then follows belongs to the first question.
  const answered = before.slice(0, before.findLastIndex(({ data }) => data.role === 'assistant') + 1);
  return answered.map(({ data }) => ({
    role: data.role === 'user' ? 'user' : 'assistant',
    content: textOf(data.text),
    quoted: textOf(data.replyText),
  }));
}

/** Oldest first. */
function messagesOf({ shared }: AccountRecords, conversationId: string) {
  return shared
    .all('message')
    .filter(({ data }) => data.conversationClientId === conversationId)
    .sort((one, other) => one.createdAt.localeCompare(other.createdAt));
}

/** What a turn has left in the conversation. */
function said(turn: Turn, sent: (ids: string[]) => SentFile[]): Said[] {
  const { command, replyText, files: ids = [], reply, createdAt } = turn;
  return [
    { role: 'user', content: command, quoted: replyText, files: sent(ids), at: Date.parse(createdAt) },
    { role: 'assistant', content: reply.reply, reply },
  ];
}

const language = oneOf(['ar', 'en'], 'ar');

const command: Reader<string> = (value, name) => {
  const given = trimmed(COMMAND_LENGTH)(value, name);
  if (!given) throw new Refusal(400, 'اكتب طلبك أولًا', 'Write your request first');
  return given;
};

const attachedIds: Reader<string[]> = (value) => {
  const attached = recordsOf(value);
  if (attached.length > MOST_ATTACHMENTS)
    throw new Refusal(400, 'مرفقات أكثر مما تحمله رسالة واحدة', 'These are more attachments than one message holds');
  return attached.map(({ id }) => String(id));
};

const guestHistory: Reader<TurnMessage[]> = (value) =>
  recordsOf(value)
    .slice(-GUEST_HISTORY_LENGTH)
    .map((message) =>
      readFields(message, { role: needed(oneOf(['user', 'assistant'], undefined)), content: text(1200) }),
    );

function willing(answer: Answer): Answer {
  if (answer.status)
    throw new Refusal(
      answer.status,
      'رفض المساعد المحلي هذا الطلب كما طلبت',
      'The local assistant refused this request, as you asked it to',
    );
  return answer;
}
