import { accountMark } from '../../store/account';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { isGuest } from '../../store/roles';
import { loadWorkspaces } from '../../store/stored/lists';
import { parseJson, recordsOf } from '../../util/record';
import { textOf } from '../../util/text';
import { nowIso } from '../../util/time';
import { t } from '../kit/language';
import { toast } from '../kit/toast';
import type { AccountField } from './account-field';

/** The account's workspaces come first. Those that only this device knows stay, and the account gets them too. */
export const workspaces: AccountField =
  () =>
  async ({ workspaces: stored }) => {
    const held = recordsOf(Array.isArray(stored) ? stored : parseJson(textOf(stored)));
    const known = loadWorkspaces(held).map(({ id, name, createdAt }) => ({
      id,
      name,
      createdAt: createdAt || nowIso(),
    }));
    // A list without one that can be used says nothing about those of the device.
    if (held.length > 0 && known.length === 0) return;
    const onlyHere = state.workspaces.filter(({ id }) => known.every((other) => other.id !== id));
    const joined = [...known, ...onlyHere];
    if (JSON.stringify(joined) !== JSON.stringify(state.workspaces)) {
      state.workspaces = joined;
      save();
    }
    if (onlyHere.length > 0 && !(await saveWorkspacesToPlatform())) throw new Error('The account lacks workspaces');
  };

/** Sends the device's whole list, also after each change of it. Gives whether the account has it. */
export async function saveWorkspacesToPlatform(): Promise<boolean> {
  if (isGuest()) return false;
  const sameAccount = accountMark();
  try {
    await window.BexaroPlatform?.saveWorkspaces(state.workspaces);
    return window.BexaroPlatform !== undefined;
  } catch {
    if (sameAccount()) toast(t('workspaceSavedLocalOnly'));
    return false;
  }
}
