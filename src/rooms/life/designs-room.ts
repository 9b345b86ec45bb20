import { html } from 'lit-html';
import type { SavedDesign } from '../../platform/endpoints/designs';
import { soundReply } from '../../shell/kit/account/remote-source';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { recordList } from '../../shell/kit/record-list';
import { remoteView } from '../../shell/kit/remote-view';
import { facts } from '../../shell/kit/row-texts';
import { rowButton } from '../../shell/kit/rows';
import { toast } from '../../shell/kit/toast';
import { openAddress } from '../../shell/open-address';
import { rooms } from '../../shell/rooms';
import { redrawScreen } from '../../shell/screens';
import { isGuest } from '../../store/roles';
import { displayMoment } from '../../util/time';

const designs = remoteView<{ ok: boolean; designs: SavedDesign[] }>({
  read: () => soundReply(window.BexaroPlatform?.fetchDesigns(), 'designs'),
  content: (): unknown => list.view(),
  guestNote: 'designsGuest',
  failed: 'designsLoadFailed',
  loading: 'accountLoading',
  redraw: redrawScreen,
});

/** What the user has drawn in the platform's studio, which opens in the browser. */
rooms.designs.onOpen = designs.load;
rooms.designs.content = () => html`
  <p class="meta note-box">${t('designsSub')}</p>
  ${isGuest() ? designs.view() : cardSection({ sub: 'designsStudioNote' }, [newDesignButton(), designs.view()])}`;

const list = recordList({
  id: 'designsList',
  source: designs.source,
  list: (reply) => reply.designs,
  row: ({ id, title, format, updatedAt }: SavedDesign) => ({
    title: title ?? '',
    details: facts(format, displayMoment(updatedAt)),
    controls: rowButton(t('designsOpenBtn'), () => openDesignStudio(id), { of: title ?? '' }),
  }),
  remove: ({ id }) => window.BexaroPlatform?.deleteDesign(id),
  texts: { empty: 'designsEmpty', removed: 'designsDeleted', failed: 'designsFailed', loadFailed: null },
});

function newDesignButton() {
  return html`<button id="designsNewBtn" class="btn main primary" @click=${() => openDesignStudio(null)}>
    ${t('designsNewBtn')}
  </button>`;
}

/** Opens the studio at a saved design, or at a new one. */
function openDesignStudio(id: SavedDesign['id'] | null): void {
  if (!openAddress(window.BexaroPlatform?.designStudioUrl(id))) toast(t('designsFailed'));
}
