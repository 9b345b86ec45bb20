import { webAddress } from '../util/address';
import { guarded } from '../util/guard';
import { foreignHost, PLATFORM_ORIGIN } from '../util/platform-origin';

/** An address from the platform, whose paths it leaves without its origin. */
export function platformAddress(value: unknown): string | undefined {
  return webAddress(value, PLATFORM_ORIGIN);
}

/** Opens an address in a real browser. False when it is no web address, or nothing can open it. */
export function openAddress(value: unknown): boolean {
  const address = platformAddress(value);
  try {
    return address !== undefined && window.BexaroPlatform?.openExternalUrl(address).opened === true;
  } catch {
    return false;
  }
}

/** Gives a file of another site to the browser. False where it lies on the platform, from which the app gets it itself. */
export function openForeignFile(value: unknown): boolean {
  const address = platformAddress(value);
  return address !== undefined && foreignHost(address) !== undefined && openAddress(address);
}

/** The platform's own pages, outside the app. */
export function openPlatform(): void {
  const open = window.BexaroPlatform?.openExternal;
  const isOpen = open && guarded(() => open()?.opened !== false);
  if (!isOpen) window.open(PLATFORM_ORIGIN, '_blank', 'noopener');
}
