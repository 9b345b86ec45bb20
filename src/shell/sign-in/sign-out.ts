import { accountMark } from '../../store/account';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { isGuest } from '../../store/roles';
import { waitingChanges } from '../../store/sync/local-changes';
import { signOutWipe } from '../../store/wipes';
import { wait } from '../../util/async';
import { startAnew } from '../start-anew';

/** How long the last sync round may keep somebody who wants to leave. */
const LAST_ROUND_MS = 10_000;
const NEXT_TRY_MS = 200;

/** Ends the session and takes the account's data from the device. What no sync round has sent yet is sent first. */
export async function doLogout(): Promise<void> {
  const sameAccount = accountMark();
  await Promise.race([sendWaitingChanges(), wait(LAST_ROUND_MS)]);
  // Somebody else has signed in meanwhile, and stays.
  if (!sameAccount() && !isGuest()) return;
  await (window.BexaroPlatform?.logout() ?? signOutWipe());
  state.seenLogin = false;
  save();
  startAnew('login', 'logoutDone');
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
