import { html, nothing } from 'lit-html';
import { type Dialog, openDialog } from './dialog';
import { type IconName, icon } from './icon';
import { t } from './language';
import { mixedText } from './mixed-text';
import { rowList } from './rows';

export interface MenuRow {
  label: string;
  icon?: IconName;
  run: () => unknown;
}

/** A dialog of things to do or to choose from. */
export function openMenu(title: string, rows: MenuRow[], note?: string): void {
  openDialog({
    title,
    content: (dialog) => html`
      ${note ? html`<p class="meta">${note}</p>` : nothing}${menuRows(rows, dialog)}
      <div class="buttons"><button class="btn bare" @click=${dialog.close}>${t('close')}</button></div>`,
  });
}

/** A tap closes the dialog first: what follows may open another one. */
export function menuRows(rows: MenuRow[], dialog: Dialog) {
  return rowList(
    rows,
    ({ label, icon: name, run }) =>
      html`<button class="row" @click=${() => {
        dialog.close();
        run();
      }}>${name ? icon(name) : nothing}<span class="grow">${mixedText(label)}</span></button>`,
  );
}
