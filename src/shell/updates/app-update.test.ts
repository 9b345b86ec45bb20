/*
 * Checks the update flow through `appUpdate`, with mocks on `window` for the platform and the
 * host, and reads the results from the page's dialogs and toast. The first two tables cover what a
 * check leads to, by the platform's answer and by who asked. The rest covers which package
 * addresses are accepted and when a download counts as started.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LatestVersionInfo } from '../../platform/endpoints/device';
import { showPage } from '../../testing/page';
import { closeDialogs, closeTopDialog } from '../kit/dialog';
import { t } from '../kit/language';
import type { TextKey } from '../strings';
import { appUpdate } from './app-update';

const getLatestAppVersion = vi.fn();
const openExternalUrl = vi.fn();
const downloadAndInstallApk = vi.fn();
const openWindow = vi.spyOn(window, 'open');

beforeEach(() => {
  showPage();
  vi.resetAllMocks();
  // A package given as a path gets this origin put before it, hence `location.origin` in the
  // expected addresses.
  const platform = { getLatestAppVersion, openExternalUrl, PLATFORM_BASE_URL: location.origin };
  Object.assign(window, { BexaroPlatform: platform, BexaroNative: { downloadAndInstallApk } });
});

// A mandatory dialog is still open when its test ends, and must not be counted in the next one.
afterEach(() => {
  closeDialogs();
  Reflect.deleteProperty(window, 'BexaroPlatform');
  Reflect.deleteProperty(window, 'BexaroNative');
});

const dialogs = () => document.querySelectorAll<HTMLElement>('[data-testid="app-update-dialog"]');
const toast = () => document.getElementById('toast')?.textContent?.trim() ?? '';

test.each<[answer: LatestVersionInfo | null | Error, text: TextKey]>([
  [{ ok: true, updateAvailable: false }, 'updateUpToDate'],
  [{ ok: false, updateAvailable: false }, 'updateCheckFailed'],
  [null, 'updateCheckFailed'],
  [new Error('HTTP 503'), 'updateCheckFailed'],
])('the answer %o is told to who asked, and to nobody else', async (answer, text) => {
  getLatestAppVersion.mockImplementation(async () => {
    if (answer instanceof Error) throw answer;
    return answer;
  });
  // The automatic check goes first, while the toast is still empty; after the manual one its
  // silence could not be seen.
  await appUpdate.check();
  expect(toast()).toBe('');
  await appUpdate.check({ manual: true });
  expect(toast()).toContain(t(text));
  expect(dialogs()).toHaveLength(0);
});

const ready = { apkReady: true, apkUrl: '/app.apk' };

test.each<[info: LatestVersionInfo, title: TextKey, buttons: TextKey[], notes: TextKey[]]>([
  [ready, 'updateAvailable', ['updateLater', 'updateNow'], []],
  [{ apkReady: false, apkUrl: '/app.apk' }, 'updateAvailable', ['updateLater'], ['updateNoApk']],
  [{ force: true, ...ready }, 'updateRequired', ['updateNow'], ['updateRequiredNote']],
  [{ force: true }, 'updateRequired', ['updateLater'], ['updateRequiredNote', 'updateNoApk']],
  [{ force: true, apkReady: true, apkUrl: '' }, 'updateRequired', ['updateLater'], ['updateRequiredNote']],
])(
  'the update %o is offered once, and only a mandatory one with its package insists',
  async (info, title, buttons, notes) => {
    getLatestAppVersion.mockResolvedValue({ ok: true, updateAvailable: true, latest: '3.1', ...info });
    // The second check either outdates the automatic offer while that waits or closes its dialog,
    // so one dialog remains.
    await Promise.all([appUpdate.check(), appUpdate.check({ manual: true })]);
    expect(dialogs()).toHaveLength(1);
    const [dialog] = dialogs();
    expect(dialog?.querySelector('h2')?.textContent).toBe(t(title));
    const texts = (tag: string) => [...(dialog?.querySelectorAll(tag) ?? [])].map((element) => element.textContent);
    expect(texts('button')).toEqual(buttons.map((key) => t(key)));
    // The first paragraph is the version line, which each dialog has.
    expect(texts('p').slice(1)).toEqual(notes.map((key) => t(key)));
    dialog?.click();
    closeTopDialog();
    expect(dialogs()).toHaveLength(buttons.includes('updateLater') ? 0 : 1);
  },
);

test.each([
  ['app.apk', `${location.origin}/app.apk`],
  [' /app.apk', `${location.origin}/app.apk`],
  ['HTTPS://example.com/app.apk', 'HTTPS://example.com/app.apk'],
  ['', undefined],
  ['http://example.com/app.apk', undefined],
  ['javascript:alert(1)', `${location.origin}/javascript:alert(1)`],
])('the package "%s" is fetched from %s', (given, address) => {
  appUpdate.startDownload(given);
  expect(downloadAndInstallApk.mock.calls).toEqual(address ? [[address]] : []);
  expect(toast()).toContain(t(address ? 'updateDownloadStarted' : 'updateCheckFailed'));
});

test('a download has started only when somebody took it', () => {
  const refuse = () => {
    throw new Error('refused');
  };
  downloadAndInstallApk.mockImplementation(refuse);
  // The host throws in each round. Round 1 ends at `openExternalUrl`; round 2 goes on to
  // `window.open`, whose null still counts as started; in round 3 that throws too. Hence 3 and 2
  // calls.
  openExternalUrl.mockReturnValueOnce({ opened: true }).mockReturnValue({ opened: false });
  openWindow.mockReturnValueOnce(null).mockImplementation(refuse);
  for (const text of ['updateDownloadStarted', 'updateDownloadStarted', 'updateCheckFailed'] as const) {
    appUpdate.startDownload('https://example.com/app.apk');
    expect(toast()).toContain(t(text));
  }
  expect([openExternalUrl.mock.calls.length, openWindow.mock.calls.length]).toEqual([3, 2]);
});
