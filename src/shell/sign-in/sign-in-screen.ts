import { html, nothing, render } from 'lit-html';
import { accountMark, onAccountChange } from '../../store/account';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { greetingKey, isGuest } from '../../store/roles';
import { type Busy, busy, busyButton } from '../kit/busy';
import { type Field, field } from '../kit/field';
import { icon } from '../kit/icon';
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
    <h1 tabindex="-1">${t('appTitle')}</h1>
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
  redraw();
});

function formCard(form: FormCard, main = false) {
  const { ids, texts, task, open, answer } = form;
  const shown = task.running ? undefined : answer;
  const status = task.running ? t(texts.sending) : shown && !shown.field ? shown.text() : nothing;
  return html`<div class=${open ? 'card' : ''}>
    <button
      id=${ids.toggle}
      class="btn wide ${main ? 'main' : ''}"
      aria-expanded=${String(open)}
      aria-controls=${ids.card}
      @click=${() => toggle(form)}
    >${t(texts.toggle)}${open ? icon('down', 'open') : nothing}</button>
    <form id=${ids.card} novalidate ?hidden=${!open} @submit=${(event: SubmitEvent) => submit(form, event)}>
      ${form.fields().map((each) => field({ ...each, error: shown?.field === each.name ? shown.text() : undefined }))}
      ${busyButton(task, { id: ids.send, label: t(texts.send), busyLabel: t(texts.sending) })}
      <p id=${ids.status} class=${shown?.ok ? 'ok' : ''} role="status" dir="auto">${status}</p>
    </form>
  </div>`;
}

function toggle(form: FormCard): void {
  form.open = !form.open;
  redraw();
  if (!form.open) return;
  byId(form.ids.card).querySelector('input')?.focus({ preventScroll: true });
  // The fields need the room that the keyboard leaves.
  byId(form.ids.toggle).scrollIntoView();
}

function submit(form: FormCard, event: SubmitEvent): void {
  event.preventDefault();
  // Away from the text field, so that the keyboard closes and the outcome can be seen.
  event.submitter?.focus();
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
