import { state } from '../../store/live-state';
import { sha256Hex } from '../../util/sha256';
import { t } from '../kit/language';
import { toast } from '../kit/toast';
import { redrawScreen } from '../screens';
import type { TextKey } from '../strings';
import { enrolWebauthn, verifyWebauthn, webauthnAvailable, wipeWebauthnEnrolled } from './authenticator';
import { setWipePin, verifyWipePin, wipePinHashStored, wipePinValid } from './local-pin';
import { openWipePinSetup, type PinTexts, promptPin } from './pin-dialogs';

interface ProofTexts extends PinTexts {
  /** The authenticator refused, or the page can't ask it any more, and there is no PIN to take its place. */
  failed: TextKey;
  unavailable: TextKey;
}

const BEFORE_WIPE: ProofTexts = {
  title: 'wipeGateTitle',
  wrong: 'wipePinWrong',
  cancelled: 'wipeGateCancelled',
  failed: 'wipeGateWebauthnFailed',
  unavailable: 'wipeGateUnavailable',
};

const BEFORE_CHANGE: ProofTexts = {
  title: 'protectionProofTitle',
  wrong: 'protectionKept',
  cancelled: 'protectionKept',
  failed: 'protectionKept',
  unavailable: 'protectionKept',
};

/** Whether everything on this device may be wiped now. Who may not has been told why. Never rejects. */
export async function requestWipeGate(): Promise<boolean> {
  if (!wipeProtectionEnabled()) return true;
  if (hasMethod()) return proveOwner(BEFORE_WIPE);
  toast(t('wipeGateSetup'));
  // What is set up there counts for the next request, and shows.
  void openWipePinSetup().then(redrawScreen);
  return false;
}

/** Whether the protection may be switched off, or its PIN changed: else whoever holds the phone could pass the gate. */
export async function mayChangeProtection(): Promise<boolean> {
  return !hasMethod() || proveOwner(BEFORE_CHANGE);
}

/** Lets the device's owner set the PIN or enrol the authenticator. True only when one of them was saved. */
export async function changeProtection(): Promise<boolean> {
  return (await mayChangeProtection()) && openWipePinSetup();
}

export function wipeProtectionEnabled(): boolean {
  return state.settings?.wipeProtection !== false;
}

/** How the owner is asked for, in words; empty when nothing is enrolled. */
export function wipePinCurrentMethod(): string {
  if (wipeWebauthnEnrolled()) return t('wipeGateWebauthn');
  return wipePinHashStored() ? t('wipeGatePin') : '';
}

/** Whether this device can ask for its owner. */
export function hasMethod(): boolean {
  return wipeWebauthnEnrolled() || wipePinHashStored();
}

async function proveOwner(texts: ProofTexts): Promise<boolean> {
  if (await verifyWebauthn()) return true;
  if (wipePinHashStored()) return promptPin(texts);
  toast(t(webauthnAvailable() ? texts.failed : texts.unavailable));
  return false;
}

/** For tests and for showing how the gate stands. It gives neither the PIN nor its digest. */
export const wipeGate = {
  requestWipeGate,
  setWipePin,
  verifyWipePin,
  wipeProtectionEnabled,
  isWipePinSet: wipePinHashStored,
  isWebauthnEnrolled: wipeWebauthnEnrolled,
  webauthnAvailable,
  enrolWebauthn,
  verifyWebauthn,
  openWipePinSetup,
  sha256Hex,
  wipePinValid,
};
window.BexaroWipeGate = wipeGate;
