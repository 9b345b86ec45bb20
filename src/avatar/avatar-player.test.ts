/*
 * Drives the player through its public methods and reads the result from the DOM: the clip mark on
 * the video, the status text and the sizes returned. Each test starts with a fresh container and
 * player, and media events are dispatched by hand instead of waiting for playback. The last test
 * compares real rectangles, so it needs an environment that lays out elements.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AvatarPlayer } from './avatar-player';

let place: HTMLElement;
let player: AvatarPlayer;

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  place = document.createElement('div');
  // Replacing all children also removes a send button that an earlier test left in the body.
  document.body.replaceChildren(place);
  player = new AvatarPlayer(place, { assetsBase: '/avatar/' });
});
afterEach(() => vi.restoreAllMocks());

const clip = () => place.querySelector('video')?.dataset.clip;
const status = () => place.querySelector('.bexaro-avatar-status')?.textContent;

test.each([
  ['waiting', false, 'bexaro-idle.webm', 'بكسارو بستنى'],
  ['call-dark', false, 'full/bexaro-full-call-light-idle.mp4', 'مكالمة'],
  ['reconnect', true, 'full/bexaro-full-darkmode-waking.mp4', 'إعادة الاتصال…'],
  ['dancing', true, 'full/bexaro-full-darkmode-idle.mp4', 'بكسارو بستنى'],
])('%s (dark: %s) plays %s', (state, isDark, file, label) => {
  player.setDarkMode(isDark);
  player.setState(state);
  // 'dancing' is no known state, so it becomes 'waiting', whose row uses the idle motion.
  // 'call-dark' yields the light file here because the theme picks the clip, not the state's name.
  expect([clip(), status()]).toEqual([`/avatar/${file}`, label]);
});

test('a clip that plays once ends in idle, and a condition of the app covers the state until it is over', () => {
  player.setState('milestone');
  place.querySelector('video')?.dispatchEvent(new Event('ended'));
  expect(player.getState()).toBe('idle');
  player.setState('speaking');
  player.setSystemState('ERROR');
  expect([player.getState(), status(), place.querySelector('video')?.hidden]).toEqual(['ERROR', 'ERROR', true]);
  player.clearSystemState();
  expect(player.getState()).toBe('speaking');
});

test('the work that was chosen shows at once, and again the next time', () => {
  player.setState('working');
  // The state is already 'working', so the new clip must load without another setState.
  player.setWorkingVariant(true);
  expect(clip()).toBe('/avatar/bexaro-making.webm');
  player.setState('idle');
  player.setState('working');
  expect(clip()).toBe('/avatar/bexaro-making.webm');
});

test('a large player gives way to the send button and to a question for consent', () => {
  place.style.cssText = 'position:fixed;inset:0';
  document.body.append(Object.assign(document.createElement('button'), { id: 'send', textContent: '↑' }));
  player = new AvatarPlayer(place, { assetsBase: '/avatar/', sendButtonSelector: '#send' });
  expect([player.setSize('half'), player.ensureSendButtonVisible()]).toEqual(['small', false]);
  place.style.cssText = 'position:fixed;inset:50% 0 0 50%';
  expect([player.setSize('half'), player.ensureSendButtonVisible()]).toEqual(['half', true]);
  player.onConsentSheetShown();
  // From 'small' the cycle asks for 'half', but an open consent sheet holds the size at 'small'.
  expect(player.cycleSize()).toBe('small');
});
