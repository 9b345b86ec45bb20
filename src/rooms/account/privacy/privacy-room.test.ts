import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { closeDialogs } from '../../../shell/kit/dialog';
import { t } from '../../../shell/kit/language';
import { byId } from '../../../shell/kit/page';
import { openRoom } from '../../../shell/rooms';
import { noteAccountChange } from '../../../store/account';
import { replaceState, state } from '../../../store/live-state';
import { blankState } from '../../../store/state-fields';
import { signInAs } from '../../../testing/account';
import { showPage } from '../../../testing/page';
import '../instructions-room';
import './privacy-room';

const platform = {
  fetchIdentityAccess: vi.fn(
    async (): Promise<object> => ({ ok: true, memory: { lastAccessAt: '2026-12-30T22:00:00Z' } }),
  ),
  logIdentityAccess: vi.fn(async () => ({})),
  fetchQuietPrefs: vi.fn(async (): Promise<object> => ({ enabled: false })),
  saveQuietPrefs: vi.fn(async () => ({})),
  fetchQuietDigest: vi.fn(async () => ({ deferredCount: 2 })),
  fetchDeferredNotifications: vi.fn(async () => ({ deferred: [{ id: 1, title: 'رتّب أسبوعك', kind: 'proactive' }] })),
  deliverDeferredNotification: vi.fn(async () => ({})),
};

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 2, 5, 12) });
  vi.clearAllMocks();
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  window.BexaroPlatform = platform as unknown as Window['BexaroPlatform'];
});

afterEach(() => {
  vi.useRealTimers();
});

const choose = async (end: string) => {
  await userEvent.fill(byId('quietUntil'), end);
  byId('quietUntil').blur();
};
const shows = (text: string) => vi.waitFor(() => expect(byId('roomBody').textContent).toContain(text));

test('while nobody knows whether quiet mode is on, a tap reads it and switches nothing', async () => {
  platform.fetchQuietPrefs.mockRejectedValueOnce(new Error('HTTP 500'));
  openRoom('privacy');
  await shows(t('quietLoadFailed'));
  byId('quietToggle').click();
  await shows(t('quietOff'));
  expect(platform.saveQuietPrefs).not.toHaveBeenCalled();
});

test('quiet mode ends at the moment that the phone’s clock showed, and a second tap sends nothing', async () => {
  openRoom('privacy');
  await shows('رتّب أسبوعك');
  await userEvent.fill(byId('quietUntil'), '2027-03-05T18:30');
  platform.fetchQuietPrefs.mockResolvedValue({ enabled: true });
  byId('quietToggle').click();
  byId('quietToggle').click();
  await shows(t('quietOn'));
  const until = new Date(2027, 2, 5, 18, 30).toISOString();
  expect(platform.saveQuietPrefs.mock.calls).toEqual([[{ enabled: true, until }]]);
  await vi.waitFor(() => expect(byId('quietToggle').ariaDisabled).toBe('false'));
  byId('quietToggle').click();
  expect(platform.saveQuietPrefs).toHaveBeenLastCalledWith({ enabled: false, until: null });
});

test('while quiet mode is on, its field holds the account’s end, and another one that is chosen there counts', async () => {
  const moment = (hour: number) => new Date(2027, 2, 5, hour, 30).toISOString();
  const end = () => (byId('quietUntil') as HTMLInputElement).value;
  platform.fetchQuietPrefs.mockResolvedValue({ enabled: true, until: moment(18) });
  openRoom('privacy');
  await vi.waitFor(() => expect(end()).toBe('2027-03-05T18:30'));
  platform.saveQuietPrefs.mockRejectedValueOnce({ status: 400 });
  await choose('2027-03-05T20:30');
  await vi.waitFor(() => expect(end()).toBe('2027-03-05T18:30'));
  platform.fetchQuietPrefs.mockResolvedValue({ enabled: true, until: moment(21) });
  await choose('2027-03-05T21:30');
  await vi.waitFor(() => expect(platform.fetchQuietPrefs).toHaveBeenCalledTimes(2));
  expect(platform.saveQuietPrefs.mock.calls).toEqual([20, 21].map((hour) => [{ enabled: true, until: moment(hour) }]));
  expect(end()).toBe('2027-03-05T21:30');
});

test('quiet mode is not switched on until a moment that has passed, and the end of last time is none', async () => {
  const until = new Date(2027, 2, 5, 18, 30).toISOString();
  platform.fetchQuietPrefs.mockImplementation(async () => ({ enabled: false, until: null }));
  openRoom('privacy');
  await shows(t('quietOff'));
  await choose('2027-03-05T11:00');
  byId('quietToggle').click();
  await vi.waitFor(() => expect(byId('toast').textContent).toContain(t('quietUntilPast')));
  expect(platform.saveQuietPrefs).not.toHaveBeenCalled();

  platform.fetchQuietPrefs.mockImplementation(async () => ({ enabled: true, until }));
  await choose('2027-03-05T18:30');
  byId('quietToggle').click();
  await shows(t('quietOn'));
  vi.setSystemTime(new Date(2027, 2, 6, 12));
  platform.fetchQuietPrefs.mockImplementation(async () => ({ enabled: false, until: null }));
  openRoom('privacy');
  await shows(t('quietOff'));
  byId('quietToggle').click();
  expect(platform.saveQuietPrefs.mock.calls).toEqual([[{ enabled: true, until }], [{ enabled: true }]]);
});

test('a notice that was put off stays on view once it is asked for, also where the account has given it out before', async () => {
  platform.deliverDeferredNotification.mockRejectedValueOnce({ status: 404 });
  openRoom('privacy');
  await shows('رتّب أسبوعك');
  platform.fetchDeferredNotifications.mockResolvedValue({ deferred: [] });
  byId('quietDeferred').querySelector('button')?.click();
  await vi.waitFor(() => expect(byId('quietDeferred').querySelector('.left')).toBeTruthy());
  expect(document.querySelector('.modal')?.textContent).toContain('رتّب أسبوعك');
  closeDialogs();
});

test('a card tells its last access, from this phone where the account does not, and to nobody else', async () => {
  state.instructionsUpdatedAt = '2026-12-01T10:00:00Z';
  openRoom('privacy');
  await shows('30/12/2026');
  expect(byId('identity-soul').textContent).toContain(t('identityNoAccess'));
  expect(byId('identity-soul').textContent).toContain('01/12/2026');
  byId('identity-soul').click();
  await vi.waitFor(() => byId('instructionsText'));
  expect(platform.logIdentityAccess).toHaveBeenCalledWith('soul');
  platform.fetchIdentityAccess.mockResolvedValueOnce({ ok: false });
  openRoom('privacy');
  await shows(t('identityLoadFailed'));
  expect(byId('identity-soul').textContent).not.toContain(t('identityNoAccess'));
  signInAs('b@example.com');
  noteAccountChange();
  openRoom('privacy');
  expect(byId('identity-soul').textContent).toContain(t('identityNoAccess'));
});

test('a guest reads everything and asks the account for nothing', async () => {
  signInAs('');
  noteAccountChange();
  openRoom('privacy');
  for (let taps = 0; taps < 51; taps++) {
    byId('identity-memory').click();
    openRoom('privacy');
  }
  byId('quietToggle').click();
  expect(state.identityAccessLog).toHaveLength(50);
  expect(Object.values(platform).flatMap((call) => call.mock.calls as unknown[])).toEqual([]);
});
