import { html, nothing } from 'lit-html';
import type { HomemakerSummary } from '../../platform/endpoints/household';
import { type RemoteSource, remoteSource, soundReply } from '../../shell/kit/account/remote-source';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { failureNote } from '../../shell/kit/remote-view';
import { emptyNote, listRow, rowList } from '../../shell/kit/rows';
import { redrawScreen } from '../../shell/screens';
import { state } from '../../store/live-state';

const HOMEMAKER = /ست\s*(ال)?بيت|رب[ةه]\s*(ال)?(منزل|بيت)|مدير[ةه]\s*(ال)?منزل|housewife|homemaker/i;

const LINES = {
  shoppingLeft: 'hwShopLine',
  billsDue: 'hwBillsLine',
  ordersOpen: 'hwOrdersLine',
  tasksOpen: 'hwTasksLine',
} as const;

const source = remoteSource(() => soundReply(window.BexaroPlatform?.fetchHousewifeSummary()), redrawScreen);

/** What is still open in the household, for who runs it by profession. */
export const homemakerSummary = {
  async load() {
    if (isHomemaker(state.profession)) await source.load();
  },
  view() {
    if (!isHomemaker(state.profession)) return nothing;
    // Of ten ticks on a list, each says the line that it changes.
    return cardSection({ title: 'hwSummaryTitle' }, html`<div role="status" aria-atomic="false">${content()}</div>`);
  },
};

/** After a change in a list that the summary counts, both are read anew. */
export function reloadCounted(list: Pick<RemoteSource<unknown>, 'load'>) {
  return () => {
    void homemakerSummary.load();
    return list.load();
  };
}

export function isHomemaker(profession: unknown): boolean {
  return HOMEMAKER.test(String(profession ?? ''));
}

function content() {
  // The account may tell the profession only after the room was opened.
  if (source.isNew) void source.load();
  if (source.told) return failureNote(t('hwFailed'), source);
  if (!source.reply) return html`<p class="note">${t('accountLoading')}</p>`;
  const lines = openLines(source.reply);
  return lines.length ? rowList(lines, (title) => listRow({ title })) : emptyNote(t('hwAllDone'));
}

function openLines(summary: HomemakerSummary): string[] {
  const counters = Object.keys(LINES) as (keyof typeof LINES)[];
  return counters
    .filter((counter) => Number(summary[counter]) > 0)
    .map((counter) => t(LINES[counter], { n: summary[counter] }));
}
