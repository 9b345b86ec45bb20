import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../../store/account';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { addTask } from '../../store/tasks-and-memory';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { currentScreen, showScreen } from '../screens';
import { doLogout } from './sign-out';

const syncNow = vi.fn();
const logout = vi.fn();

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('layan@example.com');
  addTask({ title: 'خبز' });
  showScreen('room');
  vi.resetAllMocks();
  vi.useFakeTimers();
  logout.mockResolvedValue({ ok: true });
  window.BexaroPlatform = { syncNow, logout } as unknown as Window['BexaroPlatform'];
});

afterEach(() => {
  vi.useRealTimers();
  delete window.BexaroPlatform;
});

test.each<[how: string, round: () => Promise<unknown>, rounds: number, ms: number]>([
  ['fails', () => Promise.reject(new Error('offline')), 1, 0],
  ['hangs', () => new Promise(() => {}), 1, 10_000],
  ['waits for another', () => Promise.resolve({ ok: false, reason: 'ALREADY_RUNNING' }), 50, 10_000],
])('a last sync round that %s lets nobody wait for long', async (_, round, rounds, ms) => {
  syncNow.mockImplementation(round);
  const leaving = doLogout();
  await vi.advanceTimersByTimeAsync(Math.max(0, ms - 1));
  expect(logout).toHaveBeenCalledTimes(ms ? 0 : 1);
  await vi.advanceTimersByTimeAsync(1);
  await leaving;
  expect(logout).toHaveBeenCalledOnce();
  expect(syncNow).toHaveBeenCalledTimes(rounds);
  expect(currentScreen).toBe('login');
});

test('who has signed in during the last round stays', async () => {
  syncNow.mockReturnValue(new Promise(() => {}));
  const leaving = doLogout();
  signInAs('omar@example.com');
  noteAccountChange();
  await vi.advanceTimersByTimeAsync(10_000);
  await leaving;
  expect(logout).not.toHaveBeenCalled();
  expect([state.userEmail, currentScreen]).toEqual(['omar@example.com', 'room']);
});
