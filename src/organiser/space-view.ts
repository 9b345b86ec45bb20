/*
 * Draws the list of pinned things, each with a button to open and one to unpin it, and supplies
 * the pin button for other views. A guest gets a note and the local rows at once; for others the
 * rows stand inside the view of the account's answer. Rows and running unpins share the key of
 * kind and id, so a redraw finds the busy state of the same thing again.
 */
import { html } from 'lit-html';
import { openAttachment } from '../chat/attachments/save-attachment';
import { arrangedRows } from '../shell/kit/arranged-rows';
import type { Left } from '../shell/kit/arrangement';
import { busy } from '../shell/kit/busy';
import { t } from '../shell/kit/language';
import { answerView } from '../shell/kit/remote-view';
import { emptyNote, listRow, rowButton } from '../shell/kit/rows';
import { toast } from '../shell/kit/toast';
import type { SpacePin } from '../store/app-state';
import { libraryGet } from '../store/file-library';
import { isGuest } from '../store/roles';
import { accountPins, allPins, spacePinKey, toggleSpacePin, unpinSpacePin } from './space-pins';

/** How each kind of pinned thing opens. Notebooks are opened by their owner, who fills it in. */
export const pinOpeners: Partial<Record<SpacePin['kind'], (refId: string) => unknown>> = {
  file: (refId) => openAttachment('', refId),
  localfile: openLocalFile,
};

const unpinning = busy(accountPins.redraw);
const rows = arrangedRows<SpacePin>(accountPins.redraw, { keyOf: ({ kind, refId }) => spacePinKey(kind, refId) });

/** The pinned things of the account and of this device. */
export function spaceView(): unknown {
  if (isGuest()) return [html`<p class="note">${t('spaceGuest')}</p>`, pinRows()];
  // Drawing happens often; without this check each redraw would ask the account again.
  if (accountPins.isNew) void accountPins.load();
  return answerView(accountPins, { failed: 'spaceLoadFailed' }, pinRows);
}

function pinRows() {
  return rows.view(allPins(), pinRow, emptyNote(t('spaceEmpty')));
}

/** The button that pins a thing, or takes the pin back. */
export function pinButton(kind: SpacePin['kind'], refId: unknown, title: string, isPinned: boolean) {
  return rowButton(t(isPinned ? 'spaceUnpin' : 'spacePin'), () => toggleSpacePin(kind, refId, title), {
    of: title,
  });
}

function pinRow(pin: SpacePin, left?: Left) {
  const { kind, refId, title } = pin;
  // A pin without a title is shown by its id.
  const of = title || refId;
  const key = spacePinKey(kind, refId);
  const running = unpinning.isRunning(key);
  const unpin = () => {
    // Said before the unpin, which takes the local pin out and redraws before its first wait.
    rows.mayLeave(pin, 'moved');
    return unpinning.run(() => unpinSpacePin(pin), key);
  };
  return listRow({
    title: of,
    details: t(kind === 'notebook' ? 'spaceKindNotebook' : 'spaceKindFile'),
    controls: [
      rowButton(t('openFile'), () => pinOpeners[kind]?.(refId), { of }),
      rowButton(t('spaceUnpin'), unpin, { running, of }),
    ],
    isLeaving: running,
    left,
  });
}

async function openLocalFile(id: string): Promise<void> {
  // A failed read becomes `undefined` and ends silently; just a `null` from the library brings the
  // message that the file is unavailable.
  const file = await libraryGet(id).catch(() => undefined);
  if (file) await openAttachment(id, '');
  else if (file === null) toast(t('spaceUnavailable'));
}
