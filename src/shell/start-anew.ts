import { applyAccessibility } from './accessibility';
import { t } from './kit/language';
import { toast } from './kit/toast';
import { applyLang } from './language';
import { type ScreenName, showScreen } from './screens';
import type { TextKey } from './strings';
import { applyTheme } from './theme';
import { forgetTexts } from './typed-texts';

/** Goes on after the state was emptied: the page follows the new settings, and only then says what has happened. */
export function startAnew(screen: ScreenName, news: TextKey): void {
  forgetTexts();
  applyTheme();
  applyAccessibility();
  applyLang();
  showScreen(screen);
  toast(t(news));
}
