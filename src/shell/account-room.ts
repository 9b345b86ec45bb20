import { html } from 'lit-html';
import { isGuest } from '../store/roles';
import { t } from './kit/language';
import { emptyNote } from './kit/rows';
import { rooms } from './rooms';
import { showScreen } from './screens';

/** The account room; so far it leads a guest to the sign-in screen. */
rooms.account.content = () =>
  isGuest()
    ? html`<button class="btn main wide" @click=${() => showScreen('login')}>${t('login')}</button>`
    : emptyNote(t('blockedUnbuiltWhen'));
