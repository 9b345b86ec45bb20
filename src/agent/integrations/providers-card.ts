/*
 * Lists the linked providers from the live state, each with a badge for its state and, for
 * administrators, a button that turns it on or off. A switch goes to the platform and the rows
 * follow from a new reading; no row is changed in place. The busy mark is kept by provider id, so
 * a switch marks its own row.
 */
import { html } from 'lit-html';
import type { LinkedProvider } from '../../platform/endpoints/connections';
import { noteFailure } from '../../shell/kit/account/told-failure';
import { busy } from '../../shell/kit/busy';
import { cardSection } from '../../shell/kit/card-section';
import { safeErrMsg } from '../../shell/kit/failure-text';
import { signed } from '../../shell/kit/icon';
import { label } from '../../shell/kit/label';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { facts } from '../../shell/kit/row-texts';
import { emptyNote, listRow, rowButton, rowList } from '../../shell/kit/rows';
import { failToast } from '../../shell/kit/toast';
import type { TextKey } from '../../shell/strings';
import { accountMark } from '../../store/account';
import { shownRole } from '../../store/roles';
import { recordsOf } from '../../util/record';
import { wasMade } from './change';
import { live, refresh } from './live-state';
import { badge } from './texts';
import { redrawCentre } from './view';

/**
 * For a state that is not in this table, providerRow hands label() the key 'provNoKey' to use.
 */
const STATES: Record<string, TextKey> = {
  ready: 'provReady',
  disabled: 'provDisabled',
  undecryptable: 'provUndecryptable',
};

const switching = busy(redrawCentre);

/** The free language models whose keys the platform keeps. Administrators switch them. */
export function providersCard() {
  return cardSection({ title: 'provTitle', notes: ['provNote'] }, providerList());
}

function providerList() {
  const { providers } = live;
  // Providers not read yet must not pass for an empty list, so they get a note of their own. A
  // reply that is no list is then either a failure with its error or, without one, shown as empty.
  if (!providers) return emptyNote(t('intUnknown'));
  if (!Array.isArray(providers)) {
    return 'error' in providers
      ? html`<p class="meta">${signed('warning', ownSentence(safeErrMsg(providers.error)))}</p>`
      : emptyNote(t('provEmpty'));
  }
  const rows = providersRead();
  return rows.length ? rowList(rows, providerRow) : emptyNote(t('provEmpty'));
}

/**
 * The cast checks nothing at run time. The list is taken from the live state at each call, which
 * the check after a failed switch relies on.
 */
function providersRead(): LinkedProvider[] {
  return recordsOf(live.providers) as unknown as LinkedProvider[];
}

function providerRow(provider: LinkedProvider) {
  const { id, label: name, free, hint, enabled, state } = provider;
  // The badge follows the state and the button follows `enabled`, so a provider whose key is
  // undecryptable warns and can still be offered for disabling.
  const look = state === 'ready' ? 'good' : state === 'disabled' ? 'plain' : 'warn';
  return html`<div data-provider=${id}>${listRow({
    title: name,
    details: facts(free, hint),
    end: badge(label(STATES, state, 'provNoKey'), look),
    controls:
      shownRole(live.role) === 'admin' &&
      rowButton(t(enabled ? 'provDisable' : 'provEnable'), () => switchProvider(provider), {
        running: switching.isRunning(id),
        of: name,
      }),
  })}</div>`;
}

function switchProvider({ id, enabled }: LinkedProvider): void {
  const sameAccount = accountMark();
  void switching.run(async () => {
    try {
      await window.BexaroPlatform?.setLinkedProviderEnabled?.(id, !enabled);
    } catch (error) {
      // `enabled` is the value at the tap, so a provider that now differs from it was switched. If
      // it was true, a false read later counts as done; a provider gone from the list does not.
      const isSwitched = () => providersRead().some((one) => one.id === id && one.enabled !== enabled);
      if (!(await wasMade(error, isSwitched)) && sameAccount())
        noteFailure(failToast(safeErrMsg(error)), switching, id);
      return;
    }
    if (sameAccount()) await refresh();
  }, id);
}
