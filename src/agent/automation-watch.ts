import { onPlatformBack } from '../shell/kit/account/platform-back';
import { onAccountChange } from '../store/account';
import { isInCharge } from '../store/page-in-charge';
import { sharedMoment } from '../store/sync/clock';
import { isFirstPullDue } from '../store/sync/status';
import { MINUTE_MS } from '../util/time';
import { automations } from './automations';
import { checkDueAutomations, isCheckDue } from './due-automations';
import { tellOfResting } from './resting-automations';
import { tellOfUnseen } from './unseen-reminders';

/*
 * Nobody runs automations while the app is closed or out of sight. While it is in view, a look at the clock every few
 * seconds finds what has come due, however long the phone slept and whoever has set its clock meanwhile.
 */

const LOOK_MS = 5_000;
/** What got no answer, or is early by the platform's clock, is asked for again then. */
const AGAIN_MS = MINUTE_MS;
/** By so much two clocks that are right may differ. */
const CLOCK_MS = 1_000;

/** On a new phone they wait so long for the account's conversations, or the first one would open a new one. */
const NEW_PHONE_MS = MINUTE_MS;

let looking: ReturnType<typeof setTimeout> | undefined;
let pageBegan = beginning();
let isAsked = false;
let isRunning = false;
let accountSince = performance.now();

export function watchAutomations(): void {
  document.addEventListener('visibilitychange', ask);
  onPlatformBack(ask);
  onAccountChange(() => {
    accountSince = performance.now();
    // Once the next account has its conversation.
    setTimeout(ask);
  });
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
  // Once an hour: another phone may have made a reminder since, and be out of sight when it falls due.
  automations.pullOnce();
  // What the platform's clock shows is known anew with the next answer.
  if (Math.abs(beginning() - pageBegan) > CLOCK_MS) isAsked = true;
  pageBegan = beginning();
  let pause = untilNextLook();
  const isNewPhone = isFirstPullDue() && performance.now() - accountSince < NEW_PHONE_MS;
  if (isInCharge() && !isNewPhone && (isAsked || isCheckDue())) {
    isAsked = false;
    isRunning = true;
    await checkDueAutomations();
    isRunning = false;
    pause = isAsked ? 0 : isCheckDue() ? AGAIN_MS : untilNextLook();
  }
  looking = setTimeout(look, pause);
}

/** Just after the minute begins, on all phones of an account: whoever comes late hears that another one was faster. */
function untilNextLook(): number {
  return LOOK_MS - ((sharedMoment() - CLOCK_MS) % LOOK_MS);
}

/** When the page began, by the phone's clock: it moves when somebody sets that, or when the phone has slept. */
function beginning(): number {
  return Date.now() - performance.now();
}
