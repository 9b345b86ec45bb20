import { renderChat } from '../chat/conversation-view';
import { deviceCommands } from '../chat/device-commands';
import { tooLong } from '../shell/kit/field';
import { t, type Wording, worded } from '../shell/kit/language';
import type { TextKey } from '../shell/strings';
import { accountMark } from '../store/account';
import { appendMessage } from '../store/conversations';
import { save } from '../store/persistence';
import { NOTE_LENGTH } from '../store/stored/automations';
import { isText } from '../util/text';
import { type CommandRefusal, parseAutomationCommand } from './automation-command';
import { automationCreatedText, automationHourText, eitherHalf } from './automation-texts';
import { addAutomation } from './automations';

const REPLIES: Record<Extract<CommandRefusal, { error: string }>['error'], TextKey> = {
  usage: 'automationUsage',
  'bad-time': 'automationBadTime',
  'second-time': 'automationOneTime',
  'unknown-action': 'automationUnknownAction',
  'note-required': 'automationNoteRequired',
  'other-days': 'automationEveryDayOnly',
  'once-usage': 'automationOnceDateRequired',
  'once-bad-date': 'automationOnceDateRequired',
  'once-past': 'automationOncePast',
};

deviceCommands.automation = (message, conversation) => {
  const refuse = (wrong: Wording) => {
    appendMessage(conversation, 'bexaro', worded(wrong));
    return true;
  };
  const asked = parseAutomationCommand(message.text);
  if (!asked) return false;
  if ('error' in asked) return refuse(REPLIES[asked.error]);
  if ('doubt' in asked) return refuse(() => t('automationWhichHalf', eitherHalf(asked.doubt)));
  // Of a dose, half is worse than none.
  const excess = tooLong(asked.note, NOTE_LENGTH);
  if (excess) return refuse(excess);
  const sameAccount = accountMark();
  // The assistant seems to write until the account has answered.
  message.underWay = true;
  void addAutomation(asked).then((made) => {
    message.underWay = undefined;
    appendMessage(
      conversation,
      'bexaro',
      isText(made) ? t(made) : `${automationCreatedText(made)} ${automationHourText(made)}`,
    );
    save();
    if (sameAccount()) renderChat();
  });
  return true;
};
