import { randomUUID } from 'node:crypto';
import { setTimeout as pause } from 'node:timers/promises';
import type { Account } from './accounts';
import type { Answer, Reply } from './assistant/answer';
import { type EventLog, eventLog } from './event-log';
import { type Approval, type Asking, askApproval } from './features/approvals';
import { decisions } from './features/decisions';
import { appointExpert } from './features/experts';
import { accountRecords, table } from './records';
import { Refusal } from './refusal';
import type { StreamEvent } from './route';
import type { Store } from './store';
import { shareTurn } from './sync/shared-turn';

/** What an account asks the assistant. */
interface Message {
  /** The identity of the user's message: the same one again gets the same turn's reply. */
  messageId: string;
  conversationId: string;
  command: string;
  /** The message that this one answers, and a piece of its text. */
  replyTo: string;
  replyText: string;
  /** The ids of the files that came with it. */
  files?: string[];
}

/** One answered message. */
export interface Turn extends Message {
  id: number;
  reply: Reply & { assistantMessageId: string };
  createdAt: string;
  /** How long the answer took. */
  durationMs: number;
}

export const answeredTurns = table<Turn>('answered-turns');

export interface Turns {
  /** The events of the message's turn, which runs once, to its end, whoever still listens. */
  follow(account: Account, message: Message, answer: () => Answer): AsyncIterable<StreamEvent>;
  /** What was answered in a conversation, oldest first. A turn outside any conversation has none before it. */
  conversation(account: Account, conversationId: string): Turn[];
  /** How many turns each account has really run since the server started. */
  ran(): Record<string, number>;
}

const STAGE_MS = 250;

export function createTurns(store: Store): Turns {
  const running = new Map<string, EventLog<StreamEvent>>();
  const ran = new Map<string, number>();
  const turnsOf = ({ id }: Account) => accountRecords(store, id).mine(answeredTurns);

  async function run(account: Account, message: Message, answer: Answer, events: EventLog<StreamEvent>) {
    ran.set(account.email, (ran.get(account.email) ?? 0) + 1);
    const asked = Date.now();
    for (const stage of answer.stages ?? ['thinking']) {
      events.add({ name: 'stage', data: stage });
      await pause(STAGE_MS);
    }
    if (answer.error) events.add({ name: 'error', data: { error: answer.error } });
    const composed = answer.reply ?? (await answer.compose?.());
    if (!composed) return;
    const records = accountRecords(store, account.id);
    const { mine, shared } = records;
    for (const card of composed.decisionCards ?? []) mine(decisions).add(card);
    const filed = await askUser({ account, ...records }, answer);
    // What the user always allows is done by now, and waits for nobody.
    const requests = filed.filter(({ status }) => status === 'pending');
    const reply = { ...composed, ...(requests.length && { requests }), assistantMessageId: randomUUID() };
    // Somebody may have deleted the conversation while the answer was under way.
    if (!shared.isErased(message.conversationId)) {
      mine(answeredTurns).add({ ...message, reply, durationMs: Date.now() - asked });
      shareTurn(shared, { ...message, askedAt: new Date(asked).toISOString(), reply });
    }
    store.save();
    events.add({ name: 'result', data: reply });
  }

  return {
    follow(account, message, answer) {
      const { messageId } = message;
      const done =
        messageId &&
        turnsOf(account)
          .all()
          .find((turn) => turn.messageId === messageId);
      if (done) return finished({ name: 'result', data: done.reply });
      const key = JSON.stringify([account.id, messageId || randomUUID()]);
      const current = running.get(key);
      if (current) return current;

      const events = eventLog<StreamEvent>();
      const planned = answer();
      running.set(key, events);
      run(account, message, planned, events)
        .catch((error) => {
          const isTold = error instanceof Refusal;
          if (!isTold) console.error('A turn of the assistant failed:', error);
          events.add({ name: 'error', data: { error: isTold ? error.message : 'تعذّر الرد' } });
        })
        .finally(() => {
          running.delete(key);
          events.end();
        });
      return events;
    },
    conversation: (account, conversationId) =>
      turnsOf(account)
        .all()
        .filter((turn) => conversationId !== '' && turn.conversationId === conversationId),
    ran: () => Object.fromEntries(ran),
  };
}

/** Files whatever an answer needs the user's word for. */
export function askUser(asking: Asking, { asks = [], appoints = [] }: Answer): Promise<Approval[]> {
  return Promise.all([
    ...asks.map((request) => askApproval(asking, request)),
    ...appoints.map(async (task) => (await appointExpert(asking, task)).approval),
  ]);
}

function finished(event: StreamEvent): AsyncIterable<StreamEvent> {
  const events = eventLog<StreamEvent>();
  events.add(event);
  events.end();
  return events;
}
