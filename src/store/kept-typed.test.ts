/*
 * Plays typed text through page hides, restarts and account changes, with a plain record of
 * strings standing in for the forms. `putAway` fires the `pagehide` event on which the texts are
 * noted and stored, and `restart` empties the record and reads the store again. Every test shares
 * that record and the device's storage, so both are reset before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '../boot/bridge';
import { showPage } from '../testing/page';
import { keepTyped, putTypedBack } from './kept-typed';
import { replaceState } from './live-state';
import { blankState } from './state-fields';
import { signOutWipe } from './wipes';

const KEY = 'bexaro.vorla.typed.v1';
/** What stands in the forms, by their names. */
const forms: Record<string, string | undefined> = {};

function form(name: string) {
  return keepTyped<string>(
    name,
    () => forms[name],
    (left) => {
      forms[name] = left;
    },
  );
}

const flightLeavesWith = form('flight');
form('order');

beforeEach(async () => {
  showPage();
  replaceState(blankState());
  await signOutWipe();
  // Until this has run once, nothing is written to the device, and `putAway` would leave no trace.
  putTypedBack();
});

const signIn = (email: string) => window.BexaroBridge.setRole('user', 'ليان', email);
const putAway = () => window.dispatchEvent(new Event('pagehide'));

/** As the phone does it, which ends the app without a word. */
function restart(): string | undefined {
  forms.flight = undefined;
  forms.order = undefined;
  putTypedBack();
  return forms.flight;
}

test('what is typed outlives a restart and an ended session, and nobody else finds it', () => {
  signIn('a@example.com');
  forms.flight = 'RJ 261';
  putAway();
  expect(restart()).toBe('RJ 261');
  window.BexaroBridge.setRole('guest');
  // The form is read before `restart` runs: the first value shows that the change of account
  // emptied it, the second that the device gives a guest nothing.
  expect([forms.flight, restart()]).toEqual([undefined, undefined]);
  signIn('b@example.com');
  expect([forms.flight, restart()]).toEqual([undefined, undefined]);
  window.BexaroBridge.setRole('guest');
  signIn('a@example.com');
  expect(forms.flight).toBe('RJ 261');
});

test('a guest goes on with it after signing in, and a sign-out takes it along', async () => {
  forms.flight = 'RJ 261';
  putAway();
  signIn('a@example.com');
  expect(restart()).toBe('RJ 261');
  await signOutWipe();
  expect([forms.flight, restart()]).toEqual([undefined, undefined]);
});

test('what is being saved stays on the device until the form is emptied', async () => {
  forms.flight = 'RJ 261';
  let answer = () => {};
  const save = new Promise<void>((resolve) => {
    answer = () => {
      forms.flight = undefined;
      resolve();
    };
  });
  flightLeavesWith(save);
  // The save is still pending here, so the text must already be stored. Once it settles with the
  // form empty, the entry goes, and with the last entry the key.
  await vi.waitFor(() => expect(localStorage.getItem(KEY)).toContain('RJ 261'));
  answer();
  await vi.waitFor(() => expect(localStorage.getItem(KEY)).toBeNull());
});

test('a form that is made later finds its text, as long as that was changed within a week', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const later = (days: number) => vi.setSystemTime(Date.now() + days * 24 * 60 * 60 * 1000);
  forms.flight = 'RJ 261';
  forms.order = 'خبز';
  putAway();
  later(4);
  forms.order = 'خبز وحليب';
  putAway();
  // Eight days have now passed since the flight changed but four since the order did, and the
  // limit is seven.
  later(4);
  expect([restart(), forms.order]).toEqual([undefined, 'خبز وحليب']);
  forms.order = undefined;
  form('order');
  expect(forms.order).toBe('خبز وحليب');
  vi.useRealTimers();
});

test('the newest texts stay where all together are too long', () => {
  forms.flight = 'RJ 261'.repeat(10_000);
  putAway();
  forms.order = 'خبز'.repeat(20_000);
  // Each text takes 60,002 characters as JSON, so only one fits into 100,000. The order needs a
  // later time: within the same millisecond the sort would leave the flight first.
  vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() + 1000);
  putAway();
  expect(restart()).toBeUndefined();
  expect(forms.order).toHaveLength(60_000);
});
