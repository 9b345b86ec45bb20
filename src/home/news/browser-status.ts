import { html } from 'lit-html';
import { remoteSource, soundReply } from '../../shell/kit/account/remote-source';
import { byAmman } from '../../shell/kit/by-amman';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { mixedText, ownSentence } from '../../shell/kit/mixed-text';
import { failureNote } from '../../shell/kit/remote-view';
import { rowButton } from '../../shell/kit/rows';
import { openPlatform } from '../../shell/open-address';
import { redrawScreen } from '../../shell/screens';
import { isGuest } from '../../store/roles';
import { displayAmmanMoment } from '../../util/time';

const status = remoteSource(() => soundReply(window.BexaroPlatform?.fetchBrowserStatus()), redrawScreen);

export function loadBrowserStatus(): void {
  if (!isGuest()) void status.load();
}

/** Whether the browser in which the assistant works for the account is open. */
export function browserStatus() {
  return cardSection(
    { title: 'browserStatusTitle' },
    isGuest() ? html`<p class="meta">${t('browserGuest')}</p>` : known(),
  );
}

function known() {
  const refresh = () => {
    loadBrowserStatus();
    redrawScreen();
  };
  return html`
    <div role="status">${statusLines()}</div>
    <div class="buttons start">
      ${rowButton(t('browserRefresh'), refresh, { running: status.isLoading })}
      ${rowButton(t('browserOpen'), openPlatform)}
    </div>`;
}

function statusLines() {
  const { reply, told, isAwaited } = status;
  if (isAwaited || !(reply || told)) return html`<p class="meta">${t('accountLoading')}</p>`;
  if (!reply || told) return failureNote(t('browserLoadFailed'), status);
  const { active, lastActivityAt, lastSessionName } = reply;
  const lastActivity = byAmman(displayAmmanMoment(lastActivityAt)) || t('browserNeverActive');
  return html`
    <p>${t(active ? 'browserActive' : 'browserNoSession')}</p>
    <p class="meta">${ownSentence(`${t('browserLastActivity')}: ${lastActivity}`)}</p>
    ${active && lastSessionName ? html`<p class="meta">${mixedText(lastSessionName)}</p>` : ''}`;
}
