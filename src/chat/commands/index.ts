/*
 * Registers three commands that the device answers without the assistant: adding a button, opening
 * a room and answering a sigh. Each handler returns false when the message is not its own;
 * otherwise it writes a reply into the conversation and returns true. Only a new button is
 * answered later, once the attempt to create it has ended.
 */
import { tooLong } from '../../shell/kit/field';
import { t, worded } from '../../shell/kit/language';
import { openRoom } from '../../shell/rooms';
import { accountMark } from '../../store/account';
import type { ChatMessage, Conversation } from '../../store/app-state';
import { appendMessage } from '../../store/conversations';
import { save } from '../../store/persistence';
import { BUTTON_TEXT_LENGTH } from '../../store/stored/lists';
import { pendingAttachments } from '../attachments/pending-attachments';
import { createButton, customButtons, type NewButton } from '../buttons/custom-buttons';
import { renderChat } from '../conversation-view';
import { deviceCommands } from '../device-commands';
import { parseAddButtonCommand } from './add-button';
import { parseButtonAction, roomAskedFor } from './button-action';
import { isTiredStatement } from './tired';

deviceCommands.addButton = (message, conversation) => {
  const asked = parseAddButtonCommand(message.text);
  if (!asked) return false;
  // Only a text to send has a length to check; an error, a room or the guide gives false here.
  const excess = 'action' in asked && asked.action.kind === 'send' && tooLong(asked.action.text, BUTTON_TEXT_LENGTH);
  if ('error' in asked) say(conversation, t(asked.error === 'usage' ? 'btnUsage' : 'btnActionUnknown'));
  else if (excess) say(conversation, worded(excess));
  else if (isNameTaken(asked.name)) say(conversation, t('btnNameExists'));
  else void addButton(asked, message, conversation);
  // Also true for a faulty command and while the button is still being made, so the message does
  // not go to the assistant as well.
  return true;
};

deviceCommands.openRoom = ({ text }, conversation) => {
  // A room's name alone would parse as a room too, so the text must first begin with "open".
  const action = roomAskedFor(text) === undefined ? undefined : parseButtonAction(text);
  if (action?.kind !== 'room') return false;
  openRoom(action.roomId);
  say(conversation, t('roomOpened'));
  return true;
};

deviceCommands.tired = ({ text }, conversation) => {
  // What was attached may be a blood test.
  const hasFile = pendingAttachments.some((entry) => entry.conversation === conversation);
  if (hasFile || !isTiredStatement(text)) return false;
  say(conversation, t('restSuggestion'));
  return true;
};

function isNameTaken(name: string): boolean {
  return customButtons.entries().some((button) => button.name.toLowerCase() === name.toLowerCase());
}

/** The assistant seems to write until the account has answered. */
async function addButton(button: NewButton, message: ChatMessage, conversation: Conversation): Promise<void> {
  // Taken before the wait, to tell afterwards whether the account is still the one that asked; if
  // not, the chat is not redrawn.
  const sameAccount = accountMark();
  message.underWay = true;
  const made = await createButton(button);
  message.underWay = undefined;
  say(conversation, made ? `${t('btnAddedStart')}${button.name}${t('btnAddedEnd')}` : t('myButtonsSaveFailed'));
  save();
  if (sameAccount()) renderChat();
}

function say(conversation: Conversation, text: string): void {
  appendMessage(conversation, 'bexaro', text);
}
