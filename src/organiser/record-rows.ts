import { html } from 'lit-html';
import { arrangedRows, isOlder } from '../shell/kit/arranged-rows';
import type { Left } from '../shell/kit/arrangement';
import { foldedRows } from '../shell/kit/folded-rows';
import { t } from '../shell/kit/language';
import { emptyList, type KeptList } from '../shell/kit/remote-view';
import type { TextKey } from '../shell/strings';
import { renderDockPanel } from './dock';

/** The newest records of a list, or a note that there are none. */
export function recordRows<Entry extends { id: string }>(
  list: KeptList,
  empty: TextKey,
  row: (record: Entry, left?: Left) => unknown,
) {
  const { view, mayLeave } = arrangedRows<Entry>(renderDockPanel, { isOver: isOlder, isRead: list.isKnown });
  const draw = (records: Entry[]) => view(records, row, emptyList(list, t(empty)));
  return Object.assign(draw, { mayLeave });
}

/** What hangs on a record, below its row: the first few, and the others when they are asked for. */
export function partRows<Part>(shown: number, row: (part: Part) => unknown) {
  const folded = foldedRows(renderDockPanel);
  return (parts: Part[], id: string, title: string) =>
    folded(parts.slice(0, shown), parts.slice(shown), (some) => some.map(row), { id, title });
}

/** The button at the end of a tab. */
export function addButton(label: TextKey, openForm: () => void) {
  return html`<button type="button" class="btn main wide" @click=${openForm}>${t(label)}</button>`;
}
