import { openChatAt } from '../chat/conversation-view';
import { closeTopDialog } from '../shell/kit/dialog';
import { t } from '../shell/kit/language';
import { toastUntilAnswered } from '../shell/kit/toast';
import { textIn } from '../shell/strings';
import { onAccountChange } from '../store/account';
import type { ChatMessage } from '../store/app-state';
import { visibleConversations } from '../store/conversations';
import { save } from '../store/persistence';
import { momentOf } from '../store/sync/sync-identity';
import { shortened } from '../util/text';
import { ammanClock, ammanDay, displayDate } from '../util/time';

/*
 * Reminders are said in the conversation, which may not be on view. A toast then tells of them, and goes once they have
 * been seen in one way or another. What nobody has seen before the app ended is told of at its next start.
 */

/** How often the app looks whether they have come into view. */
const LOOK_MS = 1000;
/** How much the toast says at once. */
const TOLD_LENGTH = 120;
const BETWEEN = ' · ';
const ENDS_WITH_DAY = /\d\d\/\d\d\/\d{4}$/;
/** Where a message begins, its first line stands. */
const IN_FIRST_LINE_PX = 10;

let looking: ReturnType<typeof setTimeout> | undefined;
let told = '';
let withdraw = () => {};

/** Tells of the reminders that have not been seen yet, in one toast; of what it can't hold, once that is answered. */
export function tellOfUnseen(): void {
  clearTimeout(looking);
  const unseen = unseenMessages();
  if (document.hidden || (unseen.length === 0 && !told)) return;
  looking = setTimeout(tellOfUnseen, LOOK_MS);
  // Nobody knows yet what will be on view.
  if (document.getElementById('splash')) return;
  const seen = alike(unseen.filter(isInView));
  if (seen.length > 0) noteSeen(seen);
  const others = unseen.filter((message) => !seen.includes(message));
  const left = whatFits(others.filter((message) => alike([message])[0] === message));
  const text = shortened(left.map(inShort).join(BETWEEN), TOLD_LENGTH);
  const news = text && t('reminderUnseen', { text });
  if (news === told) return;
  withdraw();
  told = news;
  const [newest] = left;
  if (!newest) return;
  withdraw = toastUntilAnswered(
    news,
    t('openChat'),
    () => leadTo(newest),
    undefined,
    () => noteSeen(alike(left)),
  );

  /** One that comes every day, and was not seen for some, is one reminder: the newest is told of. */
  function alike(messages: ChatMessage[]): ChatMessage[] {
    return unseen.filter(({ text }) => messages.some((message) => message.text === text));
  }
}

// Its toast has gone with the account.
onAccountChange(() => {
  told = '';
});

/** At least one of them. */
function whatFits(messages: ChatMessage[]): ChatMessage[] {
  let length = 0;
  return messages.filter((message, place) => {
    length += inShort(message).length + (place && BETWEEN.length);
    return place === 0 || length <= TOLD_LENGTH;
  });
}

/** The newest first. */
function unseenMessages(): ChatMessage[] {
  const conversations = visibleConversations().filter(({ trashed }) => !trashed);
  return conversations
    .flatMap(({ messages }) => messages.filter(({ unseen }) => unseen))
    .sort((a, b) => momentOf(b.createdAt) - momentOf(a.createdAt));
}

function noteSeen(messages: ChatMessage[]): void {
  for (const message of messages) message.unseen = undefined;
  save();
}

/** Whether it can be read: its first line lies in the view, and nothing lies over it. */
function isInView(message: ChatMessage): boolean {
  const text = textOf(message);
  if (!text) return false;
  const { left, top, width } = text.getBoundingClientRect();
  return text.contains(document.elementFromPoint(left + width / 2, top + IN_FIRST_LINE_PX));
}

function leadTo(message: ChatMessage): void {
  const conversation = visibleConversations().find(({ messages }) => messages.includes(message));
  if (!conversation) return;
  closeTopDialog();
  openChatAt(conversation.id, { message, place: 0 });
}

function textOf({ id }: ChatMessage): Element | null {
  return document.querySelector(`[data-msg-id="${id}"] .text`);
}

/** That a reminder is one, the toast says itself; a summary goes on for many lines, and yesterday's are not today's. */
function inShort({ text, createdAt }: ChatMessage): string {
  // It was said in the language of that moment.
  const heads = ['ar', 'en'].map((lang) => `${textIn('automationActionReminder', lang)}: `);
  const head = heads.find((each) => text.startsWith(each)) ?? '';
  const [line = ''] = text.slice(head.length).split('\n');
  const [day = ''] = ammanClock(createdAt).split(' ');
  return day === ammanDay() || ENDS_WITH_DAY.test(line) ? line : `${line} — ${displayDate(day)}`;
}
