/*
 * Checks that unsent composer text outlives the end of the app, stays with the account that wrote
 * it, and goes with a sign-out. The tests share the page's composer and the stored draft, and
 * `restart` plays one end and new start of the app.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '../boot/bridge';
import { replaceState } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { signOutWipe } from '../store/wipes';
import { showPage } from '../testing/page';
import { dictateInto } from '../voice/dictated-text';
import { keepDraft } from './draft';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  keepDraft();
});

const composer = () => document.getElementById('composerInput') as HTMLTextAreaElement;
const signIn = (email: string) => window.BexaroBridge.setRole('user', 'ليان', email);

/**
 * The `pagehide` event stores the text at once. Emptying the field then proves that what stands in
 * it afterwards came from storage through `keepDraft`.
 */
function restart(): string {
  window.dispatchEvent(new Event('pagehide'));
  composer().value = '';
  keepDraft();
  return composer().value;
}

test('a half-written message outlives a restart and an ended session, and nobody else finds it', () => {
  signIn('a@example.com');
  composer().value = 'عزيزتي رنا';
  expect(restart()).toBe('عزيزتي رنا');
  window.BexaroBridge.setRole('guest');
  expect(restart()).toBe('عزيزتي رنا');
  signIn('b@example.com');
  expect(composer().value).toBe('');
  expect(restart()).toBe('');
});

test('what a guest writes goes along with the sign-in, and ends with a sign-out', async () => {
  composer().value = 'سؤال';
  restart();
  signIn('a@example.com');
  expect(restart()).toBe('سؤال');
  await signOutWipe();
  expect(restart()).toBe('');
});

test('what was dictated is kept as what was typed, also when the app ends without a word', () => {
  // Faked before the dictation, so that the rest timer of 1000 ms starts on the fake clock. No
  // `pagehide` is sent here.
  vi.useFakeTimers();
  dictateInto(composer())('ذكّرني بدواء أمي');
  vi.advanceTimersByTime(1000);
  vi.useRealTimers();
  composer().value = '';
  keepDraft();
  expect(composer().value).toBe('ذكّرني بدواء أمي');
});
