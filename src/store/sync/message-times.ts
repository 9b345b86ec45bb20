import { isNumber } from '../../util/number';
import type { ChatMessage } from '../app-state';
import { sharedMoment } from './clock';
import { momentOf } from './sync-identity';

/** So far apart two clocks may date one message. */
export const SAME_MESSAGE_MS = 5000;

/** The platform tells its time to the second. */
const CLOCK_MS = 1000;

/**
 * The time of a message that was written at a moment, and stands after another. Who says the same twice in a row says it
 * at one time: by that the account's other phones tell two messages from two copies of one.
 */
export function timeAfter(
  before: ChatMessage | undefined,
  { role, text }: Pick<ChatMessage, 'role' | 'text'>,
  moment: number,
): string {
  const last = momentOf(before?.createdAt);
  const isRepeated = before?.role === role && before.text === text && moment - last <= 2 * SAME_MESSAGE_MS;
  return isRepeated ? before.createdAt : new Date(Math.max(moment, last + 1)).toISOString();
}

/**
 * Dates what is to go out, as this phone may not have known the time when it was written. All messages keep the order of
 * the talk, whichever clock dated the ones before.
 */
export function dateMessages(messages: ChatMessage[], isUnsent: (message: ChatMessage) => boolean): void {
  if (!messages.some(isUnsent)) return;
  let before: ChatMessage | undefined;
  for (const message of talkOf(messages)) {
    if (isUnsent(message) && isNumber(message.at))
      message.createdAt = timeAfter(before, message, momentOfWriting(message));
    before = message;
  }
}

/** What was dated before is corrected only where the clock was wrong: the platform may have taken it already. */
function momentOfWriting({ at, createdAt }: ChatMessage): number {
  const [moment, dated] = [sharedMoment(at), momentOf(createdAt)];
  return Math.abs(moment - dated) > CLOCK_MS ? moment : dated;
}

/** Each question with its answer: what was written while it waited for that comes after. */
function talkOf(messages: ChatMessage[]): ChatMessage[] {
  const asked = new Set(messages.map(({ id }) => id));
  const answers = new Map<string, ChatMessage>();
  for (const message of messages) {
    const { role, requestId } = message;
    if (role === 'bexaro' && requestId && asked.has(requestId)) answers.set(requestId, message);
  }
  const given = new Set(answers.values());
  return messages.flatMap((message) => (given.has(message) ? [] : [message, answers.get(message.id) ?? []].flat()));
}
