import { beforeEach, expect, test, vi } from 'vitest';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { backButton } from './back-button';
import { openDrawer } from './drawer';
import { openRoom, rooms } from './rooms';
import { currentScreen, type ScreenName, screens, showScreen } from './screens';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  state.seenLogin = true;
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

test('back closes the drawer first, and leaves the app on the home screen and on the first sign-in', () => {
  vi.useFakeTimers();
  openDrawer();
  expect(backButton.handle()).toBe(true);
  // The drawer still slides out, and the next press is not spent on it.
  expect(backButton.handle()).toBe(false);
  state.seenLogin = false;
  showScreen('login');
  expect(backButton.handle()).toBe(false);
  vi.runAllTimers();
  vi.useRealTimers();
});

test('an id that no room has changes nothing at all', () => {
  openRoom('voice');
  showScreen('home');
  openRoom('toString');
  expect(currentScreen).toBe('home');
  showScreen('room');
  expect(document.querySelector('#roomTitle')?.textContent?.trim()).toBe('غرفة الصوت والمظهر');
});

test('a screen that can not be drawn leaves the page alive', () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {});
  screens.news.content = () => {
    throw new Error('broken');
  };
  showScreen('news');
  delete screens.news.content;
  expect(report).toHaveBeenCalledOnce();
  expect(document.activeElement?.id).toBe('newsTitle');
  expect(rooms.voice.title).toBe('voiceRoom');
});
