/*
 * Draws the alerts room: the settings for notices and a list of what is about to expire. The list
 * is read from the platform at each opening and drawn through a shared remote view, which redraws
 * the screen when its state changes.
 */
import { html } from 'lit-html';
import { listReply } from '../../shell/kit/account/remote-source';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { remoteView } from '../../shell/kit/remote-view';
import { emptyNote } from '../../shell/kit/rows';
import { settingToggle } from '../../shell/kit/setting-row';
import { rooms } from '../../shell/rooms';
import { redrawScreen } from '../../shell/screens';
import { expiryAlerts } from './asset-expiry';

const assetAlerts = remoteView({
  read: () => listReply(window.BexaroPlatform?.fetchUserAssets(), 'alerts'),
  content: (reply) => {
    // The platform decides what belongs in `alerts`; here they are just turned into lines. An
    // empty list is a good reply and gets its own note, apart from the text for a failed read.
    const lines = expiryAlerts(reply);
    return lines.length > 0 ? lines : emptyNote(t('alAssetNone'));
  },
  guestNote: 'assetsGuest',
  failed: 'alAssetFailed',
  redraw: redrawScreen,
});

/** Which notices come, and what the user holds that expires. */
rooms.alerts.onOpen = () => void assetAlerts.load();
rooms.alerts.content = () => html`
  <p class="note">${t('alertsNote')}</p>
  <section class="card">
    ${settingToggle('notifyOnDone', 'notifyOnDoneSub')}${settingToggle('notifyApprovals', null)}
  </section>
  ${cardSection({ title: 'alAssetTitle' }, html`<div id="assetAlerts" class="stack">${assetAlerts.view()}</div>`)}`;
