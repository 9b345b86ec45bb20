/*
 * Builds the cards and buttons that stand under a message: permissions to connect, a retry after a
 * failure, suggested prompts, self-check results and pages of other sites. The templates attach no
 * listeners; what a tap needs travels in `data-` attributes, so renaming one breaks its button
 * without a type error. `connectCard` and `failureCard` share one button, whose label is chosen
 * from the name of the permission.
 */
import { html, nothing } from 'lit-html';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { mixedText } from '../shell/kit/mixed-text';
import type { TextKey } from '../shell/strings';
import type { ChatMessage, ProfessionButton, SelfCheckItem } from '../store/app-state';
import { foreignHost } from '../util/platform-origin';
import { consentAddress } from './connect-address';
import type { ConnectAction } from './connect-links';
import { connectionCard } from './connection-card';
import { type FailureMatch, needOfFailure } from './failures';

/** What a permission is for, by the words that its name holds. */
const connectLabels: [need: RegExp, label: TextKey][] = [
  [/(?:^|[,._-])g?mail(?:$|[,._-])/i, 'connectMailBtn'],
  [/calendar/i, 'connectCalendarBtn'],
  [/drive/i, 'connectFilesBtn'],
  [/contact|people/i, 'connectContactsBtn'],
  [/./, 'connectPermissionBtn'],
];

/**
 * The first pattern that matches wins, so the catch-all has to stay last. 'gmail.readonly' gives
 * the mail label; 'mailbox' does not, as a letter follows 'mail', and falls to the general
 * permission label. An empty need matches no pattern, not even the last, and gets the account
 * label.
 */
export function connectLabelForNeed(need: string): string {
  return t(connectLabels.find(([words]) => words.test(need))?.[1] ?? 'connectAccountBtn');
}

/**
 * With a host given, the button takes the secondary style.
 */
export function connectCard({ url, need, host }: ConnectAction) {
  return html`<div class="connect-card">
    ${connectButton(url, need, host !== undefined)}
    ${host ? html`<p class="m-meta meta"><bdi dir="ltr">${host}</bdi></p>` : nothing}
  </div>`;
}

/** What helps after a failure: the same request again, or the permission that it lacked. */
export function failureCard(failure: FailureMatch, question: ChatMessage | undefined) {
  // A missing permission would still be missing at a second try, so that kind gets no retry.
  const retry = failure.kind !== 'scope' && question !== undefined;
  const need = failure.kind === 'failed' || failure.kind === 'scope' ? needOfFailure(failure) : '';
  // A 'failed' match can have both a question and a need: then retry comes first and the
  // permission button turns secondary.
  if (!retry && !need) return nothing;
  return html`<div class="connect-card fail-card">
    ${
      retry
        ? html`<button class="connect-btn" data-retry-cmd=${question.text} data-retry-msg=${question.id}>
            ${t('retry')}
          </button>`
        : nothing
    }
    ${need ? connectButton(consentAddress(need), need, retry) : nothing}
  </div>`;
}

/**
 * An empty need leaves the attribute out altogether instead of writing it empty.
 */
function connectButton(url: string, need: string, secondary = false) {
  return html`<button
    class="connect-btn ${secondary ? 'secondary' : ''}"
    data-connect-url=${url}
    data-connect-need=${need || nothing}
  >${connectLabelForNeed(need)}</button>`;
}

/** What a reply brings to be tapped or filled in. */
export function chatControls({ id, professionButtons, selfCheck, connections, addresses }: ChatMessage) {
  // Empty lists pass this check but draw no card below.
  if (!professionButtons && !selfCheck && !connections && !addresses) return nothing;
  return html`
    ${professionButtons?.length ? html`<div class="profession-btns">${professionButtons.map(professionButton)}</div>` : nothing}
    ${selfCheck?.length ? selfCheckCard(selfCheck) : nothing}
    ${connections?.map((connection) => connectionCard(id, connection))}
    ${addresses?.map(addressCard)}`;
}

/**
 * Names the host only, while the button carries the whole address.
 */
function addressCard(address: string) {
  return html`<div class="connect-card">
    <button class="connect-btn secondary" data-connect-url=${address}>
      ${t('proOpen')} <bdi dir="ltr">${foreignHost(address)}</bdi>
    </button>
  </div>`;
}

function professionButton({ label, prompt }: ProfessionButton) {
  return html`<button class="profession-btn" data-profession-prompt=${prompt}>${mixedText(label)}</button>`;
}

function selfCheckCard(items: SelfCheckItem[]) {
  // Three items of which one is down read (2/3); the `bdi` keeps that order on a right-to-left
  // page.
  const fine = items.filter(({ ok }) => ok).length;
  return html`<div class="connect-card self-check-card">
    <b>${t('selfCheckTitle')} <bdi dir="ltr">(${fine}/${items.length})</bdi></b>
    ${items.map(
      ({ label, ok, detail }) => html`<div class="self-check-row ${ok ? 'ok' : 'down'}">
        ${icon(ok ? 'done' : 'failed', ok ? 'done' : 'failed')}
        <span>${mixedText(label)}${detail ? [' — ', mixedText(detail)] : nothing}</span>
      </div>`,
    )}
  </div>`;
}
