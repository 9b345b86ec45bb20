/*
 * Flips a switch on the settings screen and checks that the choice outlives a restart.
 */
import { expect, test } from 'vitest';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { restart } from '../testing/restart';
import { showScreen } from './screens';
import './settings-screen';

test('sending by Enter, once chosen, is still chosen after the next start', () => {
  showPage();
  replaceState(blankState());
  showScreen('settings');
  // The Enter switch comes first on the screen. It must start as false, since a missing value
  // counts as on.
  document.querySelector<HTMLElement>('#screen-settings [role=switch]')?.click();
  expect(state.settings.enterSends).toBe(true);
  restart();
  expect(state.settings.enterSends).toBe(true);
});
