import { accountMark } from '../../../store/account';
import type { AppSettings } from '../../../store/app-state';
import { state } from '../../../store/live-state';
import { save } from '../../../store/persistence';
import { isGuest } from '../../../store/roles';
import type { TextKey } from '../../strings';
import { t } from '../language';
import { toast, toastSaved } from '../toast';

/** The account's own copy of a setting. */
interface AccountCopy {
  /** Sends it; nothing without a platform client that can. */
  send: () => Promise<unknown> | undefined;
  /** What the user reads once it is on the account, when it can be on this device only, and when the account refused. */
  texts: Record<'saved' | 'local' | 'failed', TextKey>;
}

/** Keeps a change of settings on the device, whatever becomes of the account's copy. True when the account has it. */
export async function saveSetting(change: Partial<AppSettings>, account?: AccountCopy): Promise<boolean> {
  Object.assign(state.settings, change);
  save();
  if (!account) return false;
  const { send, texts } = account;
  const sending = isGuest() ? undefined : send();
  if (!sending) {
    toastSaved(texts.local);
    return false;
  }
  const sameAccount = accountMark();
  const saved = await sending.then(
    () => true,
    () => false,
  );
  if (sameAccount()) toast(t(saved ? texts.saved : texts.failed));
  return saved && sameAccount();
}
