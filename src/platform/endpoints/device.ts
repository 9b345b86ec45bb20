import { APP_VERSION } from '../../store';
import { path } from '../path';
import { post, read } from '../request';
import { DEFAULT_TIMEOUT_MS } from '../transport';

/** The device and the app on it. */
export const device = {
  getLatestAppVersion: () =>
    read<LatestVersionInfo>(path`/api/vorla/app/latest-version${{ current: APP_VERSION }}`, DEFAULT_TIMEOUT_MS),

  reportDeviceHealth: (snapshot: DeviceHealthSnapshot) => post('/api/device/health', snapshot),
  fetchDeviceHealth: () => read('/api/device/health'),
  fetchDeviceAlerts: () => read<{ alerts: DeviceAlert[] }>('/api/device/alerts'),
};

export interface LatestVersionInfo {
  /** False when the platform has no usable answer. */
  ok?: boolean;
  updateAvailable?: boolean;
  force?: boolean;
  latest?: string;
  apkReady?: boolean;
  /** An absolute address, or a path on the platform. */
  apkUrl?: string;
}

/** What the web view tells about the device; null where it tells nothing. */
export interface DeviceHealthSnapshot {
  /** The level lies between 0 and 1. */
  battery: { level: number; charging: boolean } | null;
  /** In bytes. */
  memory: Record<'usedJSHeapSize' | 'totalJSHeapSize' | 'jsHeapSizeLimit', number | null> | null;
  online: boolean | null;
  at: string;
}

export interface DeviceAlert {
  kind: 'low-battery';
  /** Between 0 and 1. */
  level?: number;
}
