/*
 * Puts a finished turn into the history of the account that an email names, though no question
 * came before it. The fields of the body are checked first, then the account is looked up, and the
 * turn goes among that account's own records before the store is saved.
 */
import { randomUUID } from 'node:crypto';
import type { Account } from './accounts';
import { needed, readFields, text, trimmed } from './fields';
import { accountRecords } from './records';
import { Refusal } from './refusal';
import type { Route } from './route';
import type { Store } from './store';
import { answeredTurns } from './turns';

/** Writes an answer that nobody has just asked for into an account's history, as a support ticket may get one. */
export function lateAnswerRoute(store: Store): Route {
  return {
    method: 'POST',
    path: '/local/answer',
    onlyHere: true,
    handle({ body }) {
      const { email, text: reply } = readFields(body, { email: needed(trimmed(200)), text: needed(text(8000)) });
      const account = store.rows<Account>('accounts').find((one) => one.email === email);
      // A refusal with a single text shows it in both languages, because `english` falls back to
      // the message.
      if (!account) throw new Refusal(404, 'No such account');
      const nothingAsked = { messageId: '', conversationId: 'late-answers', command: '', replyTo: '', replyText: '' };
      // The random id keeps two answers with the same wording apart.
      const answer = { reply, assistantMessageId: randomUUID() };
      accountRecords(store, account.id)
        .mine(answeredTurns)
        .add({ ...nothingAsked, reply: answer, durationMs: 0 });
      store.save();
      return { body: { ok: true } };
    },
  };
}
