import { html, nothing } from 'lit-html';
import { KnownFailure } from '../../../shell/kit/account/act';
import { listReply } from '../../../shell/kit/account/remote-source';
import { cardSection } from '../../../shell/kit/card-section';
import { t } from '../../../shell/kit/language';
import { recordList } from '../../../shell/kit/record-list';
import { remoteView } from '../../../shell/kit/remote-view';
import { facts } from '../../../shell/kit/row-texts';
import { redrawScreen } from '../../../shell/screens';
import { accountMark } from '../../../store/account';
import { isNumber } from '../../../util/number';
import { recordsOf } from '../../../util/record';
import { areDeletionsWaiting, bringTogether, deleteCard, deletionsSent, memoryReads } from './account-memory';

async function read() {
  await deletionsSent();
  return listReply(window.BexaroPlatform?.fetchMemoryDuplicates(), 'groups');
}

const doubles = remoteView({
  read,
  content: (): unknown => list.view(),
  failed: 'memDupFailed',
  redraw: redrawScreen,
});
memoryReads.push(doubles.load);

/** The same text on more than one card. */
export const doubleCards = {
  view: () => cardSection({ title: 'memDupTitle' }, html`<div id="memoryDoubles">${doubles.view()}</div>`),
};

const list = recordList({
  id: 'memDupList',
  source: doubles.source,
  // A group's key is its identity.
  list: ({ groups }) => recordsOf(groups).map((group) => ({ ...group, id: group.key })),
  head: ({ groups, nearLimit }) => [
    nearLimit ? html`<p class="note warn">${t('memDupNearLimit')}</p>` : nothing,
    recordsOf(groups).length ? html`<p class="meta">${t('memDupSub')}</p>` : nothing,
  ],
  row: ({ key, sample, categoryLabel, count }) => ({
    title: sample,
    details: facts(categoryLabel, isNumber(count) && String(count)),
    buttons: [
      { label: 'memDupMerge', look: 'main', send: () => merge(key), done: 'memDupMerged' },
      { label: 'memDupDismiss', send: () => window.BexaroPlatform?.dismissMemoryDuplicates(key) },
    ],
  }),
  reload: bringTogether,
  texts: { empty: 'memDupNone', failed: 'memDupFailed', loadFailed: null },
});

/** Deletes all but the first card that is there now: what was read before may have been the last copy by now. */
async function merge(key: string): Promise<void> {
  const sameAccount = accountMark();
  const reply = await read();
  // The card that would stay may be one that this device has deleted already.
  if (!reply || areDeletionsWaiting()) throw new KnownFailure('memDupFailed');
  const ids = recordsOf(reply.groups).find((group) => group.key === key)?.ids ?? [];
  try {
    for (const id of ids.slice(1)) if (sameAccount()) await deleteCard(id);
  } catch (error) {
    // Some may be gone already.
    if (sameAccount()) void bringTogether();
    throw error;
  }
}
