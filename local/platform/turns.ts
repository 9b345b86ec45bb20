import { randomUUID } from 'node:crypto';
import { setTimeout as pause } from 'node:timers/promises';
import type { Account } from './accounts';
import type { Answer, Reply } from './assistant/answer';
import { type EventLog, eventLog } from './event-log';
import type { StreamEvent } from './route';
import { type OwnedRow, ownRows, type Store } from './store';

/** One answered command of an account. */
export interface Turn extends OwnedRow {
  /** The identity of the user's message: the same one again gets this turn's reply. */
  messageId: string;
  command: string;
  reply: Reply;
  createdAt: string;
}

export interface Turns {
  /** The events of the message's turn, which runs once, to its end, whoever still listens. */
  follow(account: Account, messageId: string, command: string, answer: () => Answer): AsyncIterable<StreamEvent>;
  /** How many turns each account has really run since the server started. */
  ran(): Record<string, number>;
}

const STAGE_MS = 250;

export function createTurns(store: Store): Turns {
  const running = new Map<string, EventLog<StreamEvent>>();
  const ran = new Map<string, number>();

  async function run(
    account: Account,
    messageId: string,
    command: string,
    answer: Answer,
    events: EventLog<StreamEvent>,
  ) {
    ran.set(account.email, (ran.get(account.email) ?? 0) + 1);
    for (const stage of answer.stages ?? ['thinking']) {
      events.add({ name: 'stage', data: stage });
      await pause(STAGE_MS);
    }
    if (answer.error) events.add({ name: 'error', data: { error: answer.error } });
    if (!answer.reply) return;
    const reply = { ...answer.reply, assistantMessageId: randomUUID() };
    store
      .rows<Turn>('turns')
      .push({ owner: account.id, messageId, command, reply, createdAt: new Date().toISOString() });
    store.save();
    events.add({ name: 'result', data: reply });
  }

  return {
    follow(account, messageId, command, answer) {
      const done = messageId && ownRows<Turn>(store, 'turns', account.id).find((turn) => turn.messageId === messageId);
      if (done) return finished({ name: 'result', data: done.reply });
      const key = JSON.stringify([account.id, messageId || randomUUID()]);
      const current = running.get(key);
      if (current) return current;

      const events = eventLog<StreamEvent>();
      const planned = answer();
      running.set(key, events);
      run(account, messageId, command, planned, events)
        .catch((error) => {
          console.error('A turn of the assistant failed:', error);
          events.add({ name: 'error', data: { error: 'تعذّر حفظ الرد' } });
        })
        .finally(() => {
          running.delete(key);
          events.end();
        });
      return events;
    },
    ran: () => Object.fromEntries(ran),
  };
}

function finished(event: StreamEvent): AsyncIterable<StreamEvent> {
  const events = eventLog<StreamEvent>();
  events.add(event);
  events.end();
  return events;
}
