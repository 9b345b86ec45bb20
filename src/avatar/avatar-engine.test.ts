/*
 * Runs the avatar engine against a real sign engine and video element, with the circle replaced by
 * a mock. The setup loads the motion map and waits for it, so requests go to the sign engine
 * unless a test asks for a state without a motion. Playback starts after a frame and a warm-up,
 * which is why most checks poll with soon, while the returned states are compared at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import motionMap from '../../public/signs/motion-map.json';
import { webViewSpeech } from '../platform/speech/web-view';
import { AvatarEngine } from './avatar-engine';
import { SignEngine } from './sign-engine';

/** Clips load for a while on a busy machine. */
const soon = (check: () => void) => vi.waitFor(check, { timeout: 10_000 });

let engine: AvatarEngine;
let signs: SignEngine;
const circle = { setState: vi.fn() };

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  circle.setState.mockClear();
  const videoEl = Object.assign(document.createElement('video'), { muted: true });
  signs = new SignEngine({ videoEl, motionBase: '/avatar/', signsBase: '/signs/', avatarUI: circle });
  engine = new AvatarEngine({ avatarUI: circle, signEngine: signs, assetsBase: '/avatar', signsBase: '/signs' });
  await engine.loadMotionMapIntoEngine(motionMap);
});
afterEach(() => vi.restoreAllMocks());

// Returned state and played motion can differ: "working-desk" is a variant of working with a clip
// of its own, "responding" borrows the thinking motion, and the unknown "dancing" ends as waiting.
test.each([
  ['', 'waiting', 'waiting'],
  ['responding', 'responding', 'thinking'],
  ['reconnect', 'reconnect', 'waiting'],
  ['calling', 'calling', 'call-light'],
  ['working-desk', 'working', 'working-desk'],
  ['dancing', 'waiting', 'waiting'],
])('the request "%s" becomes %s and plays %s', async (requested, state, motion) => {
  expect(engine.requestState(requested)).toBe(state);
  await soon(() => expect(signs.getCurrentId()).toBe(motion));
});

test('it warms the clip that is played, and of quick requests plays the last', async () => {
  const played = vi.spyOn(signs, 'setMotionState');
  // The requests come within one frame, so the first three are stale before their work begins. The
  // address warmed is the working file because that is what the thinking motion plays.
  for (const state of ['working', 'waking', 'speaking', 'thinking']) engine.requestState(state);
  await soon(() => expect(played).toHaveBeenCalled());
  expect([played.mock.calls, engine._preloadedUrl]).toEqual([[['thinking']], '/avatar/full/bexaro-full-working.mp4']);
});

test('a newer request is not lost when a clip ends before it', async () => {
  engine.requestState('waking');
  await soon(() => expect(signs.getMotionState()).toBe('waking'));
  engine.requestState('working');
  // Ends the waking clip by hand while working is still pending; the end must not send him to the
  // circle.
  signs.videoEl?.dispatchEvent(new Event('ended'));
  await soon(() => expect(signs.getMotionState()).toBe('working'));
  expect(circle.setState).not.toHaveBeenCalled();
});

test('what no map shows goes to the circle, which does not send it back', async () => {
  // Checked inside the mock because the flag holds just for the length of this call.
  circle.setState.mockImplementation(() => expect(engine._delegatingToUI).toBe(true));
  engine.requestState('listening');
  await soon(() => expect(circle.setState).toHaveBeenCalledWith('listening'));
  expect([engine.requestState('SLEEPING'), engine.getState(), engine.state]).toEqual([
    'SLEEPING',
    'SLEEPING',
    'listening',
  ]);
});

test('a sign that is asked for while another state warms up is not run over', async () => {
  await signs.loadMap('/signs/sign-map.json');
  engine = new AvatarEngine({ avatarUI: circle, assetsBase: '/avatar', signsBase: '/signs' });
  const own = engine.signEngine;
  if (!own) throw new Error('no sign engine');
  // This engine built its own sign engine, which looked for its elements on the page; here it gets
  // the test's video and folders instead.
  Object.assign(own, { videoEl: signs.videoEl, signsBase: '/signs/', motionBase: '/avatar/' });
  await soon(() => expect([own.map !== null, engine.isMotionReady()]).toEqual([true, true]));
  engine.requestState('working');
  expect(engine.requestState('sign', { phraseId: 'mechanism-test' })).toMatchObject({ status: 'playing' });
  // Longer than the 800 ms a warm-up may take, so the earlier working request has had its chance
  // to play over the sign.
  await new Promise((resolve) => setTimeout(resolve, 900));
  expect([own.getState(), engine.state]).toEqual(['signing', 'signing']);
});

test('the network and the model move him only while he is free', () => {
  engine.requestState('speaking');
  engine.setPlatformOnline(false);
  expect(engine.state).toBe('speaking');
  engine.setPlatformOnline(true);
  engine.requestState('idle');
  engine.setPlatformOnline(false);
  expect(engine.state).toBe('reconnect');
  // Ready frees him from reconnect to waiting, and from waiting a download moves him on to
  // working.
  expect(engine.syncFromModelSnapshot({ state: 'ready' })).toBe('waiting');
  expect(engine.syncFromModelSnapshot({ state: 'downloading' })).toBe('working');
});

test('stopping him ends the speech and the mouth', () => {
  const cancel = vi.spyOn(speechSynthesis, 'cancel');
  void webViewSpeech.speak(new SpeechSynthesisUtterance('مرحبا'));
  engine.startLipSync({ text: 'مرحبا' });
  expect([engine.requestState('stop-speaking'), engine.getLipSyncStatus().visemeActive]).toEqual(['waiting', false]);
  expect(cancel).toHaveBeenCalled();
});

test('another theme shows at once', async () => {
  engine.requestState('working');
  await soon(() => expect(signs.getMotionState()).toBe('working'));
  engine.setDarkMode(true);
  // Checked without waiting, since a change of theme plays the new clip with no warm-up before it.
  expect(signs.videoEl?.dataset.clip).toBe('/avatar/full/bexaro-full-darkmode-working.mp4');
});
