/*
 * Draws the buttons that begin a conversation; a tap sends its example as a message at once,
 * without a stop in the composer.
 */
import { html } from 'lit-html';
import { homeStrips } from '../chat/home-strips';
import { sendMessage } from '../chat/turn';
import { t } from '../shell/kit/language';
import type { TextKey } from '../shell/strings';

/**
 * Cuts the label off what is sent, while the button still shows it: "Example: two lamps" goes out
 * as "two lamps".
 */
const EXAMPLE = /^(?:مثال|Example): /;

/** Ready examples to begin a conversation with. */
homeStrips.starters = () => html`<div class="stack">
  ${starter('startAskPrice', 'startAskPriceSub')}${starter('startList', 'startListSub')}
  <button id="tryBtn" class="btn wide" @click=${() => sendMessage(t('tryExample'))}>${t('tryBtn')}</button>
</div>`;

function starter(label: TextKey, example: TextKey) {
  return html`<button id=${label} class="card starter" @click=${() => sendMessage(t(example).replace(EXAMPLE, ''))}>
    <b>${t(label)}</b><span class="meta">${t(example)}</span>
  </button>`;
}
