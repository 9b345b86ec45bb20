import { html } from 'lit-html';
import { wasJustToldOfApproval } from '../chat/approvals/file-paper';
import { drawHomeStrip, homeStrips } from '../chat/home-strips';
import type { ProactiveSuggestion } from '../platform/endpoints/suggestions';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { ownSentence } from '../shell/kit/mixed-text';
import { showScreen } from '../shell/screens';
import { onAccountChange } from '../store/account';
import { deviceList } from '../store/device-list';
import { state } from '../store/live-state';
import { isOwn, owned } from '../store/owner';
import { defineBareRecord } from '../store/records/define';
import { text } from '../store/records/fields';
import { keyOf, proactiveSuggestionText } from './suggestion-texts';
import { playUrgentAlert } from './urgent-tones';

let urgent: ProactiveSuggestion[] = [];
onAccountChange(() => {
  urgent = [];
});

/** Those that have been announced. The phone may end the app many times before one is decided. */
const announced = deviceList('bexaro.announced-papers.v1', defineBareRecord({ paper: text(Number.POSITIVE_INFINITY) }));

/** The banner above the conversation. It stays until the user hides it, or nothing urgent is left. */
homeStrips.urgentAlertBanner = () => {
  const papers = urgentText();
  return papers
    ? html`<button class="grow alert-open" @click=${() => showScreen('approvals', { id: 'platform' })}>
          <span class="alert-text"><b>${t('urgentAlertTitle')}</b> ${ownSentence(papers)}</span>
        </button>
        <button class="tap" aria-label=${t('urgentAlertDismiss')} @click=${hide}>
          ${icon('close')}
        </button>`
    : undefined;
};

/** Shows what can't wait in place of what the banner held, and sounds for what is new. */
export function showUrgentAlert(suggestions: ProactiveSuggestion[]): void {
  urgent = suggestions;
  drawHomeStrip('urgentAlertBanner');
  const papers = suggestions.map(keyOf);
  const known = announced.own().map(({ paper }) => paper);
  const fresh = papers.filter((paper) => !known.includes(paper));
  if (fresh.length === 0) return;
  announced.replace((all) => [
    ...all.filter((one) => !isOwn(one) || papers.includes(one.paper)),
    ...fresh.map((paper) => owned({ paper })),
  ]);
  if (urgentText() && !wasJustToldOfApproval()) playUrgentAlert(() => urgent.length > 0);
}

function hide(): void {
  urgent = [];
  drawHomeStrip('urgentAlertBanner');
}

function urgentText(): string {
  if (!state.settings.notifyApprovals) return '';
  return urgent.map(proactiveSuggestionText).filter(Boolean).join(' — ');
}
