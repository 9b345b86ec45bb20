import { html } from 'lit-html';
import { drawHomeStrip, homeStrips } from '../chat/home-strips';
import type { ProactiveSuggestion } from '../platform/endpoints/suggestions';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { ownSentence } from '../shell/kit/mixed-text';
import { showScreen } from '../shell/screens';
import { onAccountChange } from '../store/account';
import { keyOf, proactiveSuggestionText } from './suggestion-texts';
import { playUrgentAlert } from './urgent-tones';

let urgent: ProactiveSuggestion[] = [];
/** Those whose tones have sounded since the start. */
const sounded = new Set<string>();
onAccountChange(() => {
  urgent = [];
  sounded.clear();
});

/** The banner above the conversation. It stays until the user hides it, or nothing urgent is left. */
homeStrips.urgentAlertBanner = () => {
  const text = urgentText();
  return text
    ? html`<button class="grow alert-open" @click=${() => showScreen('approvals', { id: 'pending' })}>
          <span class="alert-text"><b>${t('urgentAlertTitle')}</b> ${ownSentence(text)}</span>
        </button>
        <button class="tap" aria-label=${t('urgentAlertDismiss')} @click=${() => showUrgentAlert([])}>
          ${icon('close')}
        </button>`
    : undefined;
};

/** Shows what can't wait in place of what the banner held, and sounds for what is new. */
export function showUrgentAlert(suggestions: ProactiveSuggestion[]): void {
  urgent = suggestions;
  const keys = suggestions.map(keyOf);
  const isFresh = keys.some((key) => !sounded.has(key));
  for (const key of keys) sounded.add(key);
  drawHomeStrip('urgentAlertBanner');
  if (isFresh && urgentText()) playUrgentAlert(() => urgent.length > 0);
}

function urgentText(): string {
  return urgent.map(proactiveSuggestionText).filter(Boolean).join(' — ');
}
