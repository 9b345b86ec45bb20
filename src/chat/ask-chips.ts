import { html } from 'lit-html';
import type { BilingualText } from '../platform/endpoints/records';
import { bilingual } from '../shell/kit/bilingual';
import { mixedText } from '../shell/kit/mixed-text';
import { requestSend } from './composer';

/** Requests that a tap sends into the conversation; the place where they stand stays open. */
export function askChips(texts: BilingualText[]) {
  const requests = texts.map(bilingual).filter(Boolean);
  return html`<div class="chips">${requests.map(
    (text) => html`<button class="chip" @click=${() => requestSend(text)}>${mixedText(text)}</button>`,
  )}</div>`;
}
