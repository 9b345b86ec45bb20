import { html, nothing, type TemplateResult } from 'lit-html';
import type { Review } from '../../../platform/endpoints/records';
import { arrangedRows } from '../../../shell/kit/arranged-rows';
import type { Left } from '../../../shell/kit/arrangement';
import { type EntryForm, entryForm } from '../../../shell/kit/entry-form';
import {
  type FormFields,
  looseAmount,
  meantField,
  needed,
  textField,
  type Values,
} from '../../../shell/kit/form-fields';
import { drawInPlace } from '../../../shell/kit/held-view';
import { t } from '../../../shell/kit/language';
import { newRowWatch } from '../../../shell/kit/new-row';
import { emptyList, type KeptList } from '../../../shell/kit/remote-view';
import { deleteButton, type ListRow, listRow, rowButton } from '../../../shell/kit/rows';
import { tellUnseen, toast } from '../../../shell/kit/toast';
import type { TextKey } from '../../../shell/strings';
import { accountMark } from '../../../store/account';
import { trvDateToIso } from './dates';
import { trvRefresh } from './lists';

/* What the room's cards are made of: a form, the records below it, and the word that a change was made. */

interface TravelForm<Fields extends FormFields> extends Omit<EntryForm<Fields>, 'save'> {
  add: (values: Values<Fields>) => void;
}

/** A form for a record that the device keeps first: it waits for no answer. */
export function travelForm<Fields extends FormFields>({ add, ...form }: TravelForm<Fields>) {
  const save = async (values: Values<Fields>) => {
    const showNewRow = newRowWatch();
    const tell = tellUnseen();
    add(values);
    showNewRow();
    tell(String(Object.values(values)[0]));
  };
  return entryForm({ ...form, save }, { texts: { failed: 'trvSaveFailed' }, redraw: trvRefresh });
}

/** A text without which nothing is saved. */
export function nameField(label: TextKey, maxLength: number) {
  return textField(label, { ...needed('trvSaveFailed'), maxLength });
}

/** A day as people write it, in the digits of either script; null when nothing is typed. */
export function dayField(label: TextKey, { required = false } = {}) {
  const day = (typed: string) => trvDateToIso(typed) ?? (typed || required ? undefined : null);
  return meantField(label, 'figures', day, { wrong: 'trvSaveFailed', wants: 'trvDayWanted' });
}

/** A total that may be left out. */
export const totalField = looseAmount('trvTotalPh');

interface TravelRows<Entry> {
  list: KeptList & { records(): Entry[]; remove(record: Entry): void };
  empty: TextKey;
  /** `name` is what a screen reader says beside "Delete". */
  row: (record: Entry) => ListRow & { name: string };
  /** Whether its day has passed. */
  isOver?: (record: Entry) => boolean;
  /** What follows the rows, and is not there without them. */
  below?: () => unknown;
  onRemoved?: () => unknown;
}

export function travelRows<Entry extends { id: string }>(rules: TravelRows<Entry>) {
  const { list, empty, row, isOver, below, onRemoved } = rules;
  const rows = arrangedRows<Entry>(trvRefresh, { isOver, isRead: list.isKnown });
  const draw = (record: Entry, left?: Left): TemplateResult => {
    const { name, controls, ...texts } = row(record);
    const drop = () => {
      rows.mayLeave(record, 'deleted');
      // What stands above the rows may say less now.
      drawInPlace(() => list.remove(record));
      void onRemoved?.();
    };
    return listRow({ ...texts, controls: [controls, deleteButton(name, drop)], left });
  };
  return () => {
    const none = emptyList(list, t(empty));
    const drawn = rows.view(list.records(), draw, none);
    return [drawn, drawn === none ? nothing : below?.()];
  };
}

export function closingNote(text: TextKey): TemplateResult {
  return html`<p class="meta note-box">${t(text)}</p>`;
}

const DECISIONS: Record<Review, TextKey> = { approved: 'trvReviewApprove', rejected: 'trvReviewReject' };

export function reviewOfTotal(of: string, decide: (decision: Review) => void): TemplateResult[] {
  return [
    rowButton(t(DECISIONS.approved), () => decide('approved'), { look: 'main', of }),
    rowButton(t(DECISIONS.rejected), () => decide('rejected'), { of }),
  ];
}

export function totalText({ totalPrice }: { totalPrice: number | null }): string {
  return totalPrice === null ? '' : `${t('trvTotalPh')}: ${totalPrice}`;
}

/** Says what was done when the account has it too, and at once where the device alone has the record. */
export async function confirmChange(
  { serverId }: { serverId: number | null },
  taken: Promise<boolean>,
  text: TextKey,
): Promise<void> {
  const sameAccount = accountMark();
  if ((serverId === null || (await taken)) && sameAccount()) toast(t(text));
}
