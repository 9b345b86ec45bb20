/*
 * Draws either the list of services or the page of one, depending on the id held in the shared
 * view. Rendering once registers the drawing function there, so later redraws asked for by other
 * modules land in the same place. What is shown comes from the live state at the time of each
 * drawing.
 */
import { html, nothing, render } from 'lit-html';
import { safeErrMsg } from '../../shell/kit/failure-text';
import { icon, signed } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { pairs } from '../../shell/kit/pairs';
import { listRow, rowList } from '../../shell/kit/rows';
import { live } from './live-state';
import { providersCard } from './providers-card';
import { recheckButton } from './recheck';
import { servicePage } from './service-page';
import { serviceState } from './service-state';
import { type IntegrationService, SERVICES } from './services';
import { shownTime, statusBadge } from './texts';
import { drawCentreBy, openService, redrawCentre, view } from './view';

/** Draws the centre, and from now on draws it again there. */
export function renderCentre(place: HTMLElement | null | undefined): void {
  if (!place) return;
  // Registering comes before the first drawing, since `redrawCentre` runs what was registered. A
  // later call with another place moves the centre there.
  drawCentreBy(() => render(html`<div class="stack">${page()}</div>`, place));
  redrawCentre();
}

function page() {
  // No id, or one that no service has, leads back to the list.
  const service = SERVICES.find(({ id }) => id === view.serviceId);
  return service ? servicePage(service) : listPage();
}

function listPage() {
  return html`
    ${header()}
    ${providersCard()}
    <p class="meta">${t('intGoogleSigninNote')}</p>
    <div class="card">${rowList(SERVICES, serviceRow)}</div>`;
}

function header() {
  const { signedIn, signInError, fetchedAt } = live;
  // Chosen for true and false only; null means nobody knows and is shown as unknown below, so a
  // lost connection does not read as signed out.
  const known = signedIn ? 'intSignedIn' : 'intNotSignedIn';
  return html`<section class="card">
    <p class="meta">${t('intCentreHint')}</p>
    ${pairs([
      { label: t('intSignState'), value: t(signedIn === null ? 'intUnknown' : known) },
      ...(fetchedAt ? [{ label: t('intLastCheck'), value: shownTime(fetchedAt) }] : []),
    ])}
    ${signInError ? html`<p class="meta">${signed('warning', ownSentence(safeErrMsg(signInError)))}</p>` : nothing}
    ${recheckButton('main')}
  </section>`;
}

function serviceRow(service: IntegrationService) {
  const { id, name, descKey } = service;
  return html`<div class="service" data-service=${id}>${listRow({
    title: name,
    details: [t(descKey), statusBadge(serviceState(service, live).status)],
    end: html`<button class="service-open" aria-label=${name} @click=${() => openService(id)}>${icon('forward', 'flip')}</button>`,
  })}</div>`;
}
