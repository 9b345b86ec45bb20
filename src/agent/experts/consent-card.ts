import { html } from 'lit-html';
import { busy } from '../../shell/kit/busy';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { rowButton } from '../../shell/kit/rows';
import { toast } from '../../shell/kit/toast';
import { accountMark } from '../../store/account';
import { consentState, saveExpertConsent } from './consent';
import { redrawExperts } from './runs';

const saving = busy(redrawExperts);

/** May the experts see the profile? */
export function consentCard() {
  const state = consentState();
  const known = state === null ? 'expConsentUnknown' : state ? 'expConsentGranted' : 'expConsentDenied';
  return cardSection(
    { title: 'expConsentTitle' },
    html`<p class="meta">${t('expConsentText')}</p>
      <p id="expertConsentStatus" role="status">${t(known)}</p>
      <div class="buttons">${decisionButton(false)}${decisionButton(true)}</div>`,
  );
}

/** Leads to the decision that is still to be made. */
export function showConsentCard(): void {
  toast(t('expConsentNeeded'));
  document.getElementById('expertConsentStatus')?.closest('section')?.scrollIntoView();
}

function decisionButton(granted: boolean) {
  const decide = async () => {
    const sameAccount = accountMark();
    await saveExpertConsent(granted);
    if (sameAccount()) toast(t('expConsentSaved'));
  };
  return rowButton(t(granted ? 'expConsentAllow' : 'expConsentDeny'), () => void saving.run(decide, granted), {
    running: saving.isRunning(granted),
  });
}
