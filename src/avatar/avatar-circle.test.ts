/*
 * Checks the avatar circle on a page that has no engine, from manifest to clip, placing and touch.
 * The circle keeps its state in module variables, on the window and in the live state, so the
 * setup resets what can be reset and the tests call init themselves before looking at the page
 * elements.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import manifest from '../../public/avatar/avatar-manifest.json';
import { byId } from '../shell/kit/page';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { avatarCircle } from './avatar-circle';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  window.BexaroAvatarManifest = manifest;
  delete window.BexaroAvatarEngineInstance;
});

/**
 * Cuts everything up to and including "bexaro-full-", so a path such as
 * full/bexaro-full-working.mp4 reads as working.mp4.
 */
const clip = () => document.getElementById('avatarVideo')?.dataset.clip?.replace(/.*bexaro-full-/, '');

test('without an engine he plays from the manifest, in the theme of the moment', () => {
  avatarCircle.init();
  avatarCircle.setState('');
  expect([avatarCircle.state, clip()]).toEqual(['waiting', 'idle-keyed.mp4']);
  avatarCircle.setState('working');
  expect(clip()).toBe('darkmode-working.mp4');
  state.theme = 'light';
  // Not awaited on purpose: the built-in manifest is adopted before the function first waits, so
  // the light clip can be checked straight away.
  void avatarCircle.loadManifest();
  expect(clip()).toBe('working.mp4');
  expect(avatarCircle.getClip('calling')?.video).toBe('full/bexaro-full-call-light-idle.mp4');
});

test('a manifest that names no states leaves a note in his place', () => {
  window.BexaroAvatarManifest = { files: manifest.files.map(({ file }) => ({ file })) };
  avatarCircle.init();
  avatarCircle.setState('speaking');
  expect([avatarCircle.hasManifest, avatarCircle.getClip('speaking')]).toEqual([true, undefined]);
  expect(document.getElementById('avatarFallback')?.hidden).toBe(false);
});

test('a place beyond the screen is brought to its edge, and an unknown size is the small one', () => {
  state.avatarPos = { x: 5000, y: -20 };
  avatarCircle.init();
  const wrap = document.getElementById('avatarWrap');
  expect(wrap?.style.top).toBe('0px');
  expect(Number.parseFloat(wrap?.style.left ?? '')).toBeLessThanOrEqual(innerWidth);
  // Full size clears the inline position; the unknown size after it falls back to small, which
  // puts the place at the edge again.
  avatarCircle.setSize('full');
  expect(wrap?.style.left).toBe('');
  avatarCircle.setSize('fullscreen');
  expect([avatarCircle.size, wrap?.style.top]).toEqual(['small', '0px']);
});

test('a long press calls nobody, also where its tap is handed on to him; a key does, a moment later', () => {
  vi.useFakeTimers();
  const openCall = vi.fn();
  Object.assign(window, { BexaroBridge: { openCall } });
  avatarCircle.init();
  const stage = byId('avatarStage');
  const touch = (type: string) =>
    stage.dispatchEvent(new PointerEvent(type, { pointerId: 1, isPrimary: true, bubbles: true }));
  touch('pointerdown');
  // Holding for 700 ms counts as a long press and changes the size to half. The click that follows
  // the release is swallowed, and one that comes 500 ms later opens the call.
  vi.advanceTimersByTime(700);
  touch('pointerup');
  stage.click();
  expect([avatarCircle.size, openCall.mock.calls.length]).toEqual(['half', 0]);
  vi.advanceTimersByTime(500);
  stage.click();
  expect(openCall).toHaveBeenCalledOnce();
  vi.useRealTimers();
  Reflect.deleteProperty(window, 'BexaroBridge');
});
