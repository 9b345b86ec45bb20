import type { ProactiveSuggestion } from '../platform/endpoints/suggestions';
import { bilingual } from '../shell/kit/bilingual';
import { byAmman } from '../shell/kit/by-amman';
import { t } from '../shell/kit/language';

/** What a suggestion says; one of a kind that this app doesn't know says nothing, and is not shown. */
export function proactiveSuggestionText(suggestion: ProactiveSuggestion): string {
  switch (suggestion.kind) {
    case 'profession-idea':
      return bilingual(suggestion.text ?? { ar: '', en: '' });
    case 'approvals-pending':
      return `${t('proApprovalPending')} ${suggestion.title ?? ''}`;
    case 'automation-due':
      return `${t('proAutomationDue')} ${suggestion.title ?? ''}${suggestion.time ? ` · ${byAmman(suggestion.time)}` : ''}`;
    case 'memory-pending':
      return `${t('proMemoryDetail')} ${suggestion.count ?? 0}`;
    default:
      return '';
  }
}

/** By what a suggestion is known again in a later answer. */
export function keyOf(suggestion: ProactiveSuggestion): string {
  return suggestion.id || proactiveSuggestionText(suggestion);
}
