import type { DeviceAlert, DeviceHealthSnapshot } from '../../../src/platform/endpoints/device';
import { isRecord } from '../../../src/util/record';
import { type Feature, get, post } from '../feature';
import { single } from '../records';
import { Refusal } from '../refusal';

const LOW_BATTERY = 0.2;

const health = single('device-health', () => ({ last: null as DeviceHealthSnapshot | null }));

/** How the account's device says that it is, and what follows from it. */
export const deviceFeatures: Feature[] = [
  post('/api/device/health', ({ my, body }) => {
    if (!isRecord(body) || !(isRecord(body.battery) || isRecord(body.memory)))
      throw new Refusal(400, 'لا قياس في هذا الطلب', 'This request holds no measurement');
    my(health).last = body as unknown as DeviceHealthSnapshot;
    return {};
  }),
  get<{ health: DeviceHealthSnapshot | null }>('/api/device/health', ({ my }) => ({ health: my(health).last })),
  get<{ alerts: DeviceAlert[] }>('/api/device/alerts', ({ my }) => {
    const battery = my(health).last?.battery;
    const isLow = battery && !battery.charging && battery.level <= LOW_BATTERY;
    return { alerts: isLow ? [{ kind: 'low-battery', level: battery.level }] : [] };
  }),
];
