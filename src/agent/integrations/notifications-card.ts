/*
 * Draws the notification switch of a social service with the list of what arrived, and saves a
 * change of the switch. A choice is kept by provider from the tap until its outcome is settled;
 * meanwhile it overrides the read state and blocks another tap. After a save the live state is
 * read anew before the choice is dropped, so that the switch has the new value to show by then.
 */
import { html } from 'lit-html';
import { cardSection } from '../../shell/kit/card-section';
import { readableReason } from '../../shell/kit/failure-text';
import { t } from '../../shell/kit/language';
import { emptyNote, listRow, rowList } from '../../shell/kit/rows';
import { settingRow } from '../../shell/kit/setting-row';
import { toast } from '../../shell/kit/toast';
import { accountMark, onAccountChange } from '../../store/account';
import { failureText } from '../ask-platform';
import { wasMade } from './change';
import { logError } from './check-log';
import { live, refresh } from './live-state';
import { type IntegrationServiceState, serviceState } from './service-state';
import type { IntegrationService } from './services';
import { shownTime } from './texts';
import { redrawCentre } from './view';

type SocialService = Extract<IntegrationService, { platform: 'social-links' }>;

/** What the user has chosen and the platform has not confirmed yet, by provider. */
const chosen = new Map<string, boolean>();
// choose() leaves without deleting once the account has changed, so its entry must go here. A late
// answer then cannot remove a choice of the next account.
onAccountChange(() => chosen.clear());

/** What has arrived from a page or a channel, and whether the user wants to hear of it. */
export function notificationsCard(service: SocialService, state: IntegrationServiceState) {
  const { provider } = service;
  // A pending choice wins. Without one only an explicit false shows as off: a state that says
  // nothing of it gives undefined !== false, so the switch shows as on.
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
        @click=${() => void choose(service, !isOn)}
      ></button>`,
    )}
    <div data-social-notifications=${provider}>${
      arrived.length
        ? rowList(arrived, ({ title, at, receivedAt }) => listRow({ title, details: shownTime(at || receivedAt) }))
        : emptyNote(t(state.notificationsAvailable ? 'intNotifyNothingYet' : 'intNotifyNone'))
    }</div>`,
  )}</div>`;
}

async function choose(service: SocialService, isOn: boolean): Promise<void> {
  const { provider } = service;
  const platform = window.BexaroPlatform;
  // A provider in the map has a save under way. aria-disabled does not stop a click, so a second
  // tap has to end here.
  if (!platform?.setSocialNotifications || chosen.has(provider)) return;
  const sameAccount = accountMark();
  chosen.set(provider, isOn);
  redrawCentre();
  try {
    await platform.setSocialNotifications(provider, isOn);
    if (!sameAccount()) return;
    toast(t('intNotifySaved'));
    await refresh();
  } catch (error) {
    // An error alone does not settle whether the change was made. The test reads the live state
    // when it is called, not now, and compares it with the value that was asked for.
    const isSaved = () => serviceState(service, live).notificationsEnabled === isOn;
    const saved = await wasMade(error, isSaved);
    if (!sameAccount()) return;
    toast(
      saved
        ? t('intNotifySaved')
        : [t('intNotifySaveFailed'), readableReason(failureText(error))].filter(Boolean).join(' — '),
    );
    if (!saved) logError(service.id, 'notify-pref', t('intNotifySaveFailed'));
  }
  if (!sameAccount()) return;
  // Success and failure both end here. With the entry gone the switch shows the read state again,
  // so a refused change falls back by itself.
  chosen.delete(provider);
  redrawCentre();
}
