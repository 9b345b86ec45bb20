import { accountMark } from '../../store/account';
import type { Label } from '../../store/app-state';
import { state } from '../../store/live-state';
import { ownRecords } from '../../store/owner';
import { save } from '../../store/persistence';
import { isGuest } from '../../store/roles';
import { loadWorkspaces } from '../../store/stored/lists';
import { parseJson, recordsOf } from '../../util/record';
import { textOf } from '../../util/text';
import { nowIso } from '../../util/time';
import { t } from '../kit/language';
import { toast } from '../kit/toast';
import type { AccountField, AccountUser } from './account-field';

/**
 * The account's workspaces come first. Those that only this device knows stay, and the account gets them too. Who made them
 * was told if it did not.
 */
export const workspaces: AccountField = () => join;

let sending: Promise<unknown> = Promise.resolve();

/**
 * Gives the account what this device has added. Its list is replaced as a whole, so the others in it are read first, and
 * one save waits for the other. Gives whether the account has it.
 */
export function saveWorkspacesToPlatform(): Promise<boolean> {
  const sameAccount = accountMark();
  const next = sending.then(async () => {
    if (isGuest() || !window.BexaroPlatform || !sameAccount()) return false;
    try {
      const user = (await window.BexaroPlatform?.me())?.user;
      if (!user) throw new Error('The account says nothing of itself');
      if (sameAccount()) await join(user);
      return sameAccount();
    } catch {
      if (sameAccount()) toast(t('workspaceSavedLocalOnly'));
      return false;
    }
  });
  sending = next;
  return next;
}

async function join({ workspaces: stored }: AccountUser): Promise<void> {
  const held = recordsOf(Array.isArray(stored) ? stored : parseJson(textOf(stored)));
  const known = loadWorkspaces(held).map(fieldsOf);
  // A list without one that can be used says nothing about those of the device.
  if (held.length > 0 && known.length === 0) return;
  const onlyHere = state.workspaces.filter(({ id }) => known.every((other) => other.id !== id));
  const joined = [...known, ...onlyHere];
  if (JSON.stringify(joined) !== JSON.stringify(state.workspaces)) {
    state.workspaces = joined;
    save();
  }
  // Everybody on the phone sees them all, but nobody's go to the account of another.
  const unsent = ownRecords(onlyHere).map(fieldsOf);
  if (unsent.length > 0) await window.BexaroPlatform?.saveWorkspaces([...known, ...unsent]);
}

function fieldsOf({ id, name, createdAt }: Label): Label {
  return { id, name, createdAt: createdAt || nowIso() };
}
