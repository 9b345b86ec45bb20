/*
 * Builds the attachment menu on demand and removes it when it is done with. Whether it is open,
 * and whether it asks for a link, is read from the page itself and not kept in variables. Choosing
 * a file entry closes the menu and opens a picker, whose result is passed on to the chat; the link
 * entry unfolds a form inside the menu instead. One closing function serves the toggle, clicks
 * outside and the layer list, and also removes the click listener.
 */
import { html, nothing, render } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { layers } from '../../shell/back-button';
import { tooLong } from '../../shell/kit/field';
import { type IconName, icon } from '../../shell/kit/icon';
import { t, worded } from '../../shell/kit/language';
import { leftTyped } from '../../shell/kit/left-typed';
import { byId } from '../../shell/kit/page';
import { toast } from '../../shell/kit/toast';
import { onRedraw } from '../../shell/redraw';
import type { TextKey } from '../../shell/strings';
import { webAddress } from '../../util/address';
import { withoutUnseen } from '../../util/text';
import { addAttachmentToChat, addLinkToChat } from './add-attachment';

const LINK_LENGTH = 2048;

const entries: [label: TextKey, look: IconName, choose: () => void][] = [
  ['attachCamera', 'camera', () => leaveFor(() => byId('cameraInput').click())],
  ['attachPhotos', 'photos', () => leaveFor(() => pickFile('image/*'))],
  ['attachVideos', 'video', () => leaveFor(() => pickFile('video/*'))],
  ['attachFiles', 'files', () => leaveFor(() => pickFile('*/*'))],
  ['attachLink', 'link', () => openAttachLinkForm(document.getElementById('attachMenu'))],
];

/** Offers what can be attached, or takes the offer back. */
export function openAttachMenu(): void {
  // A menu that was open has just been closed by this call, which makes the function a toggle.
  if (closeAttachMenu()) return;
  const menu = document.createElement('div');
  menu.id = 'attachMenu';
  draw(menu, false);
  byId('attachPreview').after(menu);
  menu.querySelector('button')?.focus({ preventScroll: true });
  // Listening in the capture phase notices outside clicks even where a handler further down stops
  // them. The click that opens the menu has already passed the document by then.
  document.addEventListener('click', closeOutside, true);
}

/** Asks for a web address below the entries, or takes the question back. */
export function openAttachLinkForm(menu: HTMLElement | null): void {
  if (!menu) return;
  // With the form showing this is false, and the redraw leaves the form out.
  const opens = !document.getElementById('attachLinkForm');
  draw(menu, opens);
  if (opens) byId('attachLinkInput').focus();
}

/** False when it was not open. */
export function closeAttachMenu(): boolean {
  const menu = document.getElementById('attachMenu');
  // Has to come before the removal: taking a focused element off the page loses the focus, and the
  // check would then find nothing.
  if (menu?.contains(document.activeElement)) byId('attachBtn').focus({ preventScroll: true });
  menu?.remove();
  // The capture flag must match the one used when adding, or the listener stays.
  document.removeEventListener('click', closeOutside, true);
  return menu !== null;
}

export function pickFile(accept: string): void {
  const input = byId('attachInput') as HTMLInputElement;
  input.accept = accept;
  input.click();
}

/** A file was chosen, or a photo taken. Emptied, the field reports the same file again. */
export function onFileChosen({ currentTarget }: Event): void {
  const input = currentTarget as HTMLInputElement;
  const file = input.files?.[0];
  // The file is taken out first, since clearing the value empties the list of files too.
  input.value = '';
  if (file) void addAttachmentToChat(file);
}

function draw(menu: HTMLElement, asksForLink: boolean): void {
  render(
    html`
      <div role="menu" aria-label=${t('attachMenuTitle')}>
        ${entries.map(
          ([label, look, choose]) =>
            html`<button role="menuitem" data-attach-kind=${label} @click=${choose}>${icon(look)}${t(label)}</button>`,
        )}
      </div>
      ${asksForLink ? linkForm() : nothing}`,
    menu,
  );
}

/** The address that somebody writes. */
const written = leftTyped('attachLink');

function linkForm() {
  const attach = (event: Event) => {
    event.preventDefault();
    const input = byId('attachLinkInput') as HTMLInputElement;
    const address = withoutUnseen(input.value);
    // The length is checked only for text that passes as a web address; anything else gets the
    // "invalid" message. An empty result means the address can be attached.
    const wrong = webAddress(address, '') ? tooLong(address, LINK_LENGTH) : 'attachLinkInvalid';
    if (!wrong) {
      // The draft is dropped only on success or by the cancel button. After a wrong address the
      // form stays open with its text, ready to be corrected.
      written.drop();
      leaveFor(() => addLinkToChat(address));
      return;
    }
    toast(worded(wrong));
    input.focus();
  };
  return html`<form id="attachLinkForm" class="form" novalidate @submit=${attach} @input=${written.note} ${ref(written.hold)}>
    <input id="attachLinkInput" name="address" type="url" dir="ltr" placeholder=${t('attachLinkPh')}
      aria-label=${t('attachLink')}>
    <div class="buttons">
      <button id="attachLinkCancelBtn" type="button" class="btn bare" @click=${() => leaveFor(written.drop)}>${t('cancel')}</button>
      <button id="attachLinkSubmitBtn" class="btn main">${t('attachLinkBtn')}</button>
    </div>
  </form>`;
}

function leaveFor(next: () => void): void {
  // Closing comes first because it may move the focus to the attach button; what follows can then
  // open a picker or add the link with the menu gone.
  closeAttachMenu();
  next();
}

function closeOutside({ target }: Event): void {
  // The attach button is left out because this runs before its own handler: one that calls
  // openAttachMenu would find the menu gone and open it again.
  if (!(target as Element).closest('#attachMenu, #attachBtn')) closeAttachMenu();
}

layers.attachMenu = closeAttachMenu;
onRedraw(() => {
  const menu = document.getElementById('attachMenu');
  // An open form is asked for again, so a redraw changes the texts without folding it away.
  if (menu) draw(menu, menu.querySelector('form') !== null);
});
