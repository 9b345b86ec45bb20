import { announce } from '../shell/kit/announce';
import { byId } from '../shell/kit/page';
import { currentScreen } from '../shell/screens';
import type { ChatMessage } from '../store/app-state';
import { afterFrame } from '../util/async';
import { speech } from '../voice/speech';
import { saidText } from './bubble';

/*
 * What somebody hears of the conversation who does not see it: that the assistant thinks, and then what it says or why
 * it can't. The log itself keeps silent, or its whole text would be read whenever another one opens.
 */

/** Says what has come to the open conversation after the message that was the last: replies and the app's own lines. */
export function sayArrived(messages: ChatMessage[], last: string | undefined): void {
  const place = messages.findLastIndex(({ id }) => id === last);
  // A line that no longer holds was taken out.
  const arrived = place < 0 ? messages.slice(-1) : messages.slice(place + 1);
  say(arrived.map(saidText).filter(Boolean).join('\n'));
}

/** Says a line on the conversation, while it is on view. */
export function say(text: string): void {
  if (!text || currentScreen !== 'home' || byId('chatLog').closest('[inert]')) return;
  // First the tap shows. The app may also be about to read the same words aloud.
  afterFrame(() => speech.isReading() || announce(text));
}
