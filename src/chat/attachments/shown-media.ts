import { onPlatformBack } from '../../shell/kit/platform-back';
import { cameOf, triedAgain } from '../../shell/kit/tried-again';
import { currentScreen, redrawScreen } from '../../shell/screens';
import { onAccountChange } from '../../store/account';
import type { MessageAttachmentRef } from '../../store/app-state';
import { afterFrame } from '../../util/async';
import { attachBlobUrl, fetchServerBlob, localBlobUrlFor } from './file-addresses';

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
  shown.address = await localBlobUrlFor(attach.libraryId);
  if (shown.address) redrawSoon();
  else leaveToPlatform(attach, shown);
}

function leaveToPlatform({ serverFile }: MessageAttachmentRef, shown: ShownMedia): void {
  Object.assign(shown, { address: '', isElsewhere: true, failed: shown.isElsewhere || !serverFile });
  redrawSoon();
}

/** The pictures in view that only the platform has, by the elements that stand for them. */
const wanted = new Map<Element, MessageAttachmentRef>();
const places = new WeakMap<Element, MessageAttachmentRef>();
let fetching = false;
const settle = triedAgain(fetchWanted);
onPlatformBack(fetchWanted);

const inView = new IntersectionObserver(
  (entries) => {
    for (const { target, isIntersecting } of entries) {
      const attach = isIntersecting && places.get(target);
      if (attach) wanted.set(target, attach);
      else wanted.delete(target);
    }
    void fetchWanted();
  },
  { rootMargin: '100px' },
);

/** Has a picture fetched once this element, which stands for it until then, comes into view. */
export function fetchInView(attach: MessageAttachmentRef) {
  return (place?: Element) => {
    if (!place) return;
    places.set(place, attach);
    inView.observe(place);
  };
}

/**
 * One after the other: side by side, all of them would come late over a weak network. The lowest comes first, as whoever
 * follows the conversation looks there, and it pushes those above out of view.
 */
async function fetchWanted(): Promise<void> {
  if (fetching) return;
  fetching = true;
  while (wanted.size) {
    const [place, attach] = [...wanted].reduce((one, other) => (isBelow(one[0], other[0]) ? other : one));
    const shown = shownMedia(attach);
    try {
      shown.address ||= await fetchServerBlob(attach.serverFile);
      shown.failed = !shown.address;
      settle(true);
    } catch (error) {
      const came = cameOf(error);
      settle(came);
      if (came === false) break;
      shown.failed = true;
    }
    inView.unobserve(place);
    wanted.delete(place);
    redrawSoon();
  }
  fetching = false;
}

function isBelow(place: Element, other: Element): boolean {
  return (place.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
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
  wanted.clear();
});
