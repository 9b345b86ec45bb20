import { state } from '../store/live-state';
import { shownRole } from '../store/roles';
import { t } from './kit/language';

export function roleLabel(): string {
  const role = shownRole();
  if (role === 'admin') return t('roleAdmin');
  return role === 'user' ? t('roleUser') : t('roleGuest');
}

/** The name by which the app shows the account. */
export function displayName(): string {
  return state.userName.trim() || t('guestName');
}
