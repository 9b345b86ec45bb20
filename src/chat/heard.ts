import { announce } from '../shell/kit/announce';
import { byId } from '../shell/kit/page';
import { currentScreen } from '../shell/screens';
import type { ChatMessage } from '../store/app-state';
import { activeConversation } from '../store/conversations';
import { state } from '../store/live-state';
import { afterFrame } from '../util/async';
import { speech } from '../voice/speech';
import { saidText } from './bubble';

/*
 * What somebody hears of the conversation who does not see it: that the assistant thinks, and then what it says or why
 * it can't. The log itself keeps silent, or its whole text would be read whenever another one opens.
 */

/** How often a line that waits for the end of a reading or a dictation looks for it. */
const LOOK_MS = 500;

/** Says what has come to the open conversation after the message that was the last: replies and the app's own lines. */
export function sayArrived(messages: ChatMessage[], last: string | undefined): void {
  const place = messages.findLastIndex(({ id }) => id === last);
  // A line that no longer holds was taken out.
  const arrived = place < 0 ? messages.slice(-1) : messages.slice(place + 1);
  // While an older reply is still read aloud, these would be heard nowhere.
  const unread = arrived.filter(({ role }) => role === 'sys' || !state.settings.readAloud);
  const left = () =>
    activeConversation()?.messages === messages ? textOf(unread.filter((line) => messages.includes(line))) : '';
  say(textOf(arrived), unread.length > 0 ? left : undefined);
}

function textOf(messages: ChatMessage[]): string {
  return messages.map(saidText).filter(Boolean).join('\n');
}

/** Says a line on the conversation, while it is on view; `later` gives what is left to say once nobody speaks any more. */
export function say(text: string, later?: () => string): void {
  if (!text || currentScreen !== 'home' || byId('chatLog').closest('[inert]')) return;
  // First the tap shows. The app may also be about to read the same words aloud, and an open microphone would hear them.
  afterFrame(() => {
    if (speech.mayRead() && !speech.isReading()) announce(text);
    else if (later) setTimeout(() => say(later(), later), LOOK_MS);
  });
}
