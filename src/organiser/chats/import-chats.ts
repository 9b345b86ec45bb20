/*
 * Draws the import button with its hidden file field, and brings the conversations of the picked
 * JSON file into the store. The button passes its click on to the field, whose change event starts
 * the import.
 */
import { html } from 'lit-html';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { toast } from '../../shell/kit/toast';
import { accountMark } from '../../store/account';
import { importConversations } from '../../store/conversation-import';
import { finish } from './finish';

export function importButton() {
  return html`
    <button class="btn" id="importChatsBtn" @click=${() => byId('chatImportInput').click()}>${t('importChats')}</button>
    <input id="chatImportInput" type="file" accept=".json,application/json" hidden @change=${importPicked}>`;
}

async function importPicked({ target }: Event): Promise<void> {
  const picker = target as HTMLInputElement;
  const [file] = picker.files ?? [];
  // Cleared once the file is in hand, since picking the same file again would otherwise raise no
  // change event.
  picker.value = '';
  if (!file) return;
  // Reading takes time, and the account may change meanwhile; the conversations must not land in
  // another one, so the import is then dropped.
  const sameAccount = accountMark();
  // A file that cannot be read goes on as empty text, so the import decides the outcome in that
  // case too.
  const text = await file.text().catch(() => '');
  if (!sameAccount()) return;
  const { imported, error } = importConversations(text);
  toast(error ? t('importFailed') : `${t('importDone')} (${imported})`);
  finish();
}
