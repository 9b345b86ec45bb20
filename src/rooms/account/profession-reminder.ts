import { html } from 'lit-html';
import { drawHomeStrips, homeStrips } from '../../chat/home-strips';
import { profileIsKnown } from '../../shell/account-fields/profile';
import { t } from '../../shell/kit/language';
import { rowButton } from '../../shell/kit/rows';
import { currentScreen } from '../../shell/screens';
import { onAccountChange } from '../../store/account';
import { state } from '../../store/live-state';
import { storedText, storeText } from '../../store/own-texts';
import { isGuest } from '../../store/roles';
import { isRecord, parseJson } from '../../util/record';
import { DAY_MS } from '../../util/time';
import { writeProfession } from './profession-rows';

const PROF_REMINDER_LS = 'bexaro.vorla.professionReminder.v1';
const PROF_REMINDER_DAYS = 7;

let shownThisBoot = false;
let isShown = false;
onAccountChange(() => {
  isShown = false;
});

/** Asks for a profession where the account has none, at most once a start. */
homeStrips.professionReminder = () => {
  if (!shownThisBoot && professionReminderDue()) {
    shownThisBoot = true;
    isShown = true;
  }
  if (!isShown) return undefined;
  return html`<p>${t('professionReminder')}</p>
    <div class="buttons">
      ${rowButton(t('professionReminderAdd'), writeProfession, { look: 'main' })}
      ${rowButton(t('professionReminderLater'), dismissProfessionReminder)}
    </div>`;
};

function professionReminderDue(): boolean {
  if (currentScreen !== 'home' || isGuest() || state.profession.trim() || !profileIsKnown()) return false;
  const silence = parseJson(storedText(PROF_REMINDER_LS));
  const until = isRecord(silence) ? Number(silence.dismissedUntil ?? 0) : 0;
  return !(Date.now() < until);
}

function dismissProfessionReminder(): void {
  const dismissedUntil = Date.now() + PROF_REMINDER_DAYS * DAY_MS;
  storeText(PROF_REMINDER_LS, JSON.stringify({ dismissedUntil }));
  isShown = false;
  drawHomeStrips();
}
