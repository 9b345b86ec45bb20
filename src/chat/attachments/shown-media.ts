import { currentScreen, redrawScreen } from '../../shell/screens';
import { onAccountChange } from '../../store/account';
import type { MessageAttachmentRef } from '../../store/app-state';
import { afterFrame } from '../../util/async';
import { attachBlobUrl, localBlobUrlFor, serverBlobUrlFor } from './file-addresses';

/** How far a picture or a video of the conversation has come. */
interface ShownMedia {
  /** Empty while the bytes are on their way. */
  address: string;
  /** The device has no copy that can be shown, so the platform was asked for its own. */
  triedPlatform: boolean;
  failed: boolean;
}

let media = new WeakMap<MessageAttachmentRef, ShownMedia>();
let redraws = false;

/** What an attachment shows now. The first drawing starts the reading, and the screen is drawn again when that has ended. */
export function shownMedia(attach: MessageAttachmentRef): ShownMedia {
  const known = media.get(attach);
  if (known) return known;
  const shown = { address: attachBlobUrl(attach.libraryId), triedPlatform: false, failed: false };
  media.set(attach, shown);
  if (!shown.address) void readDeviceCopy(attach, shown);
  return shown;
}

/** What was found can't be shown: a broken file, or an address that is gone. */
export function onMediaFailure(attach: MessageAttachmentRef): void {
  void readPlatformCopy(attach, shownMedia(attach));
}

async function readDeviceCopy(attach: MessageAttachmentRef, shown: ShownMedia): Promise<void> {
  shown.address = await localBlobUrlFor(attach.libraryId);
  if (shown.address) redrawSoon();
  else await readPlatformCopy(attach, shown);
}

async function readPlatformCopy({ serverFile }: MessageAttachmentRef, shown: ShownMedia): Promise<void> {
  const isFirst = !shown.triedPlatform;
  Object.assign(shown, { address: '', triedPlatform: true });
  redrawSoon();
  if (isFirst) shown.address = await serverBlobUrlFor(serverFile);
  shown.failed = !shown.address;
  redrawSoon();
}

/** Many pictures may come at once. */
function redrawSoon(): void {
  if (redraws) return;
  redraws = true;
  afterFrame(() => {
    redraws = false;
    if (currentScreen === 'home') redrawScreen();
  });
}

onAccountChange(() => {
  media = new WeakMap();
});
