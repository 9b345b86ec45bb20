/*
 * Puts together the page of one service: its heading and status, permissions, notifications for a
 * social service, logged failures and actions. The state is worked out once for each drawing and
 * handed to the parts that need it, so they agree with one another. What the permissions card
 * holds depends first on the kind of platform and then on the status, with a note where there is
 * nothing to list.
 */
import { html, nothing } from 'lit-html';
import type { SocialLink } from '../../platform/endpoints/connections';
import { cardSection } from '../../shell/kit/card-section';
import { safeErrMsg } from '../../shell/kit/failure-text';
import { icon, signed } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { mixedText, ownSentence } from '../../shell/kit/mixed-text';
import { pairs } from '../../shell/kit/pairs';
import { emptyNote, listRow, rowList } from '../../shell/kit/rows';
import { isRecord } from '../../util/record';
import { asText, textOf } from '../../util/text';
import { getLog } from './check-log';
import { whyNotLinked } from './connection-test';
import { live } from './live-state';
import { notificationsCard } from './notifications-card';
import { serviceActions } from './service-actions';
import { allowsExtra, type IntegrationServiceState, serviceState } from './service-state';
import { type IntegrationService, needLabel } from './services';
import { arabic, shownTime, statusBadge } from './texts';
import { backToList } from './view';

/** All that is known of one service, and what can be done about it. */
export function servicePage(service: IntegrationService) {
  const state = serviceState(service, live);
  return html`
    <button class="quiet" @click=${backToList}>${icon('back', 'flip')}${t('back')}</button>
    <section class="card">
      <h2 class="room-sec">${mixedText(service.name)}</h2>
      ${statusBadge(state.status)}
      <p class="meta">${ownSentence(t(service.descKey))}</p>
      ${state.detail ? html`<p class="meta">${mixedText(state.detail)}</p>` : nothing}
      ${state.error ? html`<p class="meta">${signed('warning', ownSentence(safeErrMsg(state.error)))}</p>` : nothing}
    </section>
    ${cardSection({ title: 'intPermissions' }, permissions(service, state))}
    ${service.platform === 'social-links' ? notificationsCard(service, state) : nothing}
    ${cardSection({ title: 'intErrorLog' }, failures(service.id))}
    ${serviceActions(service, state)}`;
}

function permissions(service: IntegrationService, state: IntegrationServiceState): unknown {
  const { status } = state;
  switch (service.platform) {
    case 'google':
      // Gmail with gmail.send alone is 'not-connected', because that need is not among those that
      // make it connected. It still has a consent to show, so the list is drawn for it too.
      if (status === 'connected' || allowsExtra(service, state)) return googlePermissions(service, state);
      return emptyNote(t(status === 'disabled' ? 'intGoogleDisabled' : 'intNoPermissions'));
    case 'social-links': {
      const { account } = state;
      // The account may also be an e-mail or null by its type. Only a record has the fields that
      // socialAccount reads, so a connected link without one gets the note.
      if (status === 'connected' && isRecord(account)) return socialAccount(account);
      // The second argument is false for 'not-configured' alone. An unknown or failed state is
      // passed on like a configured one.
      return emptyNote(t(whyNotLinked(service.provider, status !== 'not-configured')));
    }
    // Three kinds are left, and the status tells them apart: 'waiting-platform' comes only from a
    // pending sign-in, 'connected' and 'admin-only' here only from the catalogue, and
    // 'no-endpoint' only from a service that nothing can connect. Other statuses, such as
    // 'available' or 'unknown', get the general note.
    default:
      if (status === 'connected') return savedValues(state);
      if (status === 'waiting-platform') return emptyNote(t('intGithubWaiting'));
      if (status === 'no-endpoint') return emptyNote(textOf(state.missing));
      if (status === 'admin-only') return emptyNote(safeErrMsg(state.error, 'intAdminOnly'));
      return emptyNote(t('intNoPermissions'));
  }
}

function googlePermissions(service: IntegrationService & { platform: 'google' }, state: IntegrationServiceState) {
  const { status, permissions = [], account, lastUsed } = state;
  const { extraNeed } = service;
  // The extra need is put behind the granted ones, and its place tells it apart: with two
  // permissions, places 0 and 1 are granted rows and place 2 is the extra, whose consent is judged
  // by itself. It is not listed twice, since `permissions` holds only needs from the service's own
  // list.
  return html`${rowList([...permissions, ...(extraNeed ? [extraNeed] : [])], (need, place) =>
    place < permissions.length
      ? listRow({ title: signed('done', arabic(needLabel(need))), details: need })
      : listRow({
          title: html`${arabic(needLabel(need))} — ${t('intSendPerm')}`,
          details: t(allowsExtra(service, state) ? 'intConnected' : 'intNotConnected'),
        }),
  )}
    ${
      status === 'connected'
        ? pairs([
            ...(account ? [{ label: t('intAccount'), value: account }] : []),
            { label: t('intLastUsed'), value: shownTime(lastUsed) },
          ])
        : nothing
    }`;
}

/** What was saved to reach the service; of the secret, its end. */
function savedValues({ hint, fields = {}, lastUpdated }: IntegrationServiceState) {
  // The names of the saved fields serve as labels just as the platform sends them. Their values
  // were cast to text without a check in service-state, so asText is applied to each. An empty
  // hint leaves its row out, while the time of the last update has a row in any case.
  return pairs([
    ...(hint ? [{ label: t('intTokenHint'), value: hint }] : []),
    ...Object.entries(fields).map(([label, value]) => ({ label, value: asText(value) })),
    { label: t('intLastUpdated'), value: shownTime(lastUpdated) },
  ]);
}

/**
 * A page, an Instagram account or a time that is missing leaves its row out instead of showing a
 * blank value.
 */
function socialAccount({ page, instagram, connectedAt }: NonNullable<SocialLink['account']>) {
  return pairs([
    ...(page ? [{ label: t('intSocialPage'), value: page }] : []),
    ...(instagram ? [{ label: t('intSocialInstagram'), value: instagram }] : []),
    ...(connectedAt ? [{ label: t('intSocialConnectedAt'), value: shownTime(connectedAt) }] : []),
  ]);
}

function failures(serviceId: string) {
  const entries = getLog(serviceId);
  if (entries.length === 0) return emptyNote(t('intNoErrors'));
  // The action is a raw name such as 'notify-pref'. The bdi element keeps its direction apart from
  // the text around it, which may run from right to left.
  return rowList(entries, ({ at, action, message }) =>
    listRow({ title: html`${shownTime(at)} — <bdi>${action}</bdi>`, details: message }),
  );
}
