import { saveText } from '../shell/downloads';
import { closeDrawer, isDrawerOpen } from '../shell/drawer-panel';
import { closeTopDialog } from '../shell/kit/dialog';
import { t } from '../shell/kit/language';
import { openAddress, platformAddress } from '../shell/open-address';
import { openRoom } from '../shell/rooms';
import { type ScreenName, showScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import type { Conversation } from '../store/app-state';
import { appendMessage } from '../store/conversations';
import { guarded } from '../util/guard';
import { foreignHost } from '../util/platform-origin';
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

/** As many as a message shows of anything else that a reply brings. */
const MOST_ADDRESSES = 8;

/**
 * The pages of other sites that a reply wants to open. They wait for a tap: an address can carry away what the assistant
 * knows, and a letter that it has read may have talked it into that.
 */
export function foreignAddresses({ actions }: AnyRecord): string[] {
  const addresses = recordsOf(actions).map(addressToOpen);
  const foreign = addresses.filter((address) => address !== undefined && foreignHost(address));
  return [...new Set(foreign as string[])].slice(0, MOST_ADDRESSES);
}

/** Carries out what the platform asks of the device. What can't be done leaves a plain line in the conversation. */
export function applyChatActions(conversation: Conversation | null, full: AnyRecord): void {
  const failures = new Set<TextKey>();
  let opened = false;
  for (const action of recordsOf(full.actions)) {
    const address = addressToOpen(action);
    if (address && foreignHost(address)) continue;
    // A reply opens one page by itself. The rest of it counts whatever becomes of one action.
    const failure = address && opened ? 'chatActionWebOnly' : guarded(() => carryOut(action, full));
    opened ||= address !== undefined;
    if (failure) failures.add(failure);
  }
  for (const failure of failures) if (conversation) appendMessage(conversation, 'sys', t(failure));
}

function addressToOpen({ type, url }: AnyRecord): string | undefined {
  return type === 'open' ? platformAddress(url) : undefined;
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
