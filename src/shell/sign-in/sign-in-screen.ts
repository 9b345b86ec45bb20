import { html, nothing, type TemplateResult } from 'lit-html';
import { onAccountChange } from '../../store/account';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { greetingKey, isGuest } from '../../store/roles';
import { formCard } from '../kit/form-card';
import { icon } from '../kit/icon';
import { t } from '../kit/language';
import { byId } from '../kit/page';
import { currentScreen, redrawScreen, screens, showScreen } from '../screens';
import type { TextKey } from '../strings';
import { loginEmailRegisterFlow, loginEmailSigninFlow } from './by-email';

/** A form that the button above it opens and closes. */
interface Folded {
  toggle: string;
  card: string;
  title: TextKey;
  form: { view: () => TemplateResult };
  open: boolean;
}

const signIn: Folded = {
  toggle: 'loginEmailSigninToggle',
  card: 'loginEmailSigninCard',
  title: 'emailSignin',
  form: formCard({
    ids: { form: 'loginEmailForm', send: 'loginEmailGo', status: 'loginEmailStatus' },
    texts: { send: 'login', sending: 'signinWorking' },
    fields: () => [
      { id: 'loginEmail', name: 'email', label: t('email'), type: 'email', autocomplete: 'email' },
      { id: 'loginPass', name: 'password', label: t('password'), type: 'password', autocomplete: 'current-password' },
      { id: 'loginTotp', name: 'totp', label: t('totpLabel'), type: 'code', autocomplete: 'one-time-code' },
    ],
    send: loginEmailSigninFlow,
    redraw,
  }),
  open: false,
};

const registration: Folded = {
  toggle: 'loginEmailRegisterToggle',
  card: 'loginRegCard',
  title: 'registerByEmail',
  form: formCard({
    ids: { form: 'loginRegForm', send: 'loginRegGo', status: 'loginRegStatus' },
    texts: { send: 'register', sending: 'registerCreating' },
    fields: () => [
      { id: 'loginRegName', name: 'name', label: t('yourName'), autocomplete: 'name', hint: t('nameFormatHint') },
      {
        id: 'loginRegEmail',
        name: 'email',
        label: t('email'),
        type: 'email',
        autocomplete: 'email',
        hint: t('emailFormatHint'),
      },
      { id: 'loginRegPass', name: 'password', label: t('password'), type: 'password', autocomplete: 'new-password' },
      { id: 'loginRegBiz', name: 'businessName', label: `${t('businessName')} *`, autocomplete: 'organization' },
    ],
    send: loginEmailRegisterFlow,
    redraw,
  }),
  open: false,
};

/** Where a guest becomes a signed-in user, or goes on as a guest. */
screens.login.content = () => html`
  <div class="sign-in">
    <img id="loginAvatar" src="../avatar/figure.svg" alt="بكسارو" width="96" height="96">
    <h1 tabindex="-1">${t('appTitle')}</h1>
    <p id="loginGreeting">${t(greetingKey())}</p>
    <p class="sub">${t('loginSub')}</p>
    ${folded(signIn, !signIn.open && !registration.open)}
    ${isGuest() ? folded(registration) : nothing}
    <button id="loginGuest" class="btn bare wide" @click=${continueAsGuest}>${t('loginGuest')}</button>
    <p class="meta">${t('loginTerms')}</p>
  </div>`;

onAccountChange(() => {
  signIn.open = false;
  registration.open = false;
  redraw();
});

function folded(part: Folded, main = false) {
  const { toggle, card, title, form, open } = part;
  return html`<div class=${open ? 'card' : ''}>
    <button
      id=${toggle}
      class="btn wide ${main ? 'main' : ''}"
      aria-expanded=${String(open)}
      aria-controls=${card}
      @click=${() => unfold(part)}
    >${t(title)}${open ? icon('down', 'open') : nothing}</button>
    <div id=${card} ?hidden=${!open}>${form.view()}</div>
  </div>`;
}

function unfold(part: Folded): void {
  part.open = !part.open;
  redraw();
  if (!part.open) return;
  byId(part.card).querySelector('input')?.focus({ preventScroll: true });
  // The fields need the room that the keyboard leaves.
  byId(part.toggle).scrollIntoView();
}

function continueAsGuest(): void {
  state.seenLogin = true;
  save();
  showScreen('home');
}

function redraw(): void {
  if (currentScreen === 'login') redrawScreen();
}
