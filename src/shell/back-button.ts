import { state } from '../store/live-state';
import { isGuest } from '../store/roles';
import { closeDrawer, isDrawerOpen } from './drawer-panel';
import { currentScreen, screens, showScreen } from './screens';

/**
 * The device's back button. True when the press was used inside the app, false when the host may leave the app: on the
 * home screen, and on the first-run sign-in screen, which can't be skipped this way.
 */
function handle(): boolean {
  if (isDrawerOpen()) {
    closeDrawer();
    return true;
  }
  if (currentScreen === 'home' || (currentScreen === 'login' && isGuest() && !state.seenLogin)) return false;
  showScreen(screens[currentScreen].back ?? 'home');
  return true;
}

export const backButton = { handle };
window.BexaroBack = backButton;
