import { greetingKey } from '../store/roles';
import { t } from './kit/language';
import { byId } from './kit/page';

/** Greets the account in use. */
export function applyWelcomeTitle(): void {
  byId('welcomeTitle').textContent = t(greetingKey());
}
