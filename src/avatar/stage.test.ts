/*
 * Runs the stage against a real video element and real clips, and checks which of video, still and
 * fallback is visible and whether the clip moves. Each test gets new elements, and since
 * `stageFor` keeps one stage per video element, a new stage as well. The motion setting is shared
 * by all tests, so it is put back after each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { applyAccessibility } from '../shell/accessibility';
import { state } from '../store/live-state';
import { stageFor } from './stage';

/** Clips load for a while on a busy machine. */
const soon = (check: () => void) => vi.waitFor(check, { timeout: 10_000 });

const clip = (motion: string) => `/avatar/full/bexaro-full-${motion}.mp4`;

let video: HTMLVideoElement;
let still: HTMLImageElement;
let fallback: HTMLElement;

beforeEach(() => {
  // Browsers commonly let a muted video start without a touch, which these tests need.
  video = Object.assign(document.createElement('video'), { muted: true });
  still = document.createElement('img');
  // Must be set before `stageFor` runs, as the stage reads its own still from this attribute once,
  // when created.
  still.src = '/avatar/bexaro-cutout.webp';
  fallback = document.createElement('p');
  document.body.replaceChildren(video, still, fallback);
});
afterEach(() => wantLessMotion(false));

function wantLessMotion(wanted: boolean): void {
  state.settings.reducedMotion = wanted;
  applyAccessibility();
}

const shown = () => [video, still, fallback].filter(({ hidden }) => !hidden);
/**
 * `paused` turns false as soon as play is asked for; only a time above 0 shows that the clip
 * moves.
 */
const isRunning = () => !video.paused && video.currentTime > 0;

test('of quick requests the last one runs, with nothing over it', async () => {
  const stage = stageFor(video, { still, fallback });
  const ended = vi.fn();
  // Each motion is asked for twice in a row, so the second request meets a file already marked as
  // loaded and only rewinds it.
  for (const motion of ['waking', 'working', 'idle', 'milestone', 'making'].flatMap((each) => [each, each])) {
    stage.play({ address: clip(motion), loop: motion === 'making', onEnd: ended });
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  await soon(() => expect(isRunning()).toBe(true));
  expect([video.currentSrc.endsWith(clip('making')), shown()]).toEqual([true, [video]]);
  expect(ended).not.toHaveBeenCalled();
});

test('a clip leads on at its end, unless another one is on its way', async () => {
  const stage = stageFor(video, { still, fallback });
  const ended = vi.fn();
  const playToItsEnd = async () => {
    stage.play({ address: clip('waking'), loop: false, onEnd: ended });
    await soon(() => expect(isRunning()).toBe(true));
  };
  const end = async () => {
    video.currentTime = video.duration - 0.05;
    await soon(() => expect(video.ended).toBe(true));
  };
  await playToItsEnd();
  await end();
  await soon(() => expect(ended).toHaveBeenCalledTimes(1));
  await playToItsEnd();
  // Drops the pending `onEnd`, so the clip still ends but the count stays at 1.
  stage.expectNext();
  await end();
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(ended).toHaveBeenCalledTimes(1);
});

test('a lost file leaves the still, and is looked for again at the next request', async () => {
  const stage = stageFor(video, { still, fallback });
  stage.play({ address: 'data:video/mp4,lost', loop: true });
  await soon(() => expect(shown()).toEqual([still]));
  // Spied on only now, so the first load does not count. The error removed `data-clip`; with the
  // mark still there, the same address would not load again.
  const load = vi.spyOn(video, 'load');
  stage.play({ address: 'data:video/mp4,lost', loop: true });
  expect(load).toHaveBeenCalled();
});

test('a refused start is tried again, and then waits for a touch', async () => {
  vi.useFakeTimers();
  const play = vi.spyOn(video, 'play').mockRejectedValue(new DOMException('', 'NotAllowedError'));
  stageFor(video, { still, fallback }).play({ address: clip('idle'), loop: true });
  // Tries fall at 0, 500, 1000 and 1500 ms: one start and three retries, four calls. The rest of
  // the 5000 ms shows that no fifth follows.
  await vi.advanceTimersByTimeAsync(5000);
  expect([play.mock.calls.length, shown()]).toEqual([4, [still]]);
  // The real `play` must be back before the touch, which starts a new round of tries.
  play.mockRestore();
  vi.useRealTimers();
  document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  await soon(() => expect([isRunning(), shown()]).toEqual([true, [video]]));
});

test('in his small circle the endless clip is a small copy, and grown he is as sharp as ever', async () => {
  const box = document.createElement('div');
  // The small copy is chosen only when the parent's `clientWidth` is exactly 48.
  box.style.inlineSize = '48px';
  video.before(box);
  box.append(video);
  const stage = stageFor(video, { still, fallback });
  stage.play({ address: clip('idle'), loop: true });
  await soon(() => expect([isRunning(), video.videoWidth]).toEqual([true, 144]));
  box.style.inlineSize = '300px';
  stage.refit();
  await soon(() => expect([isRunning(), video.videoWidth]).toEqual([true, 480]));
});

test('for who wants less motion he stands still, and what plays once is over at once; a sign moves all the same', async () => {
  wantLessMotion(true);
  const stage = stageFor(video, { still, fallback });
  const ended = vi.fn();
  stage.play({ address: clip('milestone'), loop: false, onEnd: ended });
  expect(shown()).toEqual([still]);
  // The end comes from a timer, not within `play`, hence the wait.
  await soon(() => expect(ended).toHaveBeenCalledTimes(1));
  stage.play({ address: clip('making'), loop: false, isSign: true });
  await soon(() => expect([isRunning(), shown()]).toEqual([true, [video]]));
  stage.play({ address: clip('idle'), loop: true });
  expect(shown()).toEqual([still]);
  // The stage kept the looping clip while standing still, so the change of setting alone plays it
  // again.
  wantLessMotion(false);
  await soon(() => expect([isRunning(), shown()]).toEqual([true, [video]]));
});
