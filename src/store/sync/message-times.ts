import { isNumber } from '../../util/number';
import type { ChatMessage } from '../app-state';
import { sharedMoment, sharedMomentAtLatest } from './clock';
import { momentOf } from './sync-identity';

/** So far apart two clocks may date one message. */
export const SAME_MESSAGE_MS = 5000;

/** The platform tells its time to the second. */
const CLOCK_MS = 1000;

/**
 * The time of a message that stands after another. Who says the same twice in a row says it at one time: by that the
 * account's other phones tell two messages from two copies of one.
 */
export function timeAfter(
  before: ChatMessage | undefined,
  { role, text, at = Date.now() }: Pick<ChatMessage, 'role' | 'text' | 'at'>,
): string {
  // The platform has dated an answer before it came here, and what is written after it must lie behind that.
  const moment = role === 'bexaro' ? sharedMomentAtLatest(at) : sharedMoment(at);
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
  /** The latest of those before. */
  let before: ChatMessage | undefined;
  for (const message of talkOf(messages)) {
    if (isUnsent(message) && isNumber(message.at) && !isDatedWell(message, before)) {
      message.createdAt = timeAfter(before, message);
    }
    if (!before || momentOf(message.createdAt) >= momentOf(before.createdAt)) before = message;
  }
}

/** Such a time stays as it is: the platform may have taken the message already. */
function isDatedWell(message: ChatMessage, before: ChatMessage | undefined): boolean {
  const [time, now] = [message.createdAt, timeAfter(before, message)];
  const isInOrder = !before || momentOf(time) > momentOf(before.createdAt);
  return isInOrder && now !== before?.createdAt && Math.abs(momentOf(time) - momentOf(now)) <= CLOCK_MS;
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
