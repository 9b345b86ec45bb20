import type { ChatMessage } from '../store/app-state';
import { type ConnectAction, extractConnectActions } from './connect-links';
import { type FailureMatch, failureCardFor } from './failures';

/** What a text of the platform shows: the words that are left of it, and what became a card. */
export interface ShownText {
  text: string;
  connects: ConnectAction[];
  failure?: FailureMatch | undefined;
}

/** Every drawing asks for every message again, so each text is read once. */
const read = new WeakMap<ChatMessage, { given: string; shown: ShownText }>();

export function shownText(message: ChatMessage, given: string): ShownText {
  const known = read.get(message);
  if (known?.given === given) return known.shown;
  const { text, actions } = extractConnectActions(given);
  const shown = { text, connects: actions, failure: actions.length ? undefined : failureCardFor(text) };
  read.set(message, { given, shown });
  return shown;
}
