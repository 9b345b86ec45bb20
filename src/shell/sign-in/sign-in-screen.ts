import { html } from 'lit-html';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { greetingKey } from '../../store/roles';
import { t } from '../kit/language';
import { signInDoor } from '../kit/sign-in-door';
import { screens, showScreen } from '../screens';
import { checkRoads, isClosed, roadButton, roadStatus } from './by-browser';
import { emailCards, isEmailCardOpen } from './email-cards';
import { refreshSignupVisibilityFromPlatform, sessionHasEnded } from './sign-up-offer';

/** Where a guest becomes a signed-in user, or goes on as a guest. */
screens.login.content = () => {
  const next = isEmailCardOpen() ? 'form' : isClosed('google') ? 'email' : 'google';
  return html`<div class="sign-in">
    <img id="loginAvatar" src="../avatar/figure.svg" lang="ar" alt="بكسارو" width="72" height="72">
    <h1 tabindex="-1">${t('appTitle')}</h1>
    <p id="loginGreeting">${t(greetingKey())}</p>
    <p class="sub">${t('loginSub')}</p>
    ${roadButton('google', { id: 'loginGoogle', label: 'loginGooglePrimary', signUp: true, main: next === 'google' })}
    ${roadStatus('google', 'loginGoogleStatus')}
    <p class="or">${t('orWord')}</p>
    ${emailCards(next === 'email')}
    ${roadButton('facebook', { id: 'loginFacebook', label: 'facebookSignin' })}
    ${roadButton('github', { id: 'loginGithub', label: 'githubSignin' })}
    ${roadStatus('provider', 'loginProviderStatus')}
    <button id="loginGuest" class="btn bare wide" @click=${continueAsGuest}>${t('loginGuest')}</button>
    <p class="meta">${t('loginTerms')}</p>
  </div>`;
};

screens.login.onOpen = () => {
  checkRoads();
  void refreshSignupVisibilityFromPlatform();
};

signInDoor.open = () => showScreen('login');

function continueAsGuest(): void {
  // The words of the account wait for its next sign-in: whoever goes on may be somebody else.
  if (sessionHasEnded()) window.BexaroBridge.setRole('guest');
  state.seenLogin = true;
  save();
  showScreen('home');
}
