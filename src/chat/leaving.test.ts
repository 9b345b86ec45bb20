/*
 * Checks the order in which the back button ends things on the home screen: first the selection,
 * then the reading, then the full screen. The test starts these three at once and notes after each
 * handled press which still go on.
 */
import { expect, test, vi } from 'vitest';
import { backButton } from '../shell/back-button';
import { byId } from '../shell/kit/page';
import { showScreen } from '../shell/screens';
import { replaceState } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { speech } from '../voice/speech';
import { toggleFullscreen } from './composer';
import { isSelecting, toggleSelectMsg } from './selection';

test('back ends what goes on in the conversation before it leaves the app, and opens no keyboard', () => {
  showPage();
  replaceState(blankState());
  showScreen('home');
  vi.spyOn(speech, 'mayRead').mockReturnValue(true);
  toggleFullscreen();
  speech.read('صباح الخير', () => {}, 'm1');
  toggleSelectMsg('m1');
  byId('composerInput').blur();
  const goesOn = () => [isSelecting(), speech.isReading(), document.body.classList.contains('chat-fullscreen')];

  const presses: boolean[][] = [];
  // The fourth press finds nothing to end and returns false, which stops the loop; the limit of 9
  // keeps a fault from running forever.
  while (presses.length < 9 && backButton.handle()) presses.push(goesOn());
  expect(presses).toEqual([
    [false, true, true],
    [false, false, true],
    [false, false, false],
  ]);
  expect(document.activeElement).toBe(document.body);

  // On another screen, back leaves the conversation's selection as it is.
  toggleSelectMsg('m1');
  showScreen('tasks');
  backButton.handle();
  expect(isSelecting()).toBe(true);
});
