/*
 * Draws a summary of the user's records as titled rows, or a note when there is nothing to tell.
 * `remoteView` is given the reading, the layout and the texts for guests, waiting and failure;
 * `howYouWork` passes on its `load` and frames its view in a card.
 */
import { html } from 'lit-html';
import type { HowIWorkReply } from '../../platform/endpoints/account';
import { soundReply } from '../../shell/kit/account/remote-source';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { remoteView } from '../../shell/kit/remote-view';
import { listed } from '../../shell/kit/row-texts';
import { emptyNote, type ListRow, listRow, rowList } from '../../shell/kit/rows';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { recordsOf } from '../../util/record';
import { textOf } from '../../util/text';

const view = remoteView({
  read: () => soundReply(window.BexaroPlatform?.fetchHowIWork()),
  // `hasData` alone decides, so a reply that denies it shows the note even if it carries counts.
  content: (reply) => (reply.hasData ? rows(reply) : emptyNote(t('howWorkEmpty'))),
  guestNote: 'howWorkGuest',
  nearSignIn: true,
  failed: 'howWorkLoadFailed',
  loading: 'accountLoading',
  redraw: redrawScreen,
});

/** How the user works, told from their own records alone. */
export const howYouWork = {
  load: view.load,
  view: () => cardSection({ title: 'howWorkTitle', sub: 'howWorkSub' }, html`<div id="howWork">${view.view()}</div>`),
};

function rows({ profession, automations, memoryCount, chats }: HowIWorkReply) {
  // An automation without a label goes by its action: "remind" at "08:00" reads "remind 08:00".
  // One that comes out blank is dropped.
  const daily = recordsOf(automations)
    .map(({ label, action, time }) => `${textOf(label) || textOf(action)} ${textOf(time)}`.trim())
    .filter(Boolean);
  // Missing texts show as a dash and missing counts as 0.
  const known: [TextKey, ListRow['details']][] = [
    ['howWorkProfession', profession || '—'],
    ['howWorkAutomations', listed(daily) ?? '—'],
    ['howWorkMemory', String(memoryCount ?? 0)],
    ['howWorkChats', String(chats?.total ?? 0)],
  ];
  return rowList(known, ([title, details]) => listRow({ title: t(title), details }));
}
