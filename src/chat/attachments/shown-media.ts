import { currentScreen, redrawScreen } from '../../shell/screens';
import { onAccountChange } from '../../store/account';
import type { MessageAttachmentRef } from '../../store/app-state';
import { afterFrame } from '../../util/async';
import { fetchInView } from './fetch-in-view';
import { attachBlobUrl, localBlobUrlFor } from './file-addresses';

/** How far a picture or a video of the conversation has come. */
interface ShownMedia {
  /** Empty while the bytes are on their way. */
  address: string;
  /** The device has no copy that can be shown, so the platform's own counts. */
  isElsewhere: boolean;
  failed: boolean;
}

let media = new WeakMap<MessageAttachmentRef, ShownMedia>();
let redraws = false;

/** What an attachment shows now. The first drawing starts the reading, and the screen is drawn again when that has ended. */
export function shownMedia(attach: MessageAttachmentRef): ShownMedia {
  const known = media.get(attach);
  if (known) return known;
  const address = attachBlobUrl(attach.libraryId);
  const shown = { address, isElsewhere: !attach.libraryId, failed: false };
  media.set(attach, shown);
  if (!address && attach.libraryId) void readDeviceCopy(attach, shown);
  return shown;
}

/** What was found can't be shown: a broken file, or an address that is gone. */
export function onMediaFailure(attach: MessageAttachmentRef): void {
  leaveToPlatform(attach, shownMedia(attach));
}

async function readDeviceCopy(attach: MessageAttachmentRef, shown: ShownMedia): Promise<void> {
  const address = await localBlobUrlFor(attach.libraryId);
  if (address) await measured(address);
  shown.address = address;
  if (address) redrawSoon();
  else leaveToPlatform(attach, shown);
}

function leaveToPlatform({ serverFile }: MessageAttachmentRef, shown: ShownMedia): void {
  Object.assign(shown, { address: '', isElsewhere: true, failed: shown.isElsewhere || !serverFile });
  redrawSoon();
}

/** For the element that stands for a picture of the platform's until that is there. */
export function pictureInView(attach: MessageAttachmentRef) {
  const shown = shownMedia(attach);
  return fetchInView(attach.serverFile, async (address) => {
    if (address) await measured(address);
    Object.assign(shown, { address, failed: !address });
    redrawSoon();
  });
}

/** A picture whose size is still unknown takes no room, and what is read below it would jump up and down again. */
function measured(address: string): Promise<unknown> {
  const picture = new Image();
  return new Promise((done) => Object.assign(picture, { onload: done, onerror: done, src: address }));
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
