/*
 * Shows the account's memory cards in groups, with a switch for automatic collecting below them.
 * One reply feeds everything: `content` decides which groups appear, and each group's record list
 * picks its own cards out of the same source. Deleting a card goes through `deleteCard`, and the
 * lists reload with `bringTogether`, so the other views of the memory are read again too. The
 * switch has a separate source, the settings.
 */
import { html, type TemplateResult } from 'lit-html';
import type { MemoryCard } from '../../../platform/endpoints/memory';
import { accountSwitch } from '../../../shell/kit/account/account-switch';
import { listReply, remoteSource } from '../../../shell/kit/account/remote-source';
import { arrangement } from '../../../shell/kit/arrangement';
import { t } from '../../../shell/kit/language';
import { recordList } from '../../../shell/kit/record-list';
import { remoteView } from '../../../shell/kit/remote-view';
import { facts } from '../../../shell/kit/row-texts';
import { emptyNote, rowButton } from '../../../shell/kit/rows';
import { toggleRow } from '../../../shell/kit/setting-row';
import { redrawScreen, showScreen } from '../../../shell/screens';
import { recordsOf } from '../../../util/record';
import { bringTogether, deleteCard, deletionsSent, memoryReads } from './account-memory';

/**
 * The keys are the values that a card's `group` is compared with, and the texts double as the ids
 * of the lists. Groups are built in this order. A new group needs an entry here to get a list.
 */
const GROUPS = {
  personal: 'memGroupPersonal',
  work: 'memGroupWork',
  contact: 'memGroupContact',
  preferences: 'memGroupPreferences',
  other: 'memGroupOther',
} as const;
const groupNames = Object.keys(GROUPS) as (keyof typeof GROUPS)[];

/**
 * `view` takes the cards of all groups, not just its own, and filters them itself for the count in
 * its heading.
 */
interface Group {
  name: string;
  view: (items: MemoryCard[]) => TemplateResult;
}

const cards = remoteView({
  async read() {
    // Has to come before the fetch, or cards deleted on this device would come back in the reply.
    // With no deletion waiting this is `undefined`, and the fetch follows at once.
    await deletionsSent();
    return listReply(window.BexaroPlatform?.fetchMemoryItems(), 'items');
  },
  content: ({ items }): unknown => {
    // Groups without cards are dropped before the arrangement sees them. When the half taken here
    // is empty, one note stands in place of all groups, and the switch is still drawn.
    const [filled] = shownGroups.halves(groups.filter(({ name }) => cardsOf(items, name).length > 0));
    return [
      filled.length ? filled.map((group) => group.view(items)) : emptyNote(t('memServerEmpty')),
      toggleRow('memAutoCollect', 'memAutoCollectSub', collecting.isOn, collecting.flip),
    ];
  },
  failed: 'memLoadFailed',
  loading: 'accountLoading',
  redraw: redrawScreen,
});

// Without this entry an opening of the room would load the switch and no cards, because
// `accountCards.load` reads the settings alone.
memoryReads.push(cards.load);

/** What the account remembers of its user, by groups, and whether it collects more from the conversation. */
export const accountCards = {
  load: () => settings.load(),
  view: () => html`<h2>${t('memServerTitle')}</h2><div id="memoryServer" class="stack">${cards.view()}</div>`,
};

const settings = remoteSource(() => window.BexaroPlatform?.fetchMemorySettings(), redrawScreen);
const collecting = accountSwitch({
  source: settings,
  // On unless the account says a plain `false`: before any reply, or with `{ settings: {} }`, the
  // switch stands on, and `{ settings: { autoCollect: false } }` turns it off.
  isOn: (reply) => reply?.settings?.autoCollect !== false,
  send: (autoCollect) => window.BexaroPlatform?.saveMemorySettings({ autoCollect }),
  texts: { failed: 'memAutoSaveFailed' },
});

/** A group stays with its rows when its last card was deleted. */
const shownGroups = arrangement<Group>({ keyOf: ({ name }) => name });
/**
 * Built once, when the module loads, so each group keeps the same record list through all redraws.
 */
const groups = groupNames.map((name): Group => {
  const list = recordList({
    id: GROUPS[name],
    source: cards.source,
    list: ({ items }) => cardsOf(items, name),
    growsDaily: true,
    row: (card: MemoryCard) => ({
      title: card.text,
      details: originOf(card),
      controls: card.approval === 'pending' ? toApprovals() : undefined,
    }),
    // The arrangement is told before the deletion is sent, as the reload afterwards may find the
    // group empty. `group` is declared below, which is fine because this runs on a tap.
    remove({ id }) {
      shownGroups.mayLeave(group, 'moved');
      return deleteCard(id);
    },
    reload: bringTogether,
    texts: { failed: 'memDeleteFailed', removed: 'memoryDeleted', loadFailed: null },
  });
  const view = (items: MemoryCard[]) => html`<section class="card">
    <h3 class="room-sec">${t(GROUPS[name])} (${cardsOf(items, name).length})</h3>
    ${list.view()}
  </section>`;
  const group = { name, view };
  return group;
});

function cardsOf(items: MemoryCard[], name: string): MemoryCard[] {
  // A card with an empty or absent group counts as `other`. Of three cards with the groups 'work',
  // '' and undefined, `work` gets the first and `other` the last two.
  return recordsOf(items).filter(({ group }) => (group || 'other') === name);
}

/** Where the user says yes to what waits. */
function toApprovals() {
  return rowButton(t('approvals'), () => showScreen('approvals', { id: 'platform' }));
}

function originOf({ origin, originLabel, profession, approval, sourceRef }: MemoryCard) {
  // Each entry is a text or something falsy, and the filter keeps the texts in this order. A
  // pending card with `origin` 'auto', no label and no profession gives the text of
  // `memAutoCollect`, then that of `memPending`.
  const known = [
    origin === 'auto' && (originLabel || t('memAutoCollect')),
    profession && `${t('memProfession')}: ${profession}`,
    approval === 'pending' && t('memPending'),
    sourceRef,
  ].filter(Boolean) as string[];
  return known.length > 0 ? facts(...known) : [];
}
