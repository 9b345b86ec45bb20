import { html } from 'lit-html';
import { icon, signed } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { mixedText } from '../shell/kit/mixed-text';
import type { ThinkingStep } from '../store/app-state';

/** The panels that the user unfolded, for the life of the page. */
const unfolded = new Set<string>();

export function toggleThinking(messageId: string): void {
  if (!unfolded.delete(messageId)) unfolded.add(messageId);
}

export function thinkingPanel(messageId: string, steps: ThinkingStep[]) {
  const open = unfolded.has(messageId);
  return html`<button class="think" data-think-toggle=${messageId} aria-expanded=${String(open)}>
      ${icon('down', open ? 'open' : '')}<span>${t('thinkingTitle')} · ${steps.length}</span>
    </button>
    <ol class="think-steps" ?hidden=${!open}>
      ${steps.map(({ label, status }) => html`<li>${signed(status === 'failed' ? 'failed' : 'done', mixedText(label))}</li>`)}
    </ol>`;
}
