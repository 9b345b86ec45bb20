import { saveText } from '../shell/downloads';
import { closeDrawer, isDrawerOpen } from '../shell/drawer-panel';
import { closeTopDialog } from '../shell/kit/dialog';
import { t } from '../shell/kit/language';
import { openAddress } from '../shell/open-address';
import { openRoom } from '../shell/rooms';
import { type ScreenName, showScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import type { Conversation } from '../store/app-state';
import { appendMessage } from '../store/conversations';
import { guarded } from '../util/guard';
import { type AnyRecord, recordsOf } from '../util/record';
import { isFilled } from '../util/text';

/** The screens and rooms to which a reply can lead; the platform's other sections exist on the web only. */
const destinations = new Map<unknown, () => void>([
  ['assistant', toScreen('home')],
  ['settings', toScreen('settings')],
  ['approvals', toScreen('approvals')],
  ['memory', () => openRoom('memory')],
  ['skills', () => openRoom('workshop')],
  ['summary', () => openRoom('summary')],
  ['guide', () => openRoom('guide')],
  ['automations', () => openRoom('automations')],
]);

/** Carries out what the platform asks of the device. What can't be done leaves a plain line in the conversation. */
export function applyChatActions(conversation: Conversation | null, full: AnyRecord): void {
  let addresses = 0;
  for (const action of recordsOf(full.actions)) {
    if (action.type === 'open') addresses++;
    // A reply opens one address, and one line tells of all the others.
    if (action.type === 'open' && addresses > 2) continue;
    const isSecond = action.type === 'open' && addresses === 2;
    // The rest of the reply counts whatever becomes of one action.
    const failure = isSecond ? 'chatActionWebOnly' : guarded(() => carryOut(action, full));
    if (failure && conversation) appendMessage(conversation, 'sys', t(failure));
  }
}

/** Gives the text to show when nothing happened. */
function carryOut({ type, route, url }: AnyRecord, { download }: AnyRecord): TextKey | undefined {
  switch (type) {
    case 'navigate': {
      if (!route) return undefined;
      const open = destinations.get(route);
      open?.();
      return open ? undefined : 'chatActionWebOnly';
    }
    case 'open':
      return !url || openAddress(url) ? undefined : 'chatActionWebOnly';
    case 'close-modal':
      if (isDrawerOpen()) closeDrawer();
      else if (!closeTopDialog()) return 'chatActionNothingToClose';
      return undefined;
    case 'export':
      return isFilled(download) && saveText('script.md', download) ? undefined : 'chatActionExportFailed';
    default:
      return undefined;
  }
}

function toScreen(name: ScreenName): () => void {
  return () => showScreen(name);
}
