import { html } from 'lit-html';
import { noteFailure } from '../../shell/kit/account/told-failure';
import type { Busy } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import type { TextKey } from '../../shell/strings';
import { accountMark } from '../../store/account';

/** Reads the cards of a strip anew, which has a title. Only here does a failure say so: the user asked. */
export function refreshButton(task: Busy, label: TextKey, title: TextKey, load: () => Promise<unknown>) {
  const running = task.isRunning();
  const refresh = async () => {
    const sameAccount = accountMark();
    if (!(await load()) && sameAccount()) noteFailure(toast(t('connOffline')), task);
  };
  return html`<button
    class="quiet ${running ? 'is-disabled' : ''}"
    data-dec-refresh="1"
    aria-disabled=${String(running)}
    aria-label="${t(label)}: ${t(title)}"
    @click=${() => task.run(refresh)}
  >${t(label)}</button>`;
}
