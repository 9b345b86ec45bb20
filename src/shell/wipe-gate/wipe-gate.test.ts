/*
 * Checks who gets through the wipe gate and who may change its protection, by filling in the real
 * dialogs and reading the toast. A request is started without awaiting it, its dialog is answered,
 * and only then is the result awaited, because the promise settles on that answer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { state } from '../../store/live-state';
import { showPage } from '../../testing/page';
import { closeDialogs } from '../kit/dialog';
import { t } from '../kit/language';
import type { TextKey } from '../strings';
import { mayChangeProtection, requestWipeGate, wipeGate } from './wipe-gate';

beforeEach(() => {
  showPage();
  // A PIN kept from an earlier test would count as enrolled and bring up the prompt instead of the
  // setup.
  localStorage.clear();
  state.settings.wipeProtection = true;
});

afterEach(() => {
  closeDialogs();
  vi.restoreAllMocks();
});

/**
 * Looked up at each call, since one test can go through several dialogs.
 */
const dialog = () => document.querySelector<HTMLElement>('.modal-wrap');
const says = (key: TextKey) => expect(document.getElementById('toast')?.textContent).toContain(t(key));

function fillIn(...texts: string[]): void {
  const fields = [...(dialog()?.querySelectorAll('input') ?? [])];
  // Tells the dialogs apart as well: setup has two fields, the prompt one. Inside waitFor, the
  // failing count makes it wait for the dialog to open.
  expect(fields).toHaveLength(texts.length);
  for (const [place, field] of fields.entries()) field.value = texts[place] ?? '';
}

function tap(label: string): void {
  [...(dialog()?.querySelectorAll('button') ?? [])].find((button) => button.textContent === label)?.click();
}

test('without protection the gate is open, and only an exact no is none', async () => {
  state.settings.wipeProtection = false;
  expect(await requestWipeGate()).toBe(true);
  // Protection counts as on for whatever isn't exactly false, so null closes the gate, as nothing
  // is enrolled.
  state.settings.wipeProtection = null as unknown as boolean;
  expect(await requestWipeGate()).toBe(false);
});

test('with nothing enrolled nothing is wiped, and what is set up then counts for the next time', async () => {
  expect(await requestWipeGate()).toBe(false);
  says('wipeGateSetup');
  // No waiting here: the setup dialog is opened before requestWipeGate returns its no.
  fillIn('2468', '2468');
  tap(t('save'));
  await vi.waitFor(() => says('wipePinSaved'));
  expect(Object.values(localStorage).join()).not.toContain('2468');
  const asked = requestWipeGate();
  // The same PIN in Arabic digits, with a direction mark before and a space after, must still
  // match 2468. The prompt comes after an awaited authenticator check, hence the waitFor.
  await vi.waitFor(() => fillIn('\u200f٢٤٦٨ '));
  tap(t('save'));
  expect(await asked).toBe(true);
});

test.each<[pin: string, close: () => void, text: TextKey]>([
  ['2469', () => tap(t('save')), 'wipePinWrong'],
  ['246', () => tap(t('save')), 'wipePinTooShort'],
  ['2468', () => tap(t('cancel')), 'wipeGateCancelled'],
  ['2468', () => dialog()?.click(), 'wipeGateCancelled'],
  ['2468', closeDialogs, 'wipeGateCancelled'],
])('the PIN "%s" and %o: no wipe', async (pin, close, text) => {
  await wipeGate.setWipePin('2468', '2468');
  const asked = requestWipeGate();
  await vi.waitFor(() => fillIn(pin));
  close();
  expect(await asked).toBe(false);
  says(text);
});

test.each([
  ['123', '456', 'wipePinTooShort'],
  ['1234', '1235', 'wipePinMismatch'],
])('the new PIN "%s", repeated as "%s", is refused', async (pin, repeated, text) => {
  // 123 and 456 differ too, but the length is what gets reported.
  await expect(wipeGate.setWipePin(pin, repeated)).rejects.toThrow(text);
  expect(wipeGate.isWipePinSet()).toBe(false);
});

test('a PIN that can’t be stored is none, and nobody is told otherwise', async () => {
  // This error is no PinError, so savePin falls back to the general text for failed saving.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError');
  });
  const setUp = wipeGate.openWipePinSetup();
  fillIn('2468', '2468');
  tap(t('save'));
  expect(await setUp).toBe(false);
  says('saveLocalFailed');
});

test('who can’t prove to be the owner changes nothing of the protection', async () => {
  // Nothing is enrolled yet, so there is no owner to prove and no dialog opens.
  expect(await mayChangeProtection()).toBe(true);
  await wipeGate.setWipePin('2468', '2468');
  const asked = mayChangeProtection();
  await vi.waitFor(() => fillIn('1357'));
  tap(t('save'));
  expect(await asked).toBe(false);
  says('protectionKept');
});
