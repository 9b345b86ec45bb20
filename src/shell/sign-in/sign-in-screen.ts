import { html, nothing, render } from 'lit-html';
import { accountMark, onAccountChange } from '../../store/account';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { greetingKey, isGuest } from '../../store/roles';
import { type Busy, busy, busyButton } from '../kit/busy';
import { type Field, field } from '../kit/field';
import { t } from '../kit/language';
import { byId } from '../kit/page';
import { currentScreen, redrawScreen, screens, showScreen } from '../screens';
import type { TextKey } from '../strings';
import { type Answer, type FieldName, loginEmailRegisterFlow, loginEmailSigninFlow } from './by-email';

/** A form in a card, which the button above it opens and closes. */
interface FormCard {
  ids: Record<'toggle' | 'card' | 'send' | 'status', string>;
  texts: Record<'toggle' | 'send' | 'sending', TextKey>;
  fields: () => (Field & { name: FieldName })[];
  send: (typed: FormData) => Promise<Answer>;
  task: Busy;
  open: boolean;
  answer?: Answer | undefined;
}

const signIn: FormCard = {
  ids: {
    toggle: 'loginEmailSigninToggle',
    card: 'loginEmailSigninCard',
    send: 'loginEmailGo',
    status: 'loginEmailStatus',
  },
  texts: { toggle: 'emailSignin', send: 'login', sending: 'signinWorking' },
  fields: () => [
    { id: 'loginEmail', name: 'email', label: t('email'), type: 'email', autocomplete: 'email' },
    { id: 'loginPass', name: 'password', label: t('password'), type: 'password', autocomplete: 'current-password' },
    { id: 'loginTotp', name: 'totp', label: t('totpLabel'), type: 'code', autocomplete: 'one-time-code' },
  ],
  send: loginEmailSigninFlow,
  task: busy(redraw),
  open: false,
};

const registration: FormCard = {
  ids: { toggle: 'loginEmailRegisterToggle', card: 'loginRegCard', send: 'loginRegGo', status: 'loginRegStatus' },
  texts: { toggle: 'registerByEmail', send: 'register', sending: 'registerCreating' },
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
  task: busy(redraw),
  open: false,
};

/** Where a guest becomes a signed-in user, or goes on as a guest. */
screens.login.content = () => html`
  <div class="sign-in">
    <img id="loginAvatar" src="../avatar/figure.svg" alt="بكسارو" width="96" height="96">
    <h2 tabindex="-1">${t('appTitle')}</h2>
    <p id="loginGreeting">${t(greetingKey())}</p>
    <p class="sub">${t('loginSub')}</p>
    ${formCard(signIn, !signIn.open && !registration.open)}
    ${isGuest() ? formCard(registration) : nothing}
    <button id="loginGuest" class="btn bare wide" @click=${continueAsGuest}>${t('loginGuest')}</button>
    <p class="meta">${t('loginTerms')}</p>
  </div>`;

// What was typed here, passwords among it, belongs to whoever used the app until now.
onAccountChange(() => {
  for (const form of [signIn, registration]) Object.assign(form, { open: false, answer: undefined });
  render(nothing, byId('screen-login'));
});

function formCard(form: FormCard, main = false) {
  const { ids, texts, task, open, answer } = form;
  const shown = task.running ? undefined : answer;
  const status = task.running ? t(texts.sending) : shown && !shown.field ? shown.text() : nothing;
  return html`
    <button
      id=${ids.toggle}
      class="btn wide ${main ? 'main' : ''}"
      aria-expanded=${String(open)}
      aria-controls=${ids.card}
      @click=${() => toggle(form)}
    >${t(texts.toggle)}</button>
    <form id=${ids.card} class="card" novalidate ?hidden=${!open} @submit=${(event: Event) => submit(form, event)}>
      ${form.fields().map((each) => field({ ...each, error: shown?.field === each.name ? shown.text() : undefined }))}
      ${busyButton(task, { id: ids.send, label: t(texts.send), busyLabel: t(texts.sending) })}
      <p id=${ids.status} class="status ${shown?.ok ? 'ok' : ''}" role="status">${status}</p>
    </form>`;
}

function toggle(form: FormCard): void {
  form.open = !form.open;
  redraw();
  if (form.open) byId(form.ids.card).querySelector('input')?.focus();
}

function submit(form: FormCard, event: Event): void {
  event.preventDefault();
  const element = event.currentTarget as HTMLFormElement;
  const sameAccount = accountMark();
  void form.task.run(async () => {
    const answer = await form.send(new FormData(element));
    if (!sameAccount()) return;
    form.answer = answer;
    if (answer.field) element.querySelector<HTMLElement>(`[name=${answer.field}]`)?.focus();
  });
}

function continueAsGuest(): void {
  state.seenLogin = true;
  save();
  showScreen('home');
}

function redraw(): void {
  if (currentScreen === 'login') redrawScreen();
}
