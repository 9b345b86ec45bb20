import { vi } from 'vitest';
import type { Account } from '../accounts';
import { featureRoute } from '../feature';
import { taskFeatures } from '../features/tasks';
import type { Store } from '../store';
import { type SharedRecords, sharedRecords } from './shared-records';
import { syncRoutes } from './sync-routes';

export type App = typeof import('./device-app');

const MINUTE = 60_000;
const ACCOUNT = { id: 'salma' } as Account;

/** What happens while a device waits for the answer to a request; true loses the answer. */
type Meanwhile = (request: number) => Promise<boolean> | boolean;

export interface Device {
  app: App;
  /** How far its clock is ahead. */
  skew: number;
}

/** Where a device keeps its state and what it shows needs a browser, and means nothing here. The test alone syncs. */
const IN_BROWSERS = {
  '../../../src/store/persistence': { save: () => {}, saveInPassing: () => {}, stateWritten: async () => {} },
  '../../../src/store/page-in-charge': { isInCharge: () => true },
  '../../../src/platform/page-left': { unlessLeft: async () => {} },
  '../../../src/shell/screens': { currentScreen: 'home' },
  '../../../src/shell/kit/toast': { toastNote: () => {} },
  '../../../src/shell/kit/held-view': { drawInPlace: (draw: () => void) => draw() },
  '../../../src/shell/kit/account/tried-again': { triedAgain: () => () => {}, cameOf: () => false },
  '../../../src/organiser/achievements': {},
  '../../../src/chat/quiet-sync': { syncQuietly: async () => {} },
};

/** Two devices of one account, with the platform between them. Time passes only as the test says. */
export async function openDevices() {
  vi.useFakeTimers({ toFake: ['Date'] });
  for (const [path, module] of Object.entries(IN_BROWSERS)) vi.doMock(path, () => module);
  vi.stubGlobal('window', globalThis);
  vi.stubGlobal('navigator', { onLine: true });
  vi.stubGlobal('__PLATFORM_ORIGIN__', 'http://platform');
  vi.stubGlobal('__OWNER_EMAIL__', '');
  const devices: [Device, Device] = [
    { app: await startApp(), skew: 10 * MINUTE },
    { app: await startApp(), skew: -10 * MINUTE },
  ];
  let now = 0;
  let platform: Store;
  /** Whose code runs; on the platform nobody's. */
  let running: Device | undefined;
  let meanwhile: Meanwhile = () => false;
  let requests = 0;

  function on<Result>(device: Device | undefined, work: () => Result): Result {
    const before = running;
    turnTo(device);
    try {
      return work();
    } finally {
      turnTo(before);
    }
  }

  function turnTo(device: Device | undefined): void {
    running = device;
    vi.setSystemTime(now + (device?.skew ?? 0));
  }

  function pass(ms: number): void {
    now += ms;
    turnTo(running);
  }

  vi.stubGlobal('fetch', async (url: string, { method, body }: { method: string; body?: string }) => {
    const [device, during, request] = [running, meanwhile, ++requests];
    pass(40);
    const { pathname, searchParams } = new URL(url);
    // So few changes on a page that much can happen between two pages.
    searchParams.set('limit', '2');
    const route = syncRoutes(platform).find((one) => one.path === pathname && one.method === method);
    const call = { account: () => ACCOUNT, body: body && JSON.parse(body), query: searchParams };
    const { body: reply } = on(undefined, () => route?.handle(call as never)) as { body: unknown };
    const text = JSON.stringify(reply);
    const date = new Date(now).toUTCString();
    const isLost = await during(request);
    [meanwhile, requests] = [during, request];
    turnTo(device);
    pass(40);
    if (isLost) throw new Error('The answer got lost');
    return { status: 200, headers: [['date', date]], text: async () => text };
  });

  /** Tasks go out on a road of their own too, which nothing holds up here. */
  const ask =
    (method: string, path = '/api/vorla/user-tasks') =>
    async (...sent: unknown[]) => {
      const feature = taskFeatures.find((one) => one.method === method && one.path.startsWith(path));
      const [id, body] = method === 'POST' ? [undefined, sent[0]] : sent;
      const call = { account: () => ACCOUNT, param: () => id, body };
      const reply = await on(undefined, () => feature && featureRoute(platform, feature).handle(call as never));
      return structuredClone(reply?.body);
    };
  vi.stubGlobal('BexaroPlatform', {
    fetchUserTasks: ask('GET'),
    saveUserTask: ask('POST'),
    updateUserTask: ask('PATCH'),
    deleteUserTask: ask('DELETE'),
  });

  return {
    devices,
    pass,
    on,
    onPlatform: (work: (records: SharedRecords) => void) =>
      on(undefined, () => work(sharedRecords(platform, ACCOUNT.id))),

    /** New devices and a new platform, for the next run. */
    reset(store: Store): void {
      now = Date.parse('2026-03-05T08:00:00.000Z');
      platform = store;
      for (const [place, device] of devices.entries()) {
        on(device, () => {
          device.app.live.replaceState({ ...device.app.blankState(), deviceId: `device ${place}` });
          device.app.signInAs('salma@example.com');
        });
      }
    },

    async sync(device: Device, during: Meanwhile = () => false): Promise<void> {
      const before = running;
      [meanwhile, requests] = [during, 0];
      turnTo(device);
      await device.app.syncNow().catch((error: Error) => {
        if (error.message !== 'The answer got lost') throw error;
      });
      turnTo(before);
    },

    close(): void {
      vi.useRealTimers();
      for (const path of Object.keys(IN_BROWSERS)) vi.doUnmock(path);
      vi.unstubAllGlobals();
    },
  };
}

/** The app's modules once more, so that each device has a live state of its own. */
async function startApp(): Promise<App> {
  vi.resetModules();
  return await import('./device-app');
}
