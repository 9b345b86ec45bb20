/*
 * Tests how screens, rooms, the drawer and dialogs open, close and redraw, on a real page with the
 * app's stylesheet, since scroll positions and focus are checked. The tables of screens and rooms
 * are shared by all tests here, so a test that swaps a screen's content or onOpen puts it back
 * itself.
 */
import { html } from 'lit-html';
import { beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../store/account';
import { newConversation } from '../store/conversations';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { backButton } from './back-button';
import { openDrawer } from './drawer';
import { closeDrawer, isDrawerOpen } from './drawer-panel';
import { infoModal } from './kit/dialogs';
import { byId } from './kit/page';
import { openRoom, rooms } from './rooms';
import { currentScreen, redrawScreen, type ScreenName, screens, showScreen } from './screens';
import '../style.css';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  // Without this, back on the login screen is not handled, as the end of the next test but one
  // shows.
  state.seenLogin = true;
  // The current screen is a module variable, which neither the new page nor the blank state
  // resets.
  showScreen('home');
});

test.each<[ScreenName, ScreenName]>([
  ['notebook', 'notebooks'],
  ['room', 'settings'],
  ['admin', 'settings'],
  ['tasks', 'home'],
  ['login', 'home'],
])('back leads from %s to %s', (from, to) => {
  showScreen(from);
  expect(backButton.handle()).toBe(true);
  expect(currentScreen).toBe(to);
});

test('back closes one thing after the other from the top, and leaves the app on the home screen alone', () => {
  // Time stands still during the presses, so the drawer's slide cannot finish between two of them.
  vi.useFakeTimers();
  // Writes the new size onto the same object, where open reads it after each press.
  const avatar = { size: 'half', setSize: (size: string) => Object.assign(avatar, { size }) };
  window.BexaroAvatarUI = avatar as unknown as Window['BexaroAvatarUI'];
  showScreen('tasks');
  openDrawer();
  infoModal('معلومة', '');
  infoModal('فوقها', '');
  const open = () => [document.querySelectorAll('.modal').length, isDrawerOpen(), avatar.size, currentScreen];
  const presses: unknown[] = [];
  // The drawer still slides out, and no press is spent on that.
  while (presses.length < 9 && backButton.handle()) presses.push(open());
  // Five presses are handled: two dialogs, the drawer, the avatar, then the screen. The sixth
  // returns false and ends the loop; the limit of nine only stops a handler that never does.
  expect(presses).toEqual([
    [1, true, 'half', 'tasks'],
    [0, true, 'half', 'tasks'],
    [0, false, 'half', 'tasks'],
    [0, false, 'small', 'tasks'],
    [0, false, 'small', 'home'],
  ]);
  state.seenLogin = false;
  showScreen('login');
  expect(backButton.handle()).toBe(false);
  delete window.BexaroAvatarUI;
  vi.runAllTimers();
  vi.useRealTimers();
});

// The second press finds no dialog left and must still not lead from tasks to home.
test('Escape closes what lies on top, and never the screen', () => {
  showScreen('tasks');
  infoModal('معلومة', '');
  const press = () => document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  press();
  press();
  expect([document.querySelector('.modal'), currentScreen]).toEqual([null, 'tasks']);
});

test('a screen opens at its top, and what it reads then is read again for another account only', () => {
  const onOpen = vi.fn();
  // The tall block gives the section something to scroll; without it scrollTop would stay at 0.
  Object.assign(screens.news, { onOpen, content: () => html`<div style="block-size: 3000px"></div>` });
  showScreen('news');
  byId('screen-news').scrollTop = 900;
  redrawScreen();
  expect(byId('screen-news').scrollTop).toBe(900);
  expect(onOpen).toHaveBeenCalledOnce();
  showScreen('home');
  showScreen('news');
  expect(byId('screen-news').scrollTop).toBe(0);
  expect(onOpen).toHaveBeenCalledTimes(2);
  // Makes the mark taken at the last opening stale, so the next redraw counts as an opening: the
  // third call, after two by showScreen.
  noteAccountChange();
  redrawScreen();
  expect(onOpen).toHaveBeenCalledTimes(3);
  Object.assign(screens.news, { onOpen: undefined, content: undefined });
});

test('no key leads into the drawer while it slides out, and one who opens it again meanwhile is in it', () => {
  const enter = () => {
    byId('drawerClose').focus();
    return byId('drawer').contains(document.activeElement);
  };
  vi.useFakeTimers();
  openDrawer();
  closeDrawer();
  expect(document.activeElement).toBe(byId('menuBtn'));
  vi.advanceTimersByTime(50);
  // After 50 ms the drawer is still visible, yet focus cannot enter it.
  expect([byId('drawer').hidden, enter()]).toEqual([false, false]);
  openDrawer();
  expect(enter()).toBe(true);
  vi.useRealTimers();
});

test('hidden screens and the closed drawer keep nothing of the last account', () => {
  const { content } = screens.wall;
  screens.wall.content = () => 'سر على الحائط';
  const conversation = newConversation();
  conversation.title = 'سر في القائمة';
  showScreen('wall');
  openDrawer();
  showScreen('settings');
  // Proves that both places still hold the text while out of sight; otherwise the check after the
  // account change would pass on nothing.
  for (const place of ['screen-wall', 'drawer']) expect(byId(place).textContent).toContain('سر ');
  noteAccountChange();
  for (const place of ['screen-wall', 'drawer']) expect(byId(place).textContent).not.toContain('سر ');
  screens.wall.content = content;
});

test('an id that no room has changes nothing at all', () => {
  openRoom('voice');
  showScreen('home');
  // Every object inherits toString, so a plain lookup would find it; only the table's own keys
  // count as rooms.
  openRoom('toString');
  expect(currentScreen).toBe('home');
  // Shows the room that was opened last, which the refused id must not have replaced.
  showScreen('room');
  expect(document.querySelector('#roomTitle')?.textContent?.trim()).toBe('غرفة الصوت والمظهر');
});

test('a screen that can not be drawn leaves the page alive', () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {});
  screens.news.content = () => {
    throw new Error('broken');
  };
  showScreen('news');
  // Removed before the checks, so that a failing one does not leave the broken content to later
  // tests.
  delete screens.news.content;
  expect(report).toHaveBeenCalledOnce();
  // The heading is drawn apart from the body, so it still takes the focus when the body throws.
  expect(document.activeElement?.id).toBe('newsTitle');
  expect(rooms.voice.title).toBe('voiceRoom');
});
