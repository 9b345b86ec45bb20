/*
 * Asks the platform once for the signed-in user and lets several account fields take their part of
 * that answer. The shared pull runs on redraw, and the profile can also be pulled alone. An answer
 * is dropped when it holds no user or the account has changed since the request.
 */
import { accountMark } from '../../store/account';
import { isGuest } from '../../store/roles';
import { once } from '../kit/account/once';
import { noteRead } from '../kit/account/opening-reads';
import { type Came, cameOf, cameWhole } from '../kit/account/tried-again';
import { onRedraw } from '../redraw';
import { redrawScreen } from '../screens';
import type { AccountField } from './account-field';
import { dialect } from './dialect';
import { profile } from './profile';
import { wipeProtection } from './wipe-protection';
import { workspaces } from './workspaces';

/** One request serves them all. */
const fields: AccountField[] = [profile, dialect, workspaces, wipeProtection];
onRedraw(once(() => pullFields(fields)));

/** Reads the profile anew. Gives whether the answer came and still counts. */
export function pullProfile(): Promise<Came> {
  noteRead(pullProfile);
  return pullFields([profile]).catch(cameOf);
}

async function pullFields(pulled: AccountField[]): Promise<Came> {
  if (isGuest()) return undefined;
  const sameAccount = accountMark();
  // Called before the request, so that a field can note its state now and compare it when the
  // answer comes.
  const answers = pulled.map((field) => field());
  const user = (await window.BexaroPlatform?.me())?.user;
  if (!user || !sameAccount()) return undefined;
  const taken = answers.map(async (take) => take(user));
  // Waits for fields that still send something, while the redraw below already shows what was
  // taken at once.
  const settling = Promise.all(taken.map((one) => one.then(() => true, cameOf)));
  redrawScreen();
  return cameWhole(await settling);
}
