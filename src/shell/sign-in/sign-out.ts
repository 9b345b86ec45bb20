import { html, nothing } from 'lit-html';
import { accountMark } from '../../store/account';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { isGuest } from '../../store/roles';
import { sendingAll, waitingChanges } from '../../store/sync/local-changes';
import { signOutWipe } from '../../store/wipes';
import { wait } from '../../util/async';
import { sendUnsent } from '../kit/account/unsent';
import { confirmDialog } from '../kit/dialogs';
import { t } from '../kit/language';
import { pairs } from '../kit/pairs';
import { startAnew } from '../start-anew';
import { findOnlyHere, type OnlyHere } from './only-here';

/** How long the last sync round may keep somebody who wants to leave. */
const LAST_ROUND_MS = 10_000;
const NEXT_TRY_MS = 200;

/**
 * Ends the session and takes everything from the device. What is still on its way to the account goes out first; where
 * something would be lost all the same, the user decides.
 */
export async function doLogout(): Promise<void> {
  const sameAccount = accountMark();
  await Promise.race([sendAll(), wait(LAST_ROUND_MS)]);
  // Somebody else may have signed in meanwhile, and stays.
  const isStillWanted = () => sameAccount() || isGuest();
  if (!isStillWanted() || !(await agreesToLose(await findOnlyHere())) || !isStillWanted()) return;
  await (window.BexaroPlatform?.logout() ?? signOutWipe());
  state.seenLogin = false;
  save();
  startAnew('login', 'logoutDone');
}

async function sendAll(): Promise<void> {
  await Promise.all([sendingAll(sendWaitingChanges), sendUnsent()]);
  // Some of it waited for a conversation that the account has only now.
  await sendUnsent();
}

/** Whatever goes wrong here stops nobody from signing out. */
async function sendWaitingChanges(): Promise<void> {
  const platform = window.BexaroPlatform;
  const latest = Date.now() + LAST_ROUND_MS;
  while (platform && waitingChanges().length > 0 && Date.now() < latest) {
    const round = await platform.syncNow().catch(() => undefined);
    // A round that runs already may have begun before the last change.
    if (!round || round.ok || round.reason !== 'ALREADY_RUNNING') return;
    await wait(NEXT_TRY_MS);
  }
}

async function agreesToLose({ own, others }: OnlyHere): Promise<boolean> {
  if (own.length === 0 && others === 0) return true;
  const question = html`
    ${
      own.length
        ? html`${t('logoutDeletes')} ${pairs(own.map(({ name, n }) => ({ label: t(name), value: String(n) })))}`
        : nothing
    }
    ${others ? t('logoutDeletesOthers', { n: others }) : nothing}`;
  return confirmDialog(t('logout'), question, t('logout'), 'danger');
}
