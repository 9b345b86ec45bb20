import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { chromiumPath } from './tools/chromium.mjs';

/** Pages in real browsers: where nobody can look again, one bad moment of the machine must not decide. */
const retry = process.env.CI ? 1 : 0;

export default defineConfig({
  test: {
    projects: [
      {
        // They ask a real server several hundred things, on a machine that may be busy.
        test: {
          name: 'platform',
          include: ['local/platform/**/*.test.ts', 'bench/**/*.test.ts'],
          // The assistant learns once for all of them.
          globalSetup: 'local/platform/assistant/deeds/hearing/learned.ts',
          testTimeout: 30_000,
          hookTimeout: 30_000,
        },
      },
      {
        define: { __PLATFORM_ORIGIN__: '""', __OWNER_EMAIL__: '""' },
        // Named here, since a library that is first found on the way reloads the running tests. The icons are a thousand
        // files, and come as one.
        optimizeDeps: { include: ['lucide'], exclude: ['lit-html'] },
        resolve: { conditions: ['module', 'browser', 'production'] },
        test: {
          // The page's code lives in a browser, and so do its tests.
          name: 'page',
          include: ['src/**/*.test.ts', 'local/*.test.ts'],
          // A busy machine gets to them late.
          testTimeout: 60_000,
          retry,
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            // A test names its moments in one time zone, wherever it runs.
            provider: playwright({
              launchOptions: { executablePath: chromiumPath() },
              contextOptions: { timezoneId: 'UTC' },
            }),
            instances: [{ browser: 'chromium', viewport: { width: 360, height: 740 } }],
          },
        },
      },
      {
        test: {
          // The built page, so `npm run build` comes first. A browser for each file: more of them at once only wait.
          name: 'e2e',
          include: ['e2e/**/*.test.ts'],
          maxWorkers: 4,
          retry,
          sequence: { groupOrder: 1 },
          testTimeout: 60_000,
          hookTimeout: 30_000,
        },
      },
    ],
  },
});
