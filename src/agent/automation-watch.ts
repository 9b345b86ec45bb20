import { onPlatformBack } from '../shell/kit/platform-back';
import { onAccountChange } from '../store/account';
import { isInCharge } from '../store/page-in-charge';
import { checkDueAutomations, isCheckDue } from './due-automations';
import { tellOfResting } from './resting-automations';
import { tellOfUnseen } from './unseen-reminders';

/*
 * Nobody runs automations while the app is closed or out of sight. While it is in view, a look at the clock every few
 * seconds finds what has come due, however long the phone slept and whoever has set its clock meanwhile.
 */

const LOOK_MS = 5_000;
/** What got no answer, or is early by the platform's clock, is asked for again then. */
const AGAIN_MS = 60_000;

let looking: ReturnType<typeof setTimeout> | undefined;
let isAsked = false;
let isRunning = false;

export function watchAutomations(): void {
  document.addEventListener('visibilitychange', ask);
  onPlatformBack(ask);
  // Once the next account has its conversation.
  onAccountChange(() => setTimeout(ask));
  ask();
}

function ask(): void {
  isAsked = true;
  tellOfUnseen();
  tellOfResting();
  void look();
}

async function look(): Promise<void> {
  clearTimeout(looking);
  if (document.hidden || isRunning) return;
  let pause = LOOK_MS;
  if (isInCharge() && (isAsked || isCheckDue())) {
    isAsked = false;
    isRunning = true;
    await checkDueAutomations();
    isRunning = false;
    pause = isAsked ? 0 : isCheckDue() ? AGAIN_MS : LOOK_MS;
  }
  looking = setTimeout(look, pause);
}
