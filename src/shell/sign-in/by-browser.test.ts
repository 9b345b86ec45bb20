import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Readiness } from '../../platform/readiness';
import { noteAccountChange } from '../../store/account';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { showPage } from '../../testing/page';
import { closeDialogs } from '../kit/dialog';
import { t } from '../kit/language';
import { byId } from '../kit/page';
import { applyLang } from '../language';
import { showScreen } from '../screens';
import type { TextKey } from '../strings';
import './sign-in-screen';

const platform = {
  googleMobileReady: vi.fn(),
  providerAvailable: vi.fn(),
  clearReadinessCache: vi.fn(),
  checkSessionSignedIn: vi.fn(),
  loginWithGoogle: vi.fn(),
  loginWithProvider: vi.fn(),
};

beforeEach(() => {
  showPage();
  replaceState(blankState());
  // The module under test keeps its maps from test to test; a change of account clears the
  // outcomes and ends what still waits.
  noteAccountChange();
  applyLang();
  // Takes the mocks' answers away as well, so the usual ones have to be set after it.
  vi.resetAllMocks();
  platform.checkSessionSignedIn.mockResolvedValue({ signedIn: false, unknown: true });
  platform.loginWithGoogle.mockReturnValue({ opened: true });
  platform.loginWithProvider.mockReturnValue({ opened: true });
  allRoadsAre('available');
  // The cast is needed because members of the real client, such as `login` and `register`, are not
  // there.
  window.BexaroPlatform = platform as unknown as Window['BexaroPlatform'];
});

afterEach(() => {
  closeDialogs();
  delete window.BexaroPlatform;
});

function allRoadsAre(answer: Readiness): void {
  platform.googleMobileReady.mockResolvedValue(answer);
  platform.providerAvailable.mockResolvedValue(answer);
}

const card = () => document.querySelector<HTMLElement>('.modal-wrap');
const text = (id: string) => byId(id).textContent?.trim();
/**
 * Adds up both ways to a browser, so 0 means that none was opened on either.
 */
const opened = () => platform.loginWithGoogle.mock.calls.length + platform.loginWithProvider.mock.calls.length;

/** Answers of the platform that come when the test says so. */
function slowAnswer() {
  let answer = (_: Readiness) => {};
  // Each call gets the same promise, so one answer serves both the question asked at opening and
  // the one asked by the tap.
  platform.googleMobileReady.mockReturnValue(
    new Promise<Readiness>((resolve) => {
      answer = resolve;
    }),
  );
  return async (readiness: Readiness) => {
    answer(readiness);
    // A timeout runs after the promise callbacks that are due, so the tap has been dealt with when
    // the test looks.
    await new Promise((resolve) => setTimeout(resolve));
  };
}

test.each<[button: string, answer: Readiness, line: string, says: TextKey | '', why: TextKey | '']>([
  ['loginGoogle', 'available', 'loginGoogleStatus', 'googleOpening', ''],
  ['loginGoogle', 'unavailable', 'loginGoogleStatus', 'googleMobilePending', 'blockedGoogleWhy'],
  ['loginGoogle', 'unknown', 'loginGoogleStatus', 'googleUnknown', 'googleUnknown'],
  ['loginGithub', 'available', 'loginProviderStatus', 'providerOpening', ''],
  [
    'loginFacebook',
    'unavailable',
    'loginProviderStatus',
    'providerFacebookNotConfigured',
    'providerFacebookNotConfigured',
  ],
  ['loginFacebook', 'unknown', 'loginProviderStatus', '', ''],
])('a tap on #%s, whose road is %s', async (button, answer, line, says, why) => {
  allRoadsAre(answer);
  showScreen('login');
  byId(button).click();
  // A busy button is disabled too, but after the answer only a closed road keeps it so.
  await vi.waitFor(() => expect(byId(button).ariaDisabled).toBe(String(answer === 'unavailable')));
  // The line says that it is connecting until the tap is settled, so the calls are counted only
  // after this wait.
  await vi.waitFor(() => expect(text(line)).toBe(says && t(says)));
  expect(opened()).toBe(answer === 'available' ? 1 : 0);
  expect(card()?.querySelector('p')?.textContent ?? '').toBe(why && t(why));
});

test('while an answer is on its way the button is busy, and further taps ask for nothing', async () => {
  const answer = slowAnswer();
  showScreen('login');
  // Opening the screen has asked already, so only what the taps add is counted: three taps, one
  // question.
  const asked = platform.googleMobileReady.mock.calls.length;
  for (let taps = 0; taps < 3; taps++) byId('loginGoogle').click();
  expect(platform.googleMobileReady).toHaveBeenCalledTimes(asked + 1);
  expect(byId('loginGoogle')).toMatchObject({ ariaDisabled: 'true' });
  expect(text('loginGoogle')).toBe(t('connConnecting'));
  await answer('available');
  expect(opened()).toBe(1);
  expect(text('loginGoogle')).toBe(t('loginGooglePrimary'));
});

test.each<[name: string, meanwhile: () => void]>([
  ['has left', () => showScreen('home')],
  [
    'has left and come back',
    () => {
      showScreen('home');
      // The tap belonged to the earlier opening of the screen, and a new one does not revive it.
      showScreen('login');
    },
  ],
  ['has signed in', noteAccountChange],
])('a late answer opens nothing for who %s', async (_, meanwhile) => {
  // The first answer would open a browser and the second would show a card, so both have to be
  // tried.
  for (const readiness of ['available', 'unknown'] as const) {
    const answer = slowAnswer();
    showScreen('login');
    byId('loginGoogle').click();
    meanwhile();
    await answer(readiness);
    expect([opened(), card()]).toEqual([0, null]);
  }
});

test('a late answer speaks the language that was chosen meanwhile, and offers what works instead', async () => {
  const answer = slowAnswer();
  showScreen('login');
  byId('loginGoogle').click();
  // Changed after the tap but before the answer, since line and card get their words only when
  // that is in.
  state.lang = 'en';
  applyLang();
  await answer('unknown');
  expect(text('loginGoogleStatus')).toBe(
    'Could not check Google sign-in status — the platform is asleep; try again shortly.',
  );
  expect(document.getElementById('loginGoogleStatusRecheck')).not.toBeNull();
  const instead = [...(card()?.querySelectorAll('button') ?? [])];
  // If the button is missing, nothing is clicked and the check of the focus below fails.
  instead.find((button) => button.textContent === 'Register with email')?.click();
  expect(document.activeElement).toBe(byId('loginRegName'));
});

test('a browser that does not open is no success', async () => {
  // Two ways to fail: Google's opener reports it with a message, which the line shows, while the
  // other throws and leaves only the general text.
  platform.loginWithGoogle.mockReturnValue({ opened: false, message: 'لا متصفح' });
  platform.loginWithProvider.mockImplementation(() => {
    throw new Error('no browser');
  });
  showScreen('login');
  byId('loginGoogle').click();
  byId('loginGithub').click();
  await vi.waitFor(() => expect(text('loginGoogleStatus')).toBe('لا متصفح'));
  await vi.waitFor(() => expect(text('loginProviderStatus')).toBe(t('providerFailed')));
  // A failed provider also raises a toast, of which only the part before the dash is compared.
  expect(text('toast')).toContain(t('providerFailed').split(' — ')[0]);
});
