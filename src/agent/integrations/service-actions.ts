/*
 * Builds the card of what can be done about a service: the note on its last work, its last test,
 * and the buttons that its kind of platform calls for. Testing and disconnecting run through
 * page-work under the service's id, so they share one busy mark. A consent at Google goes another
 * way: it is handed to the platform, and the page shows a note until another reply about Google is
 * in the live state.
 */
import { html, nothing } from 'lit-html';
import { busyButton } from '../../shell/kit/busy';
import { safeErrMsg } from '../../shell/kit/failure-text';
import { signed } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { openPlatform } from '../../shell/open-address';
import type { TextKey } from '../../shell/strings';
import { lastTests, testConnection } from './connection-test';
import { disconnect } from './disconnect';
import { live } from './live-state';
import { pageNote, sayOnPage, working, workOn } from './page-work';
import { recheckButton } from './recheck';
import { allowsExtra, type IntegrationServiceState, serviceState } from './service-state';
import { type IntegrationService, SERVICES } from './services';
import { telegramForm } from './telegram-form';
import { fmtTime } from './texts';

/** What the user can do about a service, and what came of it. */
export function serviceActions(service: IntegrationService, state: IntegrationServiceState) {
  const { id } = service;
  const { status } = state;
  const said = pageNote(id);
  const isConnected = status === 'connected';
  // The text key tells the buttons apart, while the service id is what they are busy by. A running
  // test therefore also holds the disconnect button.
  const work = (look: 'main' | 'danger' | 'plain', text: TextKey, onTap: () => void) =>
    busyButton(working, { id: text, look, key: id, label: t(text), busyLabel: t(text), onTap });
  return html`<section class="card service-actions">
    <p role="status">${said ? ownSentence(said) : nothing}</p>
    ${lastTest(id)}
    ${work('plain', 'intTest', () => workOn(id, () => testConnection(service)))}
    ${controls()}
  </section>`;

  function controls(): unknown {
    switch (service.platform) {
      case 'google': {
        // Who has connected it for reading alone may still want it to send.
        const extra = canConnect() && !allowsExtra(service, state) ? service.extraNeed : undefined;
        // Gmail unconnected and without gmail.send gets both consents; connected without it, only
        // the second; with both granted, neither. Drive has no extra need, so it gets at most the
        // first.
        const consents = [
          ...(canConnect() && !isConnected ? [connect('main', 'intConnect', service.connectNeed)] : []),
          ...(extra ? [connect('', 'intGrantSend', extra)] : []),
        ];
        // Nothing here waits for a consent to end, so wherever one is offered the user also gets a
        // button to read the state again.
        return [
          consents,
          consents.length ? recheckButton('plain') : nothing,
          isConnected ? work('danger', 'intDisconnect', () => confirmDisconnect(service)) : nothing,
        ];
      }
      case 'connections':
        if (isConnected) return work('danger', 'intDisconnect', () => confirmDisconnect(service));
        // The form needs a clear 'not-connected'. An unknown, failed or admin-only state gets
        // neither the form nor a way to disconnect.
        return status === 'not-connected' ? telegramForm(id) : nothing;
      default:
        return html`<button class="btn wide" @click=${openPlatform}>${t('intOpenPlatform')}</button>`;
    }
  }
}

function connect(look: 'main' | '', text: TextKey, need: string) {
  return html`<button class="btn wide ${look}" @click=${() => openConsent(need)}>${t(text)}</button>`;
}

function lastTest(serviceId: string) {
  const test = lastTests.get(serviceId);
  if (!test) return nothing;
  const { ok, at, message } = test;
  return html`<p class="meta">${signed(ok ? 'done' : 'failed', ownSentence(`${fmtTime(at)} — ${ok ? message : safeErrMsg(message)}`))}</p>`;
}

/** Also where the platform could not say how the services at Google stand. */
function canConnect(): boolean {
  // A failed reply has no `enabled` and so passes, as does a reply that leaves it out. Only null,
  // which means nothing was read, and an explicit false refuse.
  return live.google !== null && !('enabled' in live.google && live.google.enabled === false);
}

function openConsent(need: string): void {
  const open = window.BexaroPlatform?.openGoogleConnect;
  open?.(need);
  // The reply object itself serves as the mark. Once live.google is another object the comparison
  // fails and the note turns blank, even if the new reply says the same.
  const { google: before } = live;
  // The note leads to the next look at the service, and ends with it.
  const note = () => (live.google === before ? t('intConnectGoogleNote') : '');
  sayOnPage(open ? note : () => t('intConnectUnavailable'));
}

function confirmDisconnect(service: IntegrationService): void {
  // Without a way to ask, nothing is disconnected; the page says so instead.
  if (!window.confirm) sayOnPage(() => t('intDisconnectNeedsConfirm'));
  else if (window.confirm(disconnectQuestion(service)))
    workOn(service.id, () => disconnect(service), 'intDisconnected');
}

/** What ends at Google is the account's link, and with it every service that it serves. */
function disconnectQuestion(service: IntegrationService): string {
  // If Drive and Gmail both have accountId 7, the question about Drive also names Gmail. A missing
  // id must match nothing, or all services without an account would seem to share one.
  const { accountId } = serviceState(service, live);
  const others = SERVICES.filter(
    (other) => accountId != null && other !== service && serviceState(other, live).accountId === accountId,
  );
  // With no other service the names are an empty text, and the filter drops the second line of the
  // question.
  const names = others.map(({ name }) => name).join(' · ');
  return [t('intDisconnectConfirm'), names && t('intDisconnectAlso', { names })].filter(Boolean).join('\n');
}
