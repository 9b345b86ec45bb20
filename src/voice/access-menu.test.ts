import { afterEach, beforeEach, expect, test } from 'vitest';
import { closeDialogs } from '../shell/kit/dialog';
import { byId } from '../shell/kit/page';
import { state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { access } from './access-menu';
import { toggleReadAloud } from './read-aloud';

const root = document.documentElement;
const row = (text: string) =>
  [...document.querySelectorAll<HTMLElement>('#accessMenu .row, #accessMenu .switch')].find((part) =>
    (part.ariaLabel ?? part.textContent)?.includes(text),
  );

beforeEach(() => {
  showPage();
  state.settings = blankState().settings;
});

afterEach(() => {
  closeDialogs();
  access.setAccessMode(false);
});

test('a profile sets everything at once, and turning access mode off leaves what it set', () => {
  toggleReadAloud();
  access.openMenu();
  row('الصم')?.click();
  expect(state.settings).toMatchObject({ accessMode: true, accessProfile: 'deaf', readAloud: false, fontScale: 150 });
  expect([row('الصم')?.querySelector('.icon') !== null, byId('speakerBtn').ariaPressed]).toEqual([true, 'false']);
  expect([root.className, root.dataset.fontScale]).toEqual(['high-contrast access-mode', '150']);
  expect(access.shouldConfirmSend()).toBe(true);

  row('وضع التسهيلات')?.click();
  expect([row('الصم')?.querySelector('.icon') !== null, access.shouldConfirmSend()]).toEqual([false, false]);
  expect([root.className, root.dataset.fontScale]).toEqual(['high-contrast', '150']);
  expect(access.applyProfile('nobody')).toBe(false);
});
