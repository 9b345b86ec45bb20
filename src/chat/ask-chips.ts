import { html } from 'lit-html';
import { mixedText } from '../shell/kit/mixed-text';
import { requestSend } from './composer';

/** Requests that a tap sends into the conversation; the place where they stand stays open. */
export function askChips(requests: string[]) {
  return html`<div class="chips">${requests
    .filter(Boolean)
    .map((text) => html`<button class="chip" @click=${() => requestSend(text)}>${mixedText(text)}</button>`)}</div>`;
}
