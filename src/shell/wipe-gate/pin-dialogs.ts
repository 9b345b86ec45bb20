/*
 * Asks for the wipe PIN or sets one up, each in a form dialog wrapped in a promise of yes or no.
 * What is typed goes through typedIn to the checks and the storing in local-pin, and a toast tells
 * the outcome, except after a right PIN. A short, wrong or unsaved PIN gives false and no
 * rejection, so callers look only at the boolean.
 */
import { html, type TemplateResult } from 'lit-html';
import { singleFlight } from '../../util/async';
import { typedCode } from '../../util/number';
import { formModal } from '../kit/dialogs';
import { safeErrMsg } from '../kit/failure-text';
import { field } from '../kit/field';
import { t } from '../kit/language';
import { toast } from '../kit/toast';
import type { TextKey } from '../strings';
import { enrolWebauthn, webauthnAvailable } from './authenticator';
import { PinError, setWipePin, verifyWipePin, wipePinValid } from './local-pin';

/** What is said while the PIN is asked for. */
export interface PinTexts {
  title: TextKey;
  /**
   * For a PIN of valid form that doesn't match; one of invalid form has its own fixed text.
   */
  wrong: TextKey;
  cancelled: TextKey;
}

/** Asks for the PIN, once. Only the right one gives true. */
export function promptPin({ title, wrong, cancelled }: PinTexts): Promise<boolean> {
  return new Promise((resolve) => {
    const refuse = (key: TextKey) => {
      toast(t(key));
      resolve(false);
    };
    const { element } = formModal(
      t(title),
      pinField('wipePinInput', t('wipePinEnter')),
      (dialog) => {
        const pin = typedIn(dialog, 'wipePinInput');
        // The form is checked before the match, so 246 is told that it is too short, not that it
        // is wrong.
        if (!wipePinValid(pin)) refuse('wipePinTooShort');
        else if (!verifyWipePin(pin)) refuse(wrong);
        else resolve(true);
      },
      () => refuse(cancelled),
    );
    element.querySelector('input')?.focus();
  });
}

/** Lets the user set a PIN or enrol the device's authenticator. True only when one of them was saved. */
export function openWipePinSetup(): Promise<boolean> {
  return new Promise((resolve) => {
    // A second request would only break the first.
    const enrol = singleFlight(async () => {
      // A failed enrolment settles nothing and leaves the dialog open, so a PIN can still be saved
      // in it.
      if (!(await enrolWebauthn())) {
        toast(t('wipeGateWebauthnFailed'));
        return;
      }
      toast(t('wipePinSaved'));
      // Settles before closing: a promise keeps its first result, so a cancel callback run by the
      // close couldn't turn this into false.
      resolve(true);
      dialog.close();
    });
    const dialog = formModal(
      t('wipePinSetTitle'),
      html`
        ${pinField('wipePinNew', t('wipePinEnter'))}
        ${pinField('wipePinConfirm', t('wipePinConfirm'))}
        <p class="meta">${t('wipePinSetHint')}</p>
        ${
          webauthnAvailable()
            ? html`<button id="wipeWebauthnEnrol" type="button" class="btn wide" @click=${enrol}>${t('wipeGateWebauthn')}</button>`
            : html`<p class="meta">${t('wipeGateUnavailable')}</p>`
        }`,
      (form) => resolve(savePin(typedIn(form, 'wipePinNew'), typedIn(form, 'wipePinConfirm'))),
      () => resolve(false),
    );
  });
}

async function savePin(pin: string, confirm: string): Promise<boolean> {
  try {
    await setWipePin(pin, confirm);
    toast(t('wipePinSaved'));
    return true;
  } catch (error) {
    // A PinError has a text key as its message; anything else, such as full storage, is told as
    // saveLocalFailed.
    toast(error instanceof PinError ? t(error.message) : safeErrMsg(undefined, 'saveLocalFailed'));
    return false;
  }
}

function pinField(id: string, label: string): TemplateResult {
  return field({ id, name: id, label, type: 'pin', autocomplete: 'off' });
}

function typedIn(dialog: HTMLElement, id: string): string {
  return typedCode(dialog.querySelector<HTMLInputElement>(`#${id}`)?.value ?? '');
}
