/*
 * Offers to copy, pin, save or mail the conversation that is open, from the drawer's tools entry,
 * which is set when this module is imported. The menu turns the messages into text once, and
 * copying, the text file and the mail share that text. A mail that would be too long ends in a
 * card that offers the same text file instead.
 */
import { emptyChatText } from '../../chat/conversation-view';
import { saveText } from '../../shell/downloads';
import { drawerEntries } from '../../shell/drawer';
import { copyText } from '../../shell/kit/copy-text';
import { showBlockedCard } from '../../shell/kit/dialogs';
import { t } from '../../shell/kit/language';
import { openMenu } from '../../shell/kit/menu';
import { toast } from '../../shell/kit/toast';
import { exportConversationText, messageLines } from '../../store/conversation-export';
import { activeConversation } from '../../store/conversations';
import { mailLink } from '../../util/mail-link';
import { saveChatToNotebook } from '../notebooks/notebook-form';
import { actionRow } from './chat-actions';

/** With a longer address a browser shows an empty page in place of the app. */
const ADDRESS_LENGTH = 2 * 1024 * 1024;

drawerEntries.tools.open = chatToolsMenu;

/** What can be done with the open conversation, as it is now. */
function chatToolsMenu(): void {
  const conversation = activeConversation();
  // Covers both no open conversation and one without messages; a toast then takes the place of the
  // menu.
  if (!conversation?.messages.length) {
    toast(t(emptyChatText()));
    return;
  }
  const { id, title, messages } = conversation;
  // Taken when the menu opens, so a message that arrives while it is open is in neither the copy,
  // the file nor the mail.
  const text = messageLines(messages);
  const save = () => {
    // The export is asked for its file name alone; what is written is `text`.
    const name = exportConversationText(id, 'txt')?.filename ?? 'bexaro-chat.txt';
    if (!saveText(name, text)) toast(t('voiceSaveFailed'));
  };
  openMenu(
    t('tools'),
    [
      { icon: 'copy', label: t('copyChat'), run: () => copy(text) },
      actionRow(conversation, 'pin'),
      { icon: 'notebook', label: t('saveToNotebook'), run: () => saveChatToNotebook(id) },
      { icon: 'download', label: t('downloadTxt'), run: save },
      { icon: 'mail', label: t('openInMail'), run: () => openInMail(title || 'Bexaro', text, save) },
    ],
    t('toolsAbout'),
  );
}

async function copy(text: string): Promise<void> {
  // Waits for the outcome, so that a refused copy is not reported as done.
  toast(t((await copyText(text)) ? 'copied' : 'genericFailNote'));
}

function openInMail(title: string, text: string, saveInstead: () => void): void {
  const address = mailLink(title, text);
  // The limit is compared with the finished link, where encoding can make the text several times
  // longer. A link of exactly the limit already gets the card.
  if (address.length < ADDRESS_LENGTH) location.href = address;
  else
    showBlockedCard({
      title: t('openInMail'),
      why: t('mailTooLong'),
      alternatives: [{ label: t('downloadTxt'), run: saveInstead }],
    });
}
