import { syncQuietly } from '../../chat/quiet-sync';
import { toastSaved } from '../../shell/kit/toast';
import { renderAll } from '../../shell/redraw';
import type { TextKey } from '../../shell/strings';
import { isGuest } from '../../store/roles';

/** Shows what was done with a conversation, and tells the account at once: the phone may be given away before it is used again. */
export function finish(outcome?: TextKey): void {
  if (outcome) toastSaved(outcome);
  renderAll();
  if (!isGuest()) void syncQuietly();
}
