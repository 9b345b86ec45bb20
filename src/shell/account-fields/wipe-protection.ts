import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { hasMethod } from '../wipe-gate/wipe-gate';
import type { AccountField } from './account-field';

/**
 * Whether a wipe asks for its owner. Who chose it on this device has settled it here, and so has who set up a way to
 * ask: else anybody would lift the protection by signing in.
 */
export const wipeProtection: AccountField = () => (user) => {
  const { settings } = state;
  const next = user.wipeProtection;
  if (typeof next !== 'boolean' || settings.wipeProtectionTouched || settings.wipeProtection === next) return;
  if (!next && hasMethod()) return;
  settings.wipeProtection = next;
  save();
};
