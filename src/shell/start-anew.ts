import { applyAccessibility } from './accessibility';
import { t } from './kit/language';
import { toast } from './kit/toast';
import { applyLang } from './language';
import { type ScreenName, showScreen } from './screens';
import type { TextKey } from './strings';
import { applyTheme } from './theme';

const TYPED = 'textarea, input:not([type="checkbox"], [type="radio"], [type="file"])';

/** Goes on after the state was emptied: the page follows the new settings, and only then says what has happened. */
export function startAnew(screen: ScreenName, news: TextKey): void {
  forgetWhatWasTyped();
  applyTheme();
  applyAccessibility();
  applyLang();
  showScreen(screen);
  toast(t(news));
}

/** A half-written message or note was for the account that has gone. */
function forgetWhatWasTyped(): void {
  for (const field of document.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>(TYPED)) {
    if (!field.value) continue;
    field.value = '';
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }
}
