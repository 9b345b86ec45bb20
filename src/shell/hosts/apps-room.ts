/*
 * Fills the room of connected apps with a row for each service and its state, and a button to the
 * integrations centre. Opening the room asks the centre to refresh; until that ends, the rows show
 * what the centre knew before.
 */
import { html } from 'lit-html';
import { guarded } from '../../util/guard';
import { label } from '../kit/label';
import { t } from '../kit/language';
import { mixedText } from '../kit/mixed-text';
import { emptyNote, rowList } from '../kit/rows';
import { currentRoom, rooms } from '../rooms';
import { currentScreen, redrawScreen, showScreen } from '../screens';
import type { TextKey } from '../strings';
import type { IntegrationsModule } from './modules';

/** What the user reads of a connection's state; any other one is not known well enough to name. */
const STATE_TEXTS: Record<string, TextKey> = {
  connected: 'intConnected',
  'not-connected': 'intNotConnected',
  'waiting-platform': 'intWaitingPlatform',
  disabled: 'intDisabled',
  'not-signed-in': 'intNotSignedIn',
};

/** The connected apps with the states of the integrations centre. */
rooms.apps.content = () => html`
  <p class="meta">${t('appsIntro')}</p>
  ${services(window.BexaroIntegrations)}
  <button class="btn main wide" @click=${() => showScreen('integrations')}>${t('integrations')}</button>`;

rooms.apps.onOpen = () => {
  const redraw = () => {
    // The refresh may end after the user has left, and another screen must not be redrawn for it.
    if (currentScreen === 'room' && currentRoom === 'apps') redrawScreen();
  };
  // A failed refresh redraws as well, and handling it here leaves no unhandled rejection.
  window.BexaroIntegrations?.refresh().then(redraw, redraw);
};

function services(centre: IntegrationsModule | undefined) {
  if (!centre) return emptyNote(t('appsNoCentre'));
  return rowList(centre.SERVICES, (service) => {
    // A state without a text of its own, such as 'error', is shown as unknown.
    const status = guarded(() => centre.serviceState(service))?.status;
    return html`<div class="row" data-service=${service.id}>
      <b class="grow">${mixedText(service.name)}</b>
      <span class="meta">${label(STATE_TEXTS, status, 'intUnknown')}</span>
    </div>`;
  });
}
