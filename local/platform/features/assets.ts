import type {
  CarMaintenanceRecord,
  CarMaintenanceReply,
  UserAsset,
  UserAssetsReply,
} from '../../../src/platform/endpoints/assets';
import { addingOrDeleting } from '../collection';
import { daysUntil } from '../days';
import { type Feature, get } from '../feature';
import { day, needed, number, oneOf, optional, trimmed } from '../fields';
import { table } from '../records';

type KeptAsset = Omit<UserAsset, 'status' | 'daysLeft'>;

const SOON_DAYS = 30;

const assets = table<KeptAsset>('user-assets');
const oilChanges = table<CarMaintenanceRecord>('car-maintenance');

/** What the user holds that expires, and the car's oil changes. */
export const assetFeatures: Feature[] = [
  get<UserAssetsReply>('/api/vorla/user-assets', ({ mine }) => {
    const all = mine(assets).all().map(withStatus);
    return { assets: all, alerts: all.filter(({ status }) => status !== 'ok') };
  }),
  addingOrDeleting({
    table: assets,
    path: '/api/vorla/user-assets',
    item: 'asset',
    fields: {
      name: needed(trimmed(120)),
      type: oneOf(['license', 'driving_license', 'passport', 'asset', 'other'], 'other'),
      startDate: optional(day),
      expiryDate: optional(day),
    },
  }),

  get<CarMaintenanceReply>('/api/vorla/car-maintenance', ({ mine }) => {
    const records = mine(oilChanges)
      .all()
      .sort((one, other) => other.date.localeCompare(one.date));
    return { records, last: records[0] ?? null };
  }),
  addingOrDeleting({
    table: oilChanges,
    path: '/api/vorla/car-maintenance',
    item: 'record',
    fields: { date: needed(day), km: needed(number(0, 10_000_000)), note: optional(trimmed(300)) },
  }),
];

function withStatus(asset: KeptAsset): UserAsset {
  const daysLeft = daysUntil(asset.expiryDate);
  if (daysLeft === undefined || daysLeft > SOON_DAYS) return { ...asset, daysLeft, status: 'ok' };
  return { ...asset, daysLeft, status: daysLeft < 0 ? 'expired' : 'soon' };
}
