import { automations } from '../agent/automations';
import { noteSessionRestoreFailure, recheckConnection } from '../chat/connection';
import { syncInView, syncQuietly } from '../chat/quiet-sync';
import { arrangeAnew, comeBackTo, readAgain, readAnew } from '../shell/kit/account/opening-reads';
import { notePlatformBack } from '../shell/kit/account/platform-back';
import { drawInPlace } from '../shell/kit/held-view';
import { renderAll } from '../shell/redraw';
import { accountMark } from '../store/account';
import { isGuest } from '../store/roles';
import { AMMAN_OFFSET_MS, ammanDay, DAY_MS, deviceDay, HOUR_MS, MINUTE_MS } from '../util/time';

/*
 * Many people never close the app. Who comes back to it finds what is on view as the account has it now. When a day
 * begins, and when somebody comes back hours later, whatever starts with the day is drawn anew as well. What was typed
 * stays.
 *
 * A tablet may stay in view for days. Whoever touches it after a rest comes back to it, too.
 */

const REST_MS = 5 * MINUTE_MS;
/** The touch itself may lead to another place, which then reads what it shows. */
const AFTER_TOUCH_MS = 500;

/** Midnight must have passed on the clock that shows it. */
const AFTER_MIDNIGHT_MS = 500;

/** Amman's day counts for what the account keeps, the device's for the rest. */
const today = () => `${deviceDay()} ${ammanDay()}`;

let shownDay = today();
let leftAt = Number.POSITIVE_INFINITY;
let touchedAt = Date.now();
let waiting: ReturnType<typeof setTimeout> | undefined;

export function watchDays(): void {
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) leftAt = Date.now();
    else comeIn();
  });
  for (const event of ['pointerdown', 'keydown']) window.addEventListener(event, noteTouch, true);
  awaitMidnight();
}

function noteTouch(): void {
  const rest = Math.abs(Date.now() - touchedAt);
  touchedAt = Date.now();
  if (rest >= REST_MS) setTimeout(() => comeBackAfter(rest, true), AFTER_TOUCH_MS);
}

function comeIn(): void {
  const away = Date.now() - leftAt;
  leftAt = Number.POSITIVE_INFINITY;
  touchedAt = Date.now();
  comeBackAfter(away);
  // A phone that slept has slept through the timer.
  awaitMidnight();
}

function comeBackAfter(away: number, isTapping = false): void {
  if (away >= HOUR_MS || today() !== shownDay) {
    // Who came back by a touch is already aiming at the next row.
    if (!isTapping) arrangeAnew();
    beginAnew();
    return;
  }
  readReminders();
  readAgain();
  syncInView();
}

/** Another phone may have made one for the next minutes. */
function readReminders(): void {
  comeBackTo(automations.pullOnce);
}

function awaitMidnight(): void {
  clearTimeout(waiting);
  const now = Date.now();
  const local = new Date(now);
  const atDevice = new Date(local.getFullYear(), local.getMonth(), local.getDate() + 1).getTime() - now;
  const inAmman = DAY_MS - ((now + AMMAN_OFFSET_MS) % DAY_MS);
  const midnight = () => {
    if (!document.hidden && today() !== shownDay) {
      arrangeAnew();
      beginAnew();
    }
    awaitMidnight();
  };
  waiting = setTimeout(midnight, Math.min(atDevice, inAmman) + AFTER_MIDNIGHT_MS);
}

function beginAnew(): void {
  shownDay = today();
  readReminders();
  readAnew();
  drawInPlace(renderAll);
  if (isGuest()) return;
  void syncQuietly();
  void checkSession();
}

/** One that has ended would bring no more reminders, without a word. Where it was renewed, what it had stopped goes on. */
async function checkSession(): Promise<void> {
  const sameAccount = accountMark();
  const check = await recheckConnection({ quietly: true });
  if (!sameAccount()) return;
  noteSessionRestoreFailure(check, true);
  if (check?.me?.ok) notePlatformBack();
}
