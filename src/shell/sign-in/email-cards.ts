import { html, nothing, type TemplateResult } from 'lit-html';
import { onAccountChange } from '../../store/account';
import { isGuest } from '../../store/roles';
import { openField } from '../kit/folding';
import { formCard } from '../kit/form-card';
import { icon } from '../kit/icon';
import { t } from '../kit/language';
import { byId } from '../kit/page';
import { openAddress } from '../open-address';
import { currentScreen, redrawScreen, showScreen } from '../screens';
import type { TextKey } from '../strings';
import { loginEmailSigninFlow } from './by-email';
import { registerForm } from './register-form';
import { offersSignUp } from './sign-up-offer';

/** A form that the button above it opens and closes. */
interface FoldedCard {
  toggle: string;
  card: string;
  title: TextKey;
  content: () => unknown;
  /** Only for who has no account here yet. */
  signUp?: boolean;
  open: boolean;
}

const signInForm = formCard({
  ids: { form: 'loginEmailForm', send: 'loginEmailGo', status: 'loginEmailStatus' },
  texts: { send: 'login', sending: 'signinWorking' },
  fields: () => [
    { id: 'loginEmail', name: 'email', label: t('email'), type: 'email', autocomplete: 'email' },
    { id: 'loginPass', name: 'password', label: t('password'), type: 'password', autocomplete: 'current-password' },
    { id: 'loginTotp', name: 'totp', label: t('totpLabel'), type: 'code', autocomplete: 'one-time-code' },
  ],
  send: loginEmailSigninFlow,
  redraw: redrawScreen,
});

const signIn: FoldedCard = {
  toggle: 'loginEmailSigninToggle',
  card: 'loginEmailSigninCard',
  title: 'emailSignin',
  content: () => html`${signInForm.view()}
    <button id="loginForgot" class="quiet" @click=${openForgotPassword}>${t('forgotPassword')}</button>`,
  open: false,
};

const registration: FoldedCard = {
  toggle: 'loginEmailRegisterToggle',
  card: 'loginRegCard',
  title: 'registerByEmail',
  content: registerForm({
    form: 'loginRegForm',
    send: 'loginRegGo',
    status: 'loginRegStatus',
    name: 'loginRegName',
    email: 'loginRegEmail',
    password: 'loginRegPass',
    businessName: 'loginRegBiz',
  }).view,
  signUp: true,
  open: false,
};

const cards = [signIn, registration];

onAccountChange(() => {
  for (const card of cards) card.open = false;
});

/** Signing in and registering by e-mail, each behind its button. The first may be the next thing to do. */
export function emailCards(main: boolean): TemplateResult[] {
  return cards.map((card) => folded(card, main && card === signIn));
}

/** While a form is open, its own button is the next thing to do. */
export function isEmailCardOpen(): boolean {
  return cards.some(({ open }) => open);
}

/** Brings the form that opens an account into view; who is signed in is never led there. */
export function openRegisterCard(): void {
  if (!isGuest()) return;
  const inAccountRoom = currentScreen === 'room' && document.getElementById('regName');
  if (inAccountRoom) {
    openField(inAccountRoom);
    return;
  }
  if (currentScreen !== 'login') showScreen('login');
  unfold(registration, true);
}

function folded(part: FoldedCard, main: boolean): TemplateResult {
  const { toggle, card, title, content, signUp, open } = part;
  const mark = signUp ? '1' : nothing;
  return html`<div class=${open ? 'card' : ''} ?hidden=${signUp && !offersSignUp()}>
    <button
      id=${toggle}
      class="btn wide ${main ? 'main' : ''}"
      data-signup=${mark}
      aria-expanded=${String(open)}
      aria-controls=${card}
      @click=${() => unfold(part, !part.open)}
    >${t(title)}${open ? icon('down', 'open') : nothing}</button>
    <div id=${card} data-signup=${mark} ?hidden=${!open}>${content()}</div>
  </div>`;
}

function unfold(part: FoldedCard, open: boolean): void {
  part.open = open;
  redrawScreen();
  if (!open) return;
  byId(part.card).querySelector('input')?.focus({ preventScroll: true });
  // The fields need the room that the keyboard leaves.
  byId(part.toggle).scrollIntoView();
}

/** The platform helps with a forgotten password on a page of its own. */
function openForgotPassword(): void {
  openAddress('/login?forgot=1');
}
