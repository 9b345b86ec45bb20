import { t } from './kit/language';
import { toast } from './kit/toast';

/** The phone's settings for the app, where somebody allows again what they once refused for good. */
export function openAppSettings(): void {
  try {
    if (!window.BexaroNative?.openAppSettings) throw new Error('The host app does not open settings');
    window.BexaroNative.openAppSettings();
  } catch {
    toast(t('appSettingsUnavailable'));
  }
}
