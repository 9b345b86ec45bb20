import { webAddress } from '../../util/address';
import { PLATFORM_ORIGIN } from '../../util/platform-origin';
import { t } from '../kit/language';
import { toast } from '../kit/toast';

/** Hands the package to the host app, which installs it, or else to a browser. */
export function startAppUpdateDownload(packageAddress: unknown): void {
  const address = resolveApkUrl(packageAddress);
  const started = isTrusted(address) && ways.some((start) => succeeds(() => start(address)));
  toast(t(started ? 'updateDownloadStarted' : 'updateCheckFailed'));
}

/** The absolute address of a package, which may come as a path on the platform; empty for none. */
export function resolveApkUrl(packageAddress: unknown): string {
  const address = String(packageAddress ?? '').trim();
  if (!address || /^https?:\/\//i.test(address)) return address;
  const platform = window.BexaroPlatform?.PLATFORM_BASE_URL || PLATFORM_ORIGIN;
  return `${platform}${address.startsWith('/') ? '' : '/'}${address}`;
}

/** Each gives true once the download is under way. */
const ways: ((address: string) => boolean)[] = [
  (address) => {
    const host = window.BexaroNative;
    if (!host?.downloadAndInstallApk) return false;
    host.downloadAndInstallApk(address);
    return true;
  },
  (address) => window.BexaroPlatform?.openExternalUrl(address).opened === true,
  (address) => {
    window.open(address, '_blank', 'noopener');
    return true;
  },
];

/** What gets installed must not be changed on its way. Only the platform that this build belongs to may do without. */
function isTrusted(address: string): boolean {
  const url = webAddress(address, PLATFORM_ORIGIN) ?? '';
  return url.startsWith('https://') || url.startsWith(`${PLATFORM_ORIGIN}/`);
}

function succeeds(start: () => boolean): boolean {
  try {
    return start();
  } catch (error) {
    console.error(error);
    return false;
  }
}
