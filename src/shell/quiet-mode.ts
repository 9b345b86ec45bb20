import { html, nothing } from 'lit-html';
import { isGuest } from '../store/roles';
import { accountSwitch } from './kit/account/account-switch';
import { remoteSource } from './kit/account/remote-source';
import { t } from './kit/language';
import { redrawScreen } from './screens';
import { noteWaitingChange } from './waiting-changes';

/* Quiet mode, by which what isn't urgent waits in a digest. More than one screen shows and switches it. */

/** Whether it is on, and until when. */
export const quietMode = remoteSource(() => window.BexaroPlatform?.fetchQuietPrefs(), redrawScreen);
const digest = remoteSource(() => window.BexaroPlatform?.fetchQuietDigest(), redrawScreen);

export async function loadQuiet(): Promise<void> {
  if (!isGuest()) await Promise.all([quietMode.load(), digest.load()]);
}

interface QuietToggle {
  id: string;
  /** When quiet mode ends that is switched on; null, or no word of it, for no end. */
  end: () => { until?: string | null };
  reload: () => Promise<unknown>;
}

export function quietToggle({ id, end, reload }: QuietToggle) {
  const toggle = accountSwitch({
    source: quietMode,
    isOn: (reply) => Boolean(reply?.enabled),
    send: (enabled) => window.BexaroPlatform?.saveQuietPrefs({ enabled, ...(enabled ? end() : { until: null }) }),
    reload: () => {
      noteWaitingChange();
      return reload();
    },
    texts: { saved: 'quietSaved', failed: 'quietLoadFailed' },
  });
  return () => {
    const isOff = isGuest() || toggle.isBusy();
    const known = quietMode.told ? 'quietLoadFailed' : toggle.isOn() ? 'quietOn' : 'quietOff';
    return html`<button
      id=${id}
      class="btn wide ${isOff ? 'is-disabled' : ''}"
      ?disabled=${isGuest()}
      aria-disabled=${String(isOff)}
      @click=${toggle.flip}
    >${t(isGuest() ? 'quietGuest' : known)}</button>`;
  };
}

/** How much waits, once that is known. */
export function digestLine() {
  const isKnown = isGuest() || digest.reply !== undefined;
  const waiting = digest.reply?.deferredCount ?? 0;
  const told = waiting > 0 ? `${t('quietDigestTitle')}: ${waiting}` : t('quietDeferredEmpty');
  return html`<p class="meta" role="status">${isKnown ? told : nothing}</p>`;
}
