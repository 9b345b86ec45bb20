import { showBlockedCard } from '../shell/kit/dialogs';
import { t } from '../shell/kit/language';
import { showScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';

/** Answers a tap on something that needs an account, where nobody is signed in, or no more. */
export function offerSignIn(title: TextKey, why: TextKey, when?: TextKey): void {
  const login = { label: t('login'), run: () => showScreen('login') };
  showBlockedCard({ title: t(title), why: t(why), ...(when && { when: t(when) }), alternatives: [login] });
}
