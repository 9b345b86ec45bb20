import { html } from 'lit-html';
import { requestSend } from '../../chat/composer';
import type { BilingualText } from '../../platform/endpoints/records';
import { mixedText } from '../../shell/kit/mixed-text';
import { bilingual } from './bilingual';

/** Requests that a tap sends into the conversation; the room stays open. */
export function askChips(texts: BilingualText[]) {
  const requests = texts.map(bilingual).filter(Boolean);
  return html`<div class="chips">${requests.map(
    (text) => html`<button class="chip" @click=${() => requestSend(text)}>${mixedText(text)}</button>`,
  )}</div>`;
}
