import { html } from 'lit-html';
import { mixedText } from '../shell/kit/mixed-text';
import { firstTaps } from '../shell/kit/rows';
import { requestSend } from './composer';

/** Requests that a tap sends into the conversation; the place where they stand stays open. */
export function askChips(requests: string[]) {
  return html`<div class="chips" @click=${firstTaps}>${requests
    .filter(Boolean)
    .map((text) => html`<button class="chip" @click=${() => requestSend(text)}>${mixedText(text)}</button>`)}</div>`;
}
