import { html } from 'lit-html';
import { wasRefused } from '../../shell/kit/act';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { emptyNote, listRow } from '../../shell/kit/rows';
import { settingRow } from '../../shell/kit/setting-row';
import { toast } from '../../shell/kit/toast';
import { accountMark, onAccountChange } from '../../store/account';
import { failureText } from '../ask-platform';
import { logError } from './check-log';
import { refresh } from './live-state';
import type { IntegrationServiceState } from './service-state';
import { shownTime } from './texts';
import { redrawCentre } from './view';

/** What the user has chosen and the platform has not confirmed yet, by provider. */
const chosen = new Map<string, boolean>();
onAccountChange(() => chosen.clear());

/** What has arrived from a page or a channel, and whether the user wants to hear of it. */
export function notificationsCard(serviceId: string, provider: string, state: IntegrationServiceState) {
  const isOn = chosen.get(provider) ?? state.notificationsEnabled !== false;
  const arrived = state.notificationsAvailable ? (state.notifications ?? []) : [];
  return html`<div data-social-notify=${provider}>${cardSection(
    { title: 'intNotifyTitle' },
    html`${settingRow(
      'intNotifyToggle',
      null,
      html`<button
        class="switch"
        role="switch"
        data-notify-toggle=${provider}
        aria-checked=${String(isOn)}
        aria-disabled=${String(chosen.has(provider))}
        aria-label=${t('intNotifyToggle')}
        @click=${() => void choose(serviceId, provider, !isOn)}
      ></button>`,
    )}
    <div data-social-notifications=${provider}>${
      arrived.length
        ? html`<div class="rows">${arrived.map(({ title, at, receivedAt }) =>
            listRow({ title, details: shownTime(at || receivedAt) }),
          )}</div>`
        : emptyNote(t(state.notificationsAvailable ? 'intNotifyNothingYet' : 'intNotifyNone'))
    }</div>`,
  )}</div>`;
}

async function choose(serviceId: string, provider: string, isOn: boolean): Promise<void> {
  const platform = window.BexaroPlatform;
  if (!platform?.setSocialNotifications || chosen.has(provider)) return;
  const sameAccount = accountMark();
  chosen.set(provider, isOn);
  redrawCentre();
  try {
    await platform.setSocialNotifications(provider, isOn);
    if (sameAccount()) toast(t('intNotifySaved'));
  } catch (error) {
    if (!sameAccount()) return;
    toast([t('intNotifySaveFailed'), failureText(error)].filter(Boolean).join(' — '));
    logError(serviceId, 'notify-pref', t('intNotifySaveFailed'));
    if (wasRefused(error)) return settle();
  }
  if (!sameAccount()) return;
  await refresh();
  settle();

  function settle(): void {
    if (!sameAccount()) return;
    chosen.delete(provider);
    redrawCentre();
  }
}
