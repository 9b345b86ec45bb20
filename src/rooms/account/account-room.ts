/*
 * Puts the account room together from cards that are defined in their own modules. Opening the
 * room starts their loads, and drawing asks them for their views. When the session has ended, a
 * note leading to the sign-in appears on top and the cards in `cards` are left out; a guest gets
 * no section for signing out.
 */
import { html, nothing } from 'lit-html';
import { busy, busyButton } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { rooms } from '../../shell/rooms';
import { redrawScreen, showScreen } from '../../shell/screens';
import { doLogout } from '../../shell/sign-in/sign-out';
import { sessionHasEnded } from '../../shell/sign-in/sign-up-offer';
import { isGuest } from '../../store/roles';
import { controlView } from './control-view';
import { dataCopy } from './data-copy';
import { howYouWork } from './how-you-work';
import { introduction } from './introduction';
import { permissionsCard } from './permissions';
import { professionStudy } from './profession-study';
import { profileCard } from './profile-card';
import { signInMethods } from './sign-in-methods';
import { userAssets } from './user-assets';

/**
 * Drawn in this order. The profile, the permissions, the data copy and the ways to sign in are not
 * in the list, because they stay on screen after the session has ended.
 */
const cards = [controlView, professionStudy, userAssets, howYouWork, introduction];
const signingOut = busy(redrawScreen);

/** Who the user is to the platform, what that allows, and all that the account keeps about them. */
rooms.account.content = () => html`
  ${sessionHasEnded() ? sessionEndedNote() : nothing}
  <h2>${t('accountSectionIdentity')}</h2>
  ${profileCard.view()}
  ${permissionsCard()}
  ${dataCopy()}
  ${signInMethods.view()}
  ${sessionHasEnded() ? nothing : cards.map((card) => card.view())}
  ${isGuest() ? nothing : signOutSection()}`;

// The loads run side by side and none is awaited, so a slow one holds up no other.
rooms.account.onOpen = () => {
  for (const part of [signInMethods, profileCard, ...cards]) void part.load();
};

/** Signing out would be another way on, but takes what stands on the device alone. */
function sessionEndedNote() {
  return html`<section class="card warn" role="status">
    <p>${t('sessionEnded')}</p>
    <button class="btn main wide" @click=${() => showScreen('login')}>${t('login')}</button>
  </section>`;
}

function signOutSection() {
  return html`<h2>${t('accountSectionSignout')}</h2>
    ${busyButton(signingOut, {
      id: 'logout',
      label: t('logout'),
      busyLabel: t('logoutWorking'),
      look: 'danger',
      onTap: () => signingOut.run(doLogout),
    })}`;
}
