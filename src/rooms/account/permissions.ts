/*
 * Lists in words what the shown role may do, or a note for guests when no words are left.
 */
import { html } from 'lit-html';
import { t } from '../../shell/kit/language';
import { listRow, rowList } from '../../shell/kit/rows';
import type { TextKey } from '../../shell/strings';
import { shownRole, userPermissions } from '../../store/roles';

const PERM_LABELS: Record<string, TextKey> = {
  openAdminPanel: 'permAdminOnly',
  previewAsUser: 'permAdminOnly',
  viewAuditLog: 'permAdminOnly',
  useChat: 'permChat',
  manageOwnData: 'permOwnData',
  exportOwnData: 'permExport',
};

/** What the user's role allows. */
export function permissionsCard() {
  // Actions can share a label, and the set keeps it once, at its first place: `openAdminPanel`,
  // `previewAsUser` and `useChat` give two rows. An action without a label puts `undefined` into
  // the set, which the next line takes out.
  const labels = new Set(userPermissions(shownRole()).map((action) => PERM_LABELS[action]));
  const rows = [...labels].filter((label) => label !== undefined);
  return html`<section class="card" id="permissionsCard">
    <h2 class="room-sec">${t('userPermsTitle')}</h2>
    ${rows.length > 0 ? rowList(rows, (label) => listRow({ title: t(label) })) : html`<p class="meta">${t('accountGuestNote')}</p>`}
  </section>`;
}
