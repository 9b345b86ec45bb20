import { post, read } from '../request';
import type { Draft } from './records';

/** What the user holds that expires, and the car's oil changes. */
export const assets = {
  fetchUserAssets: () => read<UserAssetsReply>('/api/vorla/user-assets'),
  saveUserAsset: (asset: Pick<UserAsset, 'name' | 'type' | 'startDate' | 'expiryDate'>) =>
    post('/api/vorla/user-assets', { action: 'add', ...asset }),
  deleteUserAsset: (id: number) => post('/api/vorla/user-assets', { action: 'delete', id }),

  fetchCarMaintenance: () => read<CarMaintenanceReply>('/api/vorla/car-maintenance'),
  saveCarMaintenance: (change: Draft<CarMaintenanceRecord>) =>
    post('/api/vorla/car-maintenance', { action: 'add', ...change }),
  deleteCarMaintenance: (id: number) => post('/api/vorla/car-maintenance', { action: 'delete', id }),
};

export interface UserAssetsReply {
  ok: boolean;
  assets: UserAsset[];
  /** Those that have expired, or soon will. */
  alerts: UserAsset[];
}

export interface UserAsset {
  id: number;
  name: string;
  type: 'license' | 'driving_license' | 'passport' | 'asset' | 'other';
  /** The dates are written as YYYY-MM-DD. */
  startDate?: string;
  expiryDate?: string;
  status: 'expired' | 'soon' | 'ok';
  /** Until it expires; missing for one without an end. */
  daysLeft?: number;
}

export interface CarMaintenanceReply {
  ok: boolean;
  records: CarMaintenanceRecord[];
  last: CarMaintenanceRecord | null;
}

/** An oil change. */
export interface CarMaintenanceRecord {
  id: number;
  /** As YYYY-MM-DD. */
  date: string;
  km: number;
  note?: string;
}
