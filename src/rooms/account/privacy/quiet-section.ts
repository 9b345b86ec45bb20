import { html } from 'lit-html';
import type { DeferredNotification } from '../../../platform/endpoints/quiet';
import { cardSection } from '../../../shell/kit/card-section';
import { infoModal } from '../../../shell/kit/dialogs';
import { field } from '../../../shell/kit/field';
import { t } from '../../../shell/kit/language';
import { mixedLines } from '../../../shell/kit/mixed-text';
import { recordList } from '../../../shell/kit/record-list';
import { listReply, remoteSource } from '../../../shell/kit/remote-source';
import { facts } from '../../../shell/kit/row-texts';
import { unlessGone } from '../../../shell/kit/unless-gone';
import { digestLine, loadQuiet, quietToggle } from '../../../shell/quiet-mode';
import { redrawScreen } from '../../../shell/screens';
import { onAccountChange } from '../../../store/account';
import { isGuest } from '../../../store/roles';

const deferred = remoteSource(
  () => listReply(window.BexaroPlatform?.fetchDeferredNotifications(), 'deferred'),
  redrawScreen,
);
const toggle = quietToggle({ id: 'quietToggle', end: chosenEnd, reload: load });

/** Quiet until a chosen time, and what was put off meanwhile. */
export const quietSection = {
  load,
  view: () =>
    cardSection(
      { title: 'quietTitle', sub: 'quietSub', notes: ['quietUrgentNote'] },
      html`
        ${toggle()}
        ${field({ id: 'quietUntil', name: 'until', label: t('quietUntil'), type: 'moment' })}
        ${digestLine()}
        <h3>${t('quietDeferredTitle')}</h3>
        ${isGuest() ? '' : list.view()}`,
    ),
};

onAccountChange(() => {
  const input = endField();
  if (input) input.value = '';
});

async function load(): Promise<void> {
  if (!isGuest()) await Promise.all([loadQuiet(), deferred.load()]);
}

const list = recordList({
  id: 'quietDeferred',
  source: deferred,
  list: (reply) => reply.deferred,
  row: ({ id, title, kind, body }: DeferredNotification) => ({
    title,
    details: facts(kind, body),
    buttons: [
      {
        label: 'quietShowNow',
        send() {
          // The account gives it out without its text, and then lists it no more.
          infoModal(title, body && mixedLines(body));
          return unlessGone(window.BexaroPlatform?.deliverDeferredNotification(id));
        },
      },
    ],
  }),
  reload: load,
  texts: { failed: 'quietLoadFailed', loadFailed: null },
});

/** The field shows the phone's own clock; the account keeps the moment. */
function chosenEnd(): { until?: string } {
  const value = endField()?.value;
  return value ? { until: new Date(value).toISOString() } : {};
}

function endField(): HTMLInputElement | null {
  return document.querySelector('#quietUntil');
}
