/*
 * Draws the sign-in part of the account room: the login button, the buttons of the outside
 * providers and the registration form. What appears depends on two questions asked anew at each
 * drawing, whether the user is a guest and whether sign-up is offered. Loading checks the provider
 * roads and refreshes the sign-up offer, while the view only reads what is known by then.
 */
import { html, nothing } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { folding } from '../../shell/kit/folding';
import { t } from '../../shell/kit/language';
import { redrawScreen, showScreen } from '../../shell/screens';
import { checkRoads, roadButton, roadStatus } from '../../shell/sign-in/by-browser';
import { registerForm } from '../../shell/sign-in/register-form';
import { offersSignUp, refreshSignupVisibilityFromPlatform } from '../../shell/sign-in/sign-up-offer';
import { isGuest } from '../../store/roles';

/**
 * Made once for the module, so every redraw shows the same form object instead of building a new
 * one.
 */
const registration = registerForm({
  form: 'regForm',
  send: 'regGo',
  status: 'regStatus',
  name: 'regName',
  email: 'regEmail',
  password: 'regPass',
  businessName: 'regBiz',
});

/**
 * Its id matches the card in the view, whose element reaches it through registering.watch.
 */
const registering = folding({ id: 'regCard', opener: 'registerByEmail', icon: 'mail', redraw: redrawScreen });

/** Every way to sign in; a guest also finds those that open an account. */
export const signInMethods = {
  // Neither check is awaited; the view can be drawn before the answers are in.
  load(): void {
    checkRoads();
    void refreshSignupVisibilityFromPlatform();
  },

  // A signed-in user gets only the sign-in buttons of the providers; login, registration and the
  // buttons in mode 'signup' are for guests. The registration card stays in the page while folded
  // and is merely hidden, and its opener is drawn only during that time.
  view: () => html`
    <h2>${t('accountSectionSignin')}</h2>
    ${isGuest() ? html`<button class="btn main wide" @click=${() => showScreen('login')}>${t('login')}</button>` : nothing}
    ${offersSignUp() ? html`<p class="or">${t('orContinueWith')}</p>` : nothing}
    ${roadButton('google', { label: 'googleSignin', signUp: true })}
    ${isGuest() ? roadButton('google', { label: 'googleSignup', mode: 'signup', signUp: true }) : nothing}
    ${roadStatus('google', 'googleStatus')}
    ${
      isGuest()
        ? html`<p class="or" data-signup="1">${t('registerTitle')}</p>
            ${registering.isFolded() ? registering.button() : nothing}
            <div id="regCard" class="card" data-signup="1" ?hidden=${registering.isFolded()} ${ref(registering.watch)}>
              ${registration.view()}
            </div>`
        : nothing
    }
    ${offersSignUp() ? html`<p class="or">${t('orContinueWith')}</p>` : nothing}
    ${roadButton('facebook', { label: 'facebookSignin' })}
    ${isGuest() ? roadButton('facebook', { label: 'facebookSignup', mode: 'signup', signUp: true }) : nothing}
    ${roadButton('github', { label: 'githubSignin' })}
    ${isGuest() ? roadButton('github', { label: 'githubSignup', mode: 'signup', signUp: true }) : nothing}
    ${roadStatus('provider', 'providerStatus')}`,
};
