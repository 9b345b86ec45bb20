/*
 * Lists what this device remembers and takes new texts through a form. Adding and deleting both
 * change the local state first and then meet in `settle`, which says so, redraws and, for a
 * signed-in user, starts a sync without waiting for it. So the list answers at once, with or
 * without a connection. The switch below the form decides whether a new text may leave the device.
 */
import { html } from 'lit-html';
import { syncQuietly } from '../../../chat/quiet-sync';
import { arrangedRows, isOlder } from '../../../shell/kit/arranged-rows';
import type { Left } from '../../../shell/kit/arrangement';
import { refuseAloud } from '../../../shell/kit/field';
import { t } from '../../../shell/kit/language';
import { deleteButton, emptyNote, listRow } from '../../../shell/kit/rows';
import { settingToggle } from '../../../shell/kit/setting-row';
import { toastSaved } from '../../../shell/kit/toast';
import { redrawScreen } from '../../../shell/screens';
import type { TextKey } from '../../../shell/strings';
import type { MemoryItem } from '../../../store/app-state';
import { state } from '../../../store/live-state';
import { ownRecords } from '../../../store/owner';
import { isGuest } from '../../../store/roles';
import { MEMORY_TEXT_LENGTH } from '../../../store/sync/sync-kinds';
import { addMemoryItem, deleteRecord } from '../../../store/tasks-and-memory';
import { displayMoment } from '../../../util/time';
import { unlimitedText } from '../unlimited-text';

const text = unlimitedText({
  id: 'memoryText',
  label: 'addMemory',
  placeholder: 'memoryPh',
  type: 'text',
  // A function, because the role can change while the module stays loaded; a plain value would
  // keep the hint of the first moment.
  hint: () => (isGuest() ? 'keptForSignIn' : undefined),
  sentLength: MEMORY_TEXT_LENGTH,
  cutNote: 'memoryCut',
});

/** The list grows daily, and the form below it stays near. */
const rows = arrangedRows<MemoryItem>(redrawScreen, { isOver: isOlder });

/** What this phone remembers of who uses it, with or without an account. */
export function deviceMemory() {
  const items = ownRecords(state.memory);
  return html`<h2>${t('memLocalTitle')}</h2>
    <div id="memoryList" role="group" aria-label=${t('memLocalTitle')}>${rows.view(items, itemRow, emptyNote(t('memoryEmpty')))}</div>
    <form class="card form" @submit=${add}>
      ${text.view(state.settings.rememberMe)}
      <button id="memoryAdd" class="btn main wide">${t('save')}</button>
    </form>
    ${settingToggle('rememberMe', 'rememberMeSub', redrawScreen)}`;
}

function itemRow(item: MemoryItem, left?: Left) {
  return listRow({
    title: item.text,
    details: displayMoment(item.createdAt),
    controls: deleteButton(item.text, () => forget(item)),
    left,
  });
}

/**
 * `preventDefault` keeps the browser from submitting the form and leaving the page. A text of
 * nothing but spaces is empty after `trim` and is refused at the field.
 */
function add(event: Event): void {
  event.preventDefault();
  const typed = text.text().trim();
  if (!typed) {
    refuseAloud('memoryText', 'required', redrawScreen);
    return;
  }
  // The switch counts at the moment of saving: turned off, it marks this one item with
  // `staysHere`, and items saved earlier keep what they had. The field is emptied after the text
  // has been stored.
  addMemoryItem(typed, state.settings.rememberMe ? {} : { staysHere: true });
  text.forget();
  settle('memoryAdded');
}

function forget(item: MemoryItem): void {
  // Said before the record goes and before `settle` redraws, so that the rows know of the deletion
  // when they are next drawn without the item.
  rows.mayLeave(item, 'deleted');
  deleteRecord('memory', item);
  settle('memoryDeleted');
}

/**
 * Toast and redraw come first because the change is already made. A guest has no account to sync
 * with, so nothing is sent.
 */
function settle(said: TextKey): void {
  toastSaved(said);
  redrawScreen();
  if (!isGuest()) void syncQuietly();
}
