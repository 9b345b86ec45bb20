import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import type { AccountField } from './account-field';

/** Whether a wipe asks for its owner. Who chose it on this device has settled it here. */
export const wipeProtection: AccountField = () => (user) => {
  const { settings } = state;
  const next = user.wipeProtection;
  if (typeof next !== 'boolean' || settings.wipeProtectionTouched || settings.wipeProtection === next) return;
  settings.wipeProtection = next;
  save();
};
