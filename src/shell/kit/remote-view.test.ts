import { html, render } from 'lit-html';
import { beforeEach, expect, test, vi } from 'vitest';
import { PlatformError } from '../../platform/platform-error';
import { noteAccountChange } from '../../store/account';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { MINUTE_MS } from '../../util/time';
import { opening, readAgain } from './account/opening-reads';
import { t } from './language';
import { remoteView } from './remote-view';
import { signInDoor } from './sign-in-door';

let answer: (names: string[]) => void;
let refuse: (error: unknown) => void;
const place = document.createElement('div');
const text = () => place.textContent?.replace(/\s+/g, ' ').trim();
const settled = () => new Promise((resolve) => setTimeout(resolve));

const names = remoteView<string[]>({
  read: () =>
    new Promise((resolve, reject) => {
      answer = resolve;
      refuse = reject;
    }),
  content: (list) => html`<p>${list.join(' ')}</p>`,
  guestNote: 'dailyGuest',
  failed: 'dailyGuest',
  redraw: draw,
});

function draw(): void {
  render(names.view(), place);
}

beforeEach(() => {
  replaceState(blankState());
  state.role = 'user';
});

test('loads, tells a failure, and shows the content after a retry', async () => {
  void names.load();
  draw();
  expect(place.querySelector('[role=status]')).not.toBeNull();
  refuse(new Error('المنصة مشغولة'));
  await settled();
  expect(text()).toContain('سجّل دخولك أولاً');
  place.querySelector('button')?.click();
  answer(['سامر']);
  await settled();
  expect(text()).toBe('سامر');
});

test('a session that has ended is told as such, and leads to the sign-in, as it does for a guest', async () => {
  signInDoor.open = vi.fn();
  void names.load();
  refuse(new PlatformError('HTTP 401', 401));
  await settled();
  expect(text()).toContain(t('sessionExpiredWhy'));
  place.querySelector('button')?.click();
  state.role = 'guest';
  draw();
  expect(text()).toContain(t('dailyGuest'));
  place.querySelector('button')?.click();
  expect(signInDoor.open).toHaveBeenCalledTimes(2);
});

test('a view that stays on the screen asks again for the next account', async () => {
  void names.load();
  answer(['سامر']);
  await settled();
  noteAccountChange();
  draw();
  answer(['ليان']);
  await settled();
  expect(text()).toBe('ليان');
});

test('a late reply and one to another account show nothing', async () => {
  const overtaken = names.source.load();
  const late = answer;
  void names.load();
  late(['قديم']);
  await settled();
  expect(text()).not.toContain('قديم');
  answer(['جديد']);
  // Who waited for the late one has what the newer one brought.
  expect(await overtaken).toBe(true);
  expect(text()).toBe('جديد');
  void names.load();
  noteAccountChange();
  answer(['حساب سابق']);
  await settled();
  draw();
  expect(text()).toBe('');
});

test('who comes back before the network does keeps what was known, and hears of a failure after the second try', async () => {
  vi.useFakeTimers();
  const lost = async () => {
    refuse(new Error('لا اتصال'));
    await vi.advanceTimersByTimeAsync(0);
  };
  opening(() => void names.load());
  answer(['سامر']);
  await vi.advanceTimersByTimeAsync(MINUTE_MS);
  readAgain();
  draw();
  expect(text()).toBe('سامر');
  await lost();
  expect(text()).toBe('سامر');
  await vi.advanceTimersByTimeAsync(5000);
  await lost();
  expect(text()).toContain(t('dailyGuest'));
  expect(text()).toContain('سامر');
  vi.useRealTimers();
});
