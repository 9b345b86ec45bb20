import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { chromiumPath } from './tools/chromium.mjs';

export default defineConfig({
  test: {
    projects: [
      {
        test: { name: 'platform', include: ['local/platform/**/*.test.ts'] },
      },
      {
        define: { __PLATFORM_ORIGIN__: '""', __OWNER_EMAIL__: '""' },
        test: {
          // The page's code lives in a browser, and so do its tests.
          name: 'page',
          include: ['src/**/*.test.ts', 'local/*.test.ts'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: { executablePath: chromiumPath() } }),
            instances: [{ browser: 'chromium', viewport: { width: 360, height: 740 } }],
          },
        },
      },
    ],
  },
});
