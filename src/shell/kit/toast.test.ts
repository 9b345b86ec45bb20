import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { showPage } from '../../testing/page';
import { failToast, toast, toastAction, toastNote } from './toast';

beforeEach(() => {
  vi.useFakeTimers();
  showPage();
});

afterEach(() => {
  vi.advanceTimersByTime(9000);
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

test('a new toast takes the place of the old one and of its action', () => {
  const undo = vi.fn();
  toastAction('حُذفت', 'تراجع', undo);
  toastNote('والمنصة لا ترد');
  expect(shown()).toBe('حُذفت — والمنصة لا ترد تراجع');
  toast('تم');
  expect(shown()).toBe('تم');
  failToast('تعذّر', undo);
  document.querySelector<HTMLElement>('.toast-action')?.click();
  expect(undo).toHaveBeenCalledOnce();
  expect(shown()).toBeUndefined();
});
