import { html, nothing } from 'lit-html';
import { busy, busyButton } from '../shell/kit/busy';
import { cardSection } from '../shell/kit/card-section';
import { field, refuse, refuseAloud } from '../shell/kit/field';
import { t } from '../shell/kit/language';
import { deleteButton, emptyNote, listRow, rowButton, rowList } from '../shell/kit/rows';
import { toast } from '../shell/kit/toast';
import { toastUnkept } from '../shell/kit/toast-unkept';
import { accountMark } from '../store/account';
import { libraryAdd, libraryList } from '../store/file-library';
import { attachmentOf, type LibraryItem } from './attachments';
import { sendTicket } from './channel';
import { excessOf } from './support-message';
import { channelNote, fileDetails, tellOutcome } from './texts';
import { CATEGORIES, CATEGORY_TEXTS } from './ticket-record';
import { createTicket } from './tickets';
import { backToList, isWriting, type NewTicket, newTicket, redrawRoom, showDetail, typedLeavesWith } from './view';

const creating = busy(redrawRoom);

/** The form of a new ticket. Each opening has a form of its own, with its own files. */
export function newTicketForm() {
  const form = newTicket;
  const running = creating.isRunning(form);
  return html`
    ${channelNote()}
    ${cardSection(
      { title: 'supNewTicket' },
      html`<form id="supportForm" class="form" novalidate @input=${noteField} @submit=${submit}>
        <fieldset class="stack" ?disabled=${running}>
          ${field({
            id: 'supCategory',
            name: 'category',
            label: t('supCategory'),
            options: CATEGORIES.map((value) => ({ value, label: t(CATEGORY_TEXTS[value]) })),
            shown: form.category,
          })}
          ${field({ id: 'supTitle', name: 'title', label: t('supTitle'), placeholder: t('supTitlePh'), shown: form.title })}
          ${field({
            id: 'supBody',
            name: 'body',
            label: t('supBody'),
            type: 'long',
            placeholder: t('supBodyPh'),
            shown: form.body,
          })}
          <p class="meta">${t('supAttachNote')}</p>
          ${pendingFiles(form)}
          <div class="buttons start">
            <button type="button" class="btn" @click=${pick}>${t('supAttachFile')}</button>
            <button type="button" class="btn" @click=${() => chooseFromLibrary(form)}>${t('supAttachFromLibrary')}</button>
          </div>
          <input id="supFiles" type="file" multiple hidden @change=${(event: Event) => addPicked(event, form)}>
          ${form.library ? libraryBox(form, form.library) : nothing}
          ${busyButton(creating, {
            id: 'supCreateSend',
            label: t('supCreateSend'),
            busyLabel: t('foundrySending'),
            key: form,
          })}
        </fieldset>
        <button type="button" class="btn wide" @click=${backToList}>${t('back')}</button>
      </form>`,
    )}`;
}

function pendingFiles(form: NewTicket) {
  if (form.attachments.length === 0) return emptyNote(t('supNoAttach'));
  return html`<div id="supPending">${rowList(form.attachments, (file) =>
    listRow({
      title: file.name,
      details: fileDetails(file),
      controls: deleteButton(file.name, () => {
        form.attachments = form.attachments.filter((other) => other !== file);
        redrawRoom();
      }),
    }),
  )}</div>`;
}

function libraryBox(form: NewTicket, files: LibraryItem[]) {
  if (files.length === 0) return emptyNote(t('supLibraryEmpty'));
  return html`<div id="supLibrary">${rowList(files, (file) =>
    listRow({
      title: file.name ?? '',
      details: fileDetails({ size: file.size ?? 0, type: '' }),
      controls: rowButton(t('supAttach'), () => add(form, [file]), { of: file.name ?? '' }),
    }),
  )}</div>`;
}

function noteField({ target }: Event): void {
  const { name, value } = target as HTMLInputElement;
  if (name === 'title' || name === 'body') newTicket[name] = value;
  if (name === 'category') newTicket.category = CATEGORIES.find((category) => category === value) ?? 'other';
}

function pick(): void {
  document.getElementById('supFiles')?.click();
}

function addPicked({ target }: Event, form: NewTicket): void {
  const picker = target as HTMLInputElement;
  const files = [...(picker.files ?? [])];
  // So that the same file can be picked again.
  picker.value = '';
  if (files.length === 0) return;
  const storing = Promise.all(files.map(libraryAdd)).then(
    (stored) => {
      add(form, stored);
      return true;
    },
    () => {
      toastUnkept('supAttachFailed');
      return false;
    },
  );
  form.storing.add(storing);
  void storing.finally(() => form.storing.delete(storing));
}

function add(form: NewTicket, files: LibraryItem[]): void {
  form.attachments = [...form.attachments, ...files.map(attachmentOf)];
  if (form !== newTicket) return;
  redrawRoom();
  toast(t('supAttachAdded'));
}

async function chooseFromLibrary(form: NewTicket): Promise<void> {
  form.library = await libraryList().catch(() => []);
  redrawRoom();
}

function submit(event: SubmitEvent): void {
  event.preventDefault();
  const form = newTicket;
  const { title, body } = form;
  if (!title.trim() || !body.trim()) {
    toast(t('supRequired'));
    refuse(title.trim() ? 'supBody' : 'supTitle', 'required', redrawRoom);
    return;
  }
  const excess = excessOf(form);
  const wrong = excess.title ?? excess.body;
  if (wrong) {
    refuseAloud(excess.title ? 'supTitle' : 'supBody', wrong, redrawRoom);
    return;
  }
  void creating
    .run(() => createAndSend(form), form)
    .then(() => {
      // While the form rested it could not keep the focus.
      if (document.activeElement === document.body) document.getElementById('supCreateSend')?.focus();
    });
}

async function createAndSend(form: NewTicket): Promise<void> {
  const sameAccount = accountMark();
  form.isSent = true;
  const id = await create(form);
  form.isSent = id !== undefined;
  typedLeavesWith();
  if (!id || !sameAccount()) return;
  const result = await sendTicket(id);
  if (!sameAccount()) return;
  tellOutcome(result, true);
  // Who has begun to write something else goes on with that.
  if (!isWriting()) showDetail(id);
}

/** Stores the ticket once its files are whole, and gives its id; or says why it can't. */
async function create(form: NewTicket): Promise<string | undefined> {
  const sameAccount = accountMark();
  const filesAreWhole = (await Promise.all(form.storing)).every(Boolean);
  if (!filesAreWhole || !sameAccount()) return undefined;
  const created = createTicket(form);
  if (created.ok) return created.ticket.id;
  toast(t('saveLocalFailed'));
  return undefined;
}
