import { nativeBridge } from './host-app';
import { PLATFORM_BASE_URL } from './transport';

/** What became of a page or dialog that opens outside this page. */
export interface OpenResult {
  opened: boolean;
  via?: 'native-tab' | 'external-browser' | 'custom-tab' | 'browser-tab' | 'native-dialog';
  mode?: 'signin' | 'signup';
  provider?: string;
  /** Why nothing opened. */
  reason?: string;
  message?: string;
}

/** Hands an address to a real browser: through the host app, else in a window that knows nothing of this page. */
export function openInBrowser(address: string, viaHost: 'native-tab' | 'external-browser'): OpenResult {
  const host = nativeBridge();
  if (host?.openUrl) {
    host.openUrl(address);
    return { opened: true, via: viaHost };
  }
  return openInWindow(address);
}

export function openInWindow(address: string): OpenResult {
  window.open(address, '_blank', 'noopener');
  return { opened: true, via: 'browser-tab' };
}

/** Opens the given address, or the platform itself. */
export function openExternal(address?: string): OpenResult {
  return openExternalUrl(address || PLATFORM_BASE_URL);
}

/** Opens a page of the platform. */
export function openPlatformUrl(path?: string): OpenResult {
  const page = path || '/';
  // Anything else would change the host that stands before it.
  return page.startsWith('/') ? openInBrowser(PLATFORM_BASE_URL + page, 'native-tab') : badUrl();
}

/** Opens an address that the user follows. */
export function openExternalUrl(url: string): OpenResult {
  const address = url.trim();
  return /^https?:\/\/\S+$/.test(address) ? openInBrowser(address, 'native-tab') : badUrl();
}

function badUrl(): OpenResult {
  return { opened: false, reason: 'BAD_URL', message: 'رابط غير صالح' };
}
