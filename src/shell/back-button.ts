import { state } from '../store/live-state';
import { isGuest } from '../store/roles';
import { closeDrawer, isDrawerOpen } from './drawer-panel';
import { closeTopDialog } from './kit/dialog';
import { currentScreen, screens, showScreen } from './screens';

/** What can lie over a screen, the uppermost first. Each closes itself, and gives false when it was not open. */
export const layers = {
  /** A picture or a video over everything else; the chat fills in this one and the next two. */
  viewer: () => false,
  /** What can be done with a message. */
  menu: () => false,
  /** What can be attached to the conversation. */
  attachMenu: () => false,
  dialog: closeTopDialog,
  drawer(): boolean {
    const open = isDrawerOpen();
    if (open) closeDrawer();
    return open;
  },
  avatar(): boolean {
    const circle = window.BexaroAvatarUI;
    const large = circle !== undefined && circle.size !== 'small';
    if (large) circle.setSize('small');
    return large;
  },
  /** Until there are calls, none is open. */
  call: () => false,
};

/** What can be under way in the conversation, and ends before the host may leave the app. Each does it as a layer does. */
export const inConversation = {
  selection: () => false,
  reading: () => false,
  fullscreen: () => false,
};

/**
 * The device's back button. True when the press was used inside the app, false when the host may leave the app: on the
 * home screen, and on the first-run sign-in screen, which can't be skipped this way.
 */
function handle(): boolean {
  if (closeTopLayer()) return true;
  if (currentScreen === 'home' || (currentScreen === 'login' && isGuest() && !state.seenLogin)) return false;
  showScreen(screens[currentScreen].back ?? 'home');
  return true;
}

export const backButton = { handle };
window.BexaroBack = backButton;

/** Escape closes what the back button would, and leaves the screen itself alone. */
document.addEventListener('keydown', (event) => {
  if (event.key === 'Escape' && !event.isComposing) closeTopLayer();
});

function closeTopLayer(): boolean {
  const onHome = currentScreen === 'home' ? Object.values(inConversation) : [];
  return [...Object.values(layers), ...onHome].some((close) => close());
}
