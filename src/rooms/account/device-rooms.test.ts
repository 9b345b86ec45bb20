/*
 * Drives the device, alerts and apps-by-size rooms through the page: opens a room, waits for its
 * texts to appear and counts the calls on mocked platform operations. The page, the state and the
 * account are set anew before each test. The room modules are loaded once and keep their own
 * variables, so the account change announced in the setup is what clears leftovers such as the
 * last health reading.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { renderAll } from '../../shell/redraw';
import { openRoom } from '../../shell/rooms';
import { noteAccountChange } from '../../store/account';
import { replaceState } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { displayMoment } from '../../util/time';
import './alerts-room';
import './apps-by-size-room';
import './device-room';
import { refreshDeviceHealth } from './device-health';

const platform = {
  reportDeviceHealth: vi.fn(),
  fetchDeviceAlerts: vi.fn(),
  fetchUserAssets: vi.fn(),
  health: vi.fn(),
  me: vi.fn(),
};
const battery = vi.fn();

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  // The reset also wipes recorded calls, so counts start at zero in each test. The empty object
  // then answers for every operation a test does not set itself.
  for (const operation of Object.values(platform)) operation.mockReset().mockResolvedValue({});
  window.BexaroPlatform = platform as unknown as Window['BexaroPlatform'];
  battery.mockReset().mockResolvedValue({ level: 0.456, charging: true });
  Object.assign(navigator, { getBattery: battery });
});

afterEach(() => {
  // Only the app list tests set this bridge, and it must not linger for the tests that follow.
  window.BexaroNative = undefined;
});

const text = (id: string) => byId(id).textContent?.trim();
/**
 * Repeats the check until it holds, since the rooms draw again only after their answers have
 * arrived.
 */
const reads = (id: string, shown: string) => vi.waitFor(() => expect(text(id)).toContain(shown));

test('an opening reads the device once and tells the account, and redraws ask for nothing', async () => {
  // 0.149 must round to 15%. The second alert has neither a level nor a known kind and must not
  // upset the drawing.
  platform.fetchDeviceAlerts.mockResolvedValue({ alerts: [{ kind: 'low-battery', level: 0.149 }, { kind: 'new' }] });
  openRoom('device');
  await reads('deviceHealthStatus', t('deviceHealthSaved'));
  await reads('deviceHealthAlerts', `15% · ${t('deviceAlertLowBatteryAction')}`);
  expect(text('deviceHealthBattery')).toBe(`46% · ${t('deviceHealthCharging')}`);
  expect(text('deviceHealthMemory')).toMatch(/^\d+\.\d MB$/);
  // The time shown is compared with the one actually sent, as it cannot be known beforehand.
  const [[snapshot]] = platform.reportDeviceHealth.mock.calls as [[{ at: string }]];
  expect(text('deviceHealthLast')).toBe(displayMoment(snapshot.at));
  // Ten redraws must leave each count at the single call made by the opening.
  for (let times = 0; times < 10; times++) renderAll();
  expect(
    [platform.reportDeviceHealth, platform.fetchDeviceAlerts, battery].map((one) => one.mock.calls.length),
  ).toEqual([1, 1, 1]);
  // Now both go wrong in different ways: the alerts resolve with an unusable answer, and the
  // report rejects.
  platform.fetchDeviceAlerts.mockResolvedValue({ ok: false });
  platform.reportDeviceHealth.mockRejectedValue(new Error('asleep'));
  byId('deviceHealthRefresh').click();
  // This tap falls into the refresh still running and is ignored, which is why two reports are
  // counted in the end: one from the opening and one from both taps.
  byId('deviceHealthRefresh').click();
  await reads('deviceHealthStatus', t('deviceHealthSaveFailed'));
  // Failures leave the earlier alert and the time of the last successful report standing.
  expect(text('deviceHealthAlerts')).toContain('15%');
  expect(text('deviceHealthLast')).toBe(displayMoment(snapshot.at));
  expect(platform.reportDeviceHealth).toHaveBeenCalledTimes(2);
});

test('what was read for one account is neither sent nor shown for the next', async () => {
  // Holds the resolver of the first battery reading, so the test decides when that reading ends.
  let answer = (_: object) => {};
  battery.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  openRoom('device');
  await vi.waitFor(() => expect(battery).toHaveBeenCalled());
  // The account changes while the reading is still open.
  signInAs('');
  noteAccountChange();
  renderAll();
  answer({ level: 0.1, charging: false });
  // The late answer would read 10%. Seeing 46% proves that the card shows a second reading, made
  // with the default mock.
  await reads('deviceHealthBattery', '46%');
  // For the account now in place a refresh still reads the device, yet both call lists must stay
  // empty.
  await refreshDeviceHealth();
  expect(text('deviceHealthLast')).toBe(t('deviceHealthNever'));
  expect([platform.reportDeviceHealth, platform.fetchDeviceAlerts].flatMap((one) => one.mock.calls)).toEqual([]);
});

// Each row gives the answers to `health` and `me`, the texts expected after the online status, and
// the role at the end, if there is one.
test.each([
  [true, { user: { role: 'client' } }, ['platformAvailable', 'loginSuccess'], '(client)'],
  [true, {}, ['platformAvailable', 'notLoggedIn'], ''],
  [false, {}, ['platformUnavailable'], ''],
] as const)('the connection check: reachable %s, %j', async (reachable, me, found, end) => {
  platform.health.mockResolvedValue({ reachable });
  platform.me.mockResolvedValue(me);
  openRoom('device');
  byId('checkConnection').click();
  // Read without waiting: the waking note has to stand as soon as the button is tapped.
  expect(text('connectionStatus')).toBe(t('platformWaking'));
  const line = [`${t('platformStatus')}: ${t('online')}`, ...found.map((key) => t(key))].join(' · ');
  await reads('connectionStatus', [line, end].filter(Boolean).join(' '));
});

test('an unusable answer is no good news about what expires', async () => {
  // This answer resolves instead of rejecting, so it has to be recognised as a failure and not
  // taken for an empty list.
  platform.fetchUserAssets.mockResolvedValue({ ok: false });
  openRoom('alerts');
  await reads('assetAlerts', t('alAssetFailed'));
  platform.fetchUserAssets.mockResolvedValue({
    alerts: [{ name: 'جواز', expiryDate: '2027-01-05', status: 'expired' }],
  });
  // The button beside the failure asks again, this time with a usable answer.
  byId('assetAlerts').querySelector('button')?.click();
  await reads('assetAlerts', `جواز — ${t('assetsExpired')}`);
});

test('apps stand by size and then by name, and no size or date is made up', async () => {
  // Late in the evening by local time, so a date taken from UTC could come out as another day.
  const lastUsedAt = new Date(2026, 0, 5, 23, 30).getTime();
  // `a` and `b` share a size and must fall back to their names. 1024 ** 2 - 1 bytes stay just
  // below a megabyte and read "1024.0 KB". A size of 0 is a real size, whereas a last use of 0
  // counts as unknown.
  const apps = [
    { name: 'none' },
    { name: 'b', sizeBytes: 1023 },
    { name: 'a', sizeBytes: 1023, lastUsedAt },
    { name: 'zero', sizeBytes: 0, lastUsedAt: 0 },
    { packageName: 'com.example', sizeBytes: 1024 ** 3 },
    { name: 'rounded', sizeBytes: 1024 ** 2 - 1 },
  ];
  window.BexaroNative = { getInstalledApps: () => JSON.stringify({ ok: true, apps }) };
  openRoom('appsBySize');
  await reads('roomBody', 'com.example');
  const rows = [...byId('roomBody').querySelectorAll('.pairs > div')];
  const unknown = t('appsBySizeLastUsedUnknown');
  expect(rows.map((row) => [...row.children].map((part) => part.textContent?.trim()))).toEqual([
    ['com.example', '1.0 GB', unknown],
    ['rounded', '1024.0 KB', unknown],
    ['a', '1023 B', t('appsBySizeLastUsed', { d: '05/01/2026' })],
    ['b', '1023 B', unknown],
    ['zero', '0 B', unknown],
    ['none', t('appsBySizeSizeUnknown'), unknown],
  ]);
});

// Undefined stands for no bridge at all. A text that cannot be parsed, like the lone brace, makes
// the list unavailable, while a sound answer without `apps` counts as empty.
test.each([
  [undefined, 'appsBySizeNoBridge'],
  ['', 'appsBySizeUnavailable'],
  ['{', 'appsBySizeUnavailable'],
  ['{"ok":false,"reason":"usage_access_required"}', 'appsBySizePermissionNote'],
  ['{"ok":true}', 'appsBySizeEmpty'],
] as const)('the host app’s list %j', async (list, note) => {
  window.BexaroNative = list === undefined ? undefined : { getInstalledApps: () => list };
  openRoom('appsBySize');
  await reads('roomBody', t(note));
});
