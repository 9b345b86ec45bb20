import { accountMark } from '../../store/account';
import { isGuest } from '../../store/roles';
import { once } from '../kit/once';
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
export function pullProfile(): Promise<boolean> {
  return pullFields([profile]).catch(() => false);
}

async function pullFields(pulled: AccountField[]): Promise<boolean> {
  if (isGuest()) return false;
  const sameAccount = accountMark();
  const answers = pulled.map((field) => field());
  const user = (await window.BexaroPlatform?.me())?.user;
  if (!user || !sameAccount()) return false;
  const settling = Promise.allSettled(answers.map(async (take) => take(user)));
  redrawScreen();
  return (await settling).every(({ status }) => status === 'fulfilled');
}
