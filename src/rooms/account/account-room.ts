import { html, nothing } from 'lit-html';
import { busy, busyButton } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { rooms } from '../../shell/rooms';
import { redrawScreen, showScreen } from '../../shell/screens';
import { checkRoads, roadButton, roadStatus } from '../../shell/sign-in/by-browser';
import { registerForm } from '../../shell/sign-in/register-form';
import { doLogout } from '../../shell/sign-in/sign-out';
import { offersSignUp, refreshSignupVisibilityFromPlatform } from '../../shell/sign-in/sign-up-offer';
import { isGuest } from '../../store/roles';

const registration = registerForm({
  form: 'regForm',
  send: 'regGo',
  status: 'regStatus',
  name: 'regName',
  email: 'regEmail',
  password: 'regPass',
  businessName: 'regBiz',
});

const signingOut = busy(redrawScreen);

/** The account room; so far it holds the ways in and the way out. */
rooms.account.content = () => html`
  <h2>${t('accountSectionSignin')}</h2>
  ${isGuest() ? html`<button class="btn main wide" @click=${() => showScreen('login')}>${t('login')}</button>` : nothing}
  ${offersSignUp() ? html`<p class="or">${t('orContinueWith')}</p>` : nothing}
  ${roadButton('google', { label: 'googleSignin', signUp: true })}
  ${isGuest() ? roadButton('google', { label: 'googleSignup', mode: 'signup', signUp: true }) : nothing}
  ${roadStatus('google', 'googleStatus')}
  ${
    isGuest()
      ? html`<p class="or" data-signup="1">${t('registerTitle')}</p>
          <div class="card" data-signup="1">${registration.view()}</div>`
      : nothing
  }
  <p class="or">${t('orContinueWith')}</p>
  ${roadButton('facebook', { label: 'facebookSignin' })}
  ${isGuest() ? roadButton('facebook', { label: 'facebookSignup', mode: 'signup', signUp: true }) : nothing}
  ${roadButton('github', { label: 'githubSignin' })}
  ${isGuest() ? roadButton('github', { label: 'githubSignup', mode: 'signup', signUp: true }) : nothing}
  ${roadStatus('provider', 'providerStatus')}
  ${isGuest() ? nothing : signOutSection()}`;

rooms.account.onOpen = () => {
  checkRoads();
  void refreshSignupVisibilityFromPlatform();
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
