import { html, nothing } from 'lit-html';
import { busy, busyButton } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { rooms } from '../../shell/rooms';
import { redrawScreen } from '../../shell/screens';
import { doLogout } from '../../shell/sign-in/sign-out';
import { isGuest } from '../../store/roles';
import { controlView } from './control-view';
import { dataCopyButton } from './data-copy';
import { howYouWork } from './how-you-work';
import { introduction } from './introduction';
import { permissionsCard } from './permissions';
import { professionStudy } from './profession-study';
import { profileCard } from './profile-card';
import { signInMethods } from './sign-in-methods';
import { userAssets } from './user-assets';

const cards = [controlView, professionStudy, userAssets, howYouWork, introduction];
const signingOut = busy(redrawScreen);

/** Who the user is to the platform, what that allows, and all that the account keeps about them. */
rooms.account.content = () => html`
  <h2>${t('accountSectionIdentity')}</h2>
  ${profileCard.view()}
  ${permissionsCard()}
  ${dataCopyButton()}
  ${signInMethods.view()}
  ${cards.map((card) => card.view())}
  ${isGuest() ? nothing : signOutSection()}`;

rooms.account.onOpen = () => {
  for (const part of [signInMethods, profileCard, ...cards]) void part.load();
};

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
