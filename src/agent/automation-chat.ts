import { renderChat } from '../chat/conversation-view';
import { deviceCommands } from '../chat/device-commands';
import { t } from '../shell/kit/language';
import type { TextKey } from '../shell/strings';
import { accountMark } from '../store/account';
import { appendMessage } from '../store/conversations';
import { save } from '../store/persistence';
import { isText } from '../util/text';
import { type CommandError, parseAutomationCommand } from './automation-command';
import { automationCreatedText } from './automation-texts';
import { addAutomation } from './automations';

const REPLIES: Record<CommandError, TextKey> = {
  usage: 'automationUsage',
  'bad-time': 'automationBadTime',
  'unknown-action': 'automationUnknownAction',
  'note-required': 'automationNoteRequired',
  'once-usage': 'automationOnceDateRequired',
  'once-bad-date': 'automationOnceDateRequired',
  'once-past': 'automationOncePast',
};

deviceCommands.automation = ({ text }, conversation) => {
  const asked = parseAutomationCommand(text);
  if (!asked) return false;
  if ('error' in asked) {
    appendMessage(conversation, 'bexaro', t(REPLIES[asked.error]));
    return true;
  }
  const sameAccount = accountMark();
  void addAutomation(asked).then((made) => {
    appendMessage(conversation, 'bexaro', isText(made) ? t(made) : automationCreatedText(made));
    save();
    if (sameAccount()) renderChat();
  });
  return true;
};
