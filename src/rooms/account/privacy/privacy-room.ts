import { html } from 'lit-html';
import { cardSection } from '../../../shell/kit/card-section';
import { t } from '../../../shell/kit/language';
import { rooms } from '../../../shell/rooms';
import { wipeCard } from '../../../shell/wipe-gate/wipe-card';
import { isGuest } from '../../../store/roles';
import { identityCards } from './identity-cards';
import { quietSection } from './quiet-section';

/** How the user's data is treated, and what they can do about it. */
rooms.privacy.content = () => html`
  <section class="card">
    ${(['privacyText', 'privacyRetention', 'privacyIdeasLine', 'privacyFiles'] as const).map(
      (text) => html`<p>${t(text)}</p>`,
    )}
    <h2 class="room-sec">${t('securityFilesTitle')}</h2>
    <p>${t('securityFiles')}</p>
  </section>
  ${identityCards.view()}
  ${quietSection.view()}
  ${cardSection({ title: 'inviteLinks' }, html`<p>${t('noInviteLinks')}</p>`)}
  ${wipeCard()}`;

rooms.privacy.onOpen = () => {
  if (isGuest()) return;
  void identityCards.load();
  void quietSection.load();
};
