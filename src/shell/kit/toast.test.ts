import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../../store/account';
import { state } from '../../store/live-state';
import '../../style.css';
import { watchComposerHeight } from '../../chat/composer';
import { showPage } from '../../testing/page';
import { openDialog } from './dialog';
import { byId } from './page';
import { failToast, noteOpened, toast, toastAction, toastNote, toastUntilAnswered, toastUntilOk } from './toast';

beforeEach(() => {
  vi.useFakeTimers();
  showPage();
});

afterEach(() => {
  // Else the toast of one test would wait in the next.
  noteAccountChange();
  vi.useRealTimers();
});

const shown = () => {
  const surface = document.querySelector('#toast.show');
  return surface?.textContent?.replace(/\s+/g, ' ').trim();
};

test('a short line goes by itself, a failure waits for an OK', () => {
  toast('تم الحفظ');
  expect(shown()).toBe('تم الحفظ');
  vi.advanceTimersByTime(2600);
  expect(shown()).toBeUndefined();
  toast('تعذّر الحفظ');
  vi.advanceTimersByTime(8999);
  expect(shown()).toBe('تعذّر الحفظ حسناً');
  vi.advanceTimersByTime(1);
  expect(shown()).toBeUndefined();
});

test('what is said while the phone is in a pocket waits until somebody looks', () => {
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  toast('تعذّر الحفظ');
  vi.advanceTimersByTime(60_000);
  isHidden.mockRestore();
  document.dispatchEvent(new Event('visibilitychange'));
  vi.advanceTimersByTime(8999);
  expect(shown()).toBe('تعذّر الحفظ حسناً');
  vi.advanceTimersByTime(1);
  expect(shown()).toBeUndefined();
});

test('a new toast takes the place of the old one and of its action', () => {
  const undo = vi.fn();
  for (let times = 0; times < 2; times++) toastNote('المنصة لا ترد');
  expect(shown()).toBe('المنصة لا ترد');
  toastAction('حُذفت', 'تراجع', undo);
  for (let times = 0; times < 4; times++) toastNote('والمنصة لا ترد');
  expect(shown()).toBe('حُذفت — والمنصة لا ترد تراجع');
  toastNote('والمنصة لا ترد')();
  expect(shown()).toBe('حُذفت تراجع');
  toast('تم');
  expect(shown()).toBe('تم');
  failToast('تعذّر', undo);
  document.querySelector<HTMLElement>('.toast-action')?.click();
  expect(undo).toHaveBeenCalledOnce();
  expect(shown()).toBeUndefined();
});

test('what has to be read stays until its OK, also when a failure is noted meanwhile, but not for the next person', () => {
  toastUntilOk('دخلت بحساب ليلى');
  toastNote('والمنصة لا ترد');
  expect(shown()).toBe('دخلت بحساب ليلى — والمنصة لا ترد حسناً');
  vi.advanceTimersByTime(60_000);
  expect(shown()).toBe('دخلت بحساب ليلى حسناً');
  noteAccountChange();
  expect(shown()).toBeUndefined();
});

test('what waits for an answer comes back after any other toast, until it is answered in one way or another', () => {
  const open = vi.fn();
  const answered = vi.fn();
  const withdraw = toastUntilAnswered('خذ الدواء', 'افتح', open);
  toastUntilAnswered('موعد ليلى', 'افتح', open, 'home', answered);
  toast('تم الحفظ');
  expect(shown()).toBe('تم الحفظ');
  vi.advanceTimersByTime(2600);
  expect(shown()).toBe('موعد ليلى افتح');
  noteOpened('home');
  expect(shown()).toBe('خذ الدواء افتح');
  toast('تم الحفظ');
  withdraw();
  expect(shown()).toBe('تم الحفظ');
  vi.advanceTimersByTime(2600);
  toastUntilAnswered('خذ الدواء', 'افتح', open, undefined, answered);
  document.querySelector<HTMLElement>('.toast-action[aria-label]')?.click();
  expect([shown(), open.mock.calls.length, answered.mock.calls.length]).toEqual([undefined, 0, 2]);
});

test('whoever moves by keys, or has the focus on its button, is waited for', () => {
  const button = document.body.appendChild(document.createElement('button'));
  button.focus();
  toastAction('حُذفت', 'تراجع', () => {});
  vi.advanceTimersByTime(2000);
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab' }));
  vi.advanceTimersByTime(2000);
  document.querySelector<HTMLElement>('.toast-action')?.focus();
  vi.advanceTimersByTime(60_000);
  expect(shown()).toBe('حُذفت تراجع');
  document.querySelector<HTMLElement>('.toast-action')?.click();
  expect([shown(), document.activeElement]).toEqual([undefined, button]);
});

test('with the accessibility mode on, a toast with a button stays until it has its answer', () => {
  state.settings.accessMode = true;
  toastAction('حُذفت', 'تراجع', () => {});
  vi.advanceTimersByTime(60_000);
  expect(shown()).toBe('حُذفت تراجع');
  toast('تم');
  vi.advanceTimersByTime(2600);
  expect(shown()).toBeUndefined();
  state.settings.accessMode = false;
});

test('one that waits covers neither the composer, nor another screen, nor what lies over the page', async () => {
  document.documentElement.className = 'reduced-motion';
  const box = (part: string) => document.querySelector(part)?.getBoundingClientRect() ?? new DOMRect();
  document.body.dataset.screen = 'home';
  watchComposerHeight();
  toastUntilAnswered('خذ الدواء', 'افتح', () => {});
  await vi.waitFor(() => expect(box('#toast').bottom).toBeLessThanOrEqual(box('.composer').top));
  expect(box('#homeScroll').bottom).toBeLessThanOrEqual(box('#toast').top);
  document.body.dataset.screen = 'tasks';
  document.querySelector('#screen-home')?.classList.remove('active');
  await vi.waitFor(() => expect(box('#main').bottom).toBeLessThanOrEqual(box('#toast').top));
  const dialog = openDialog({ title: 'تأكيد', content: () => 'نص طويل '.repeat(900) });
  expect(box('#toast').bottom).toBeLessThanOrEqual(box('.modal').top);
  dialog.close();
  document.documentElement.className = '';
});

test('where there is no room for one that waits, the composer and the buttons of a call stay where they are', () => {
  document.documentElement.className = 'reduced-motion';
  document.body.dataset.screen = 'home';
  for (const id of ['page', 'callScreen']) byId(id).style.blockSize = '340px';
  byId('callScreen').classList.add('active');
  const parts = ['.composer', '#callEnd'];
  const places = () => parts.map((part) => document.querySelector(part)?.getBoundingClientRect().top);
  const before = places();
  toastUntilAnswered('خذ الدواء', 'افتح', () => {});
  expect(places()).toEqual(before);
  document.documentElement.className = '';
});

test('a failure that happens again is said again', async () => {
  const said: string[] = [];
  const ear = new MutationObserver((changes) => {
    for (const { addedNodes } of changes) said.push(...[...addedNodes].map(({ textContent }) => textContent ?? ''));
  });
  ear.observe(document.querySelector('#toast') as Element, { childList: true });
  for (let time = 0; time < 2; time++) toast('تعذّر الحفظ');
  await Promise.resolve();
  ear.disconnect();
  expect(said.filter((text) => text === 'تعذّر الحفظ')).toHaveLength(2);
});
