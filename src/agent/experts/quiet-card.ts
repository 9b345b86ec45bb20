import { html } from 'lit-html';
import { act } from '../../shell/kit/act';
import { busy } from '../../shell/kit/busy';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { remoteSource } from '../../shell/kit/remote-source';
import { redrawExperts } from './runs';

const mode = remoteSource(() => window.BexaroPlatform?.fetchQuietPrefs(), redrawExperts);
const digest = remoteSource(() => window.BexaroPlatform?.fetchQuietDigest(), redrawExperts);
const saving = busy(redrawExperts);

/** Quiet mode, by which what isn't urgent waits in a digest. */
export function quietCard() {
  const isBusy = saving.isRunning() || (mode.isLoading && mode.failure !== undefined);
  const deferred = digest.reply?.deferredCount ?? 0;
  return cardSection(
    { title: 'quietFollowupTitle' },
    html`<p class="meta">${t('quietFollowupSub')}</p>
      <button
        id="expertQuiet"
        class="btn wide ${isBusy ? 'is-disabled' : ''}"
        aria-disabled=${String(isBusy)}
        @click=${flip}
      >${mode.failure ? t('quietLoadFailed') : t(mode.reply?.enabled ? 'quietOn' : 'quietOff')}</button>
      <p class="meta" role="status">
        ${deferred > 0 ? `${t('quietDigestTitle')}: ${deferred}` : t('quietDeferredEmpty')}
      </p>`,
  );
}

export function loadQuiet(): void {
  void mode.load();
  void digest.load();
}

/** Who reads "try again" tries again, and switches nothing whose state nobody knows. */
function flip(): void {
  if (mode.failure) {
    if (!mode.isLoading) loadQuiet();
    redrawExperts();
    return;
  }
  void act(saving, {
    send: () => window.BexaroPlatform?.saveQuietPrefs({ enabled: !mode.reply?.enabled, until: null }),
    done: 'quietSaved',
    failed: 'quietLoadFailed',
    after: loadQuiet,
    unanswered: loadQuiet,
  });
}
