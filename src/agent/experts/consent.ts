import { cameOf } from '../../shell/kit/account/tried-again';
import { sentAgain } from '../../shell/kit/account/unsent';
import { onAccountChange } from '../../store/account';
import { state } from '../../store/live-state';
import { storedText, storeText } from '../../store/own-texts';
import { currentOwnerEmail } from '../../store/owner';
import { isGuest } from '../../store/roles';
import { singleFlight } from '../../util/async';
import { isRecord, parseJson } from '../../util/record';
import { isText } from '../../util/text';
import { redrawExperts } from './runs';

const KEY = 'bexaro.vorla.experts.consent.v1';
const ABOUT_KEY = `${KEY}.about`;

/** Whether the experts may see the user's profile. */
interface Decision {
  /** Null until the user has decided. */
  granted: boolean | null;
  /** The account has still to hear of it. */
  unsent: boolean;
}

/** That of who uses the app now, once it has been asked for. */
let decision: Decision | undefined;
onAccountChange(() => {
  decision = undefined;
});

export function consentState(): boolean | null {
  return decision?.granted ?? null;
}

/** A refusal stops no run: it only has to be known what the user wants. */
export function consentReady(): boolean {
  return consentState() !== null;
}

/** The device's copy holds at once, until the account says otherwise. Never rejects. */
export async function loadExpertConsent(): Promise<boolean | null> {
  await trySending();
  const asked = decision;
  if (asked && !asked.unsent && !isGuest()) {
    const reply = await Promise.resolve(window.BexaroPlatform?.fetchExpertConsent()).catch(() => undefined);
    // Meanwhile the user may have decided anew, or be another one.
    if (decision === asked && typeof reply?.granted === 'boolean') decide({ granted: reply.granted, unsent: false });
  }
  redrawExperts();
  return consentState();
}

/** Holds on the device at once, and on the account as soon as that can be reached; a guest has none. Never rejects. */
export async function saveExpertConsent(granted: unknown): Promise<boolean | null> {
  decide({ granted: Boolean(granted), unsent: !isGuest() });
  await trySending();
  return consentState();
}

/** Tells the account what it has still to hear. Rejects while it can't be told. */
export const sendOwedConsent = singleFlight(async () => {
  // The user may change their mind while a decision is on its way, or another one may take over.
  for (;;) {
    const sent = decided();
    if (!sent.unsent) return;
    const reply = await window.BexaroPlatform?.saveExpertConsent(sent.granted === true);
    if (!reply) throw new Error('No platform client');
    if (decision === sent) decide({ granted: reply.granted ?? sent.granted, unsent: false });
  }
});

const sendLater = sentAgain({ isDue: () => decided().unsent, send: trySending });

/** What can't be told now goes again by itself. */
function trySending(): Promise<void> {
  return sendOwedConsent().then(
    () => sendLater(true),
    (error) => sendLater(cameOf(error)),
  );
}

function decided(): Decision {
  decision ??= readCopy();
  return decision;
}

/** Changes the decision in memory alone. */
export function setConsentForTest(value: unknown): void {
  decision = { granted: typeof value === 'boolean' ? value : null, unsent: false };
  redrawExperts();
}

function decide(next: Decision): void {
  decision = next;
  storeText(KEY, next.granted ? 'granted' : 'denied');
  storeText(ABOUT_KEY, JSON.stringify({ ownerEmail: currentOwnerEmail(), unsent: next.unsent }));
  redrawExperts();
}

/** What the device keeps of an earlier start, unless it is somebody else's. */
function readCopy(): Decision {
  const about = parseJson(storedText(ABOUT_KEY));
  const { ownerEmail, unsent } = isRecord(about) ? about : {};
  const owner = isText(ownerEmail) ? ownerEmail : state.lastSignedInEmail;
  const granted = { granted: true, denied: false }[storedText(KEY)] ?? null;
  return owner === currentOwnerEmail() ? { granted, unsent: unsent === true } : { granted: null, unsent: false };
}
