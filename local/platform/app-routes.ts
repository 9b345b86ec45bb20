import { page } from './page';
import type { Route } from './route';
import type { Switches } from './switches';

const PACKAGE = '/local/bexaro.apk';

/** Where the platform helps with a forgotten password. This one sends no mail. */
const FORGOTTEN = page(
  'نسيت كلمة السر؟ · Forgot your password?',
  '<p>المنصة المحلية لا ترسل بريدًا، فأنشئ حسابًا جديدًا.<br>The local platform sends no mail: open a new account.</p>',
  '',
);

/** What the app asks before anybody is signed in. */
export function appRoutes(switches: Switches): Route[] {
  return [
    { method: 'GET', path: '/api/v1/health', handle: () => ({ body: { ok: true } }) },
    {
      method: 'GET',
      path: '/api/vorla/app/latest-version',
      handle({ query }) {
        const current = query.get('current') ?? '';
        const release = switches.release();
        const updateAvailable = release !== 'none';
        const apkReady = updateAvailable && !release.endsWith('unpublished');
        const latest = updateAvailable ? next(current) : current;
        const update = {
          updateAvailable,
          force: release.startsWith('mandatory'),
          apkReady,
          apkUrl: apkReady ? PACKAGE : '',
        };
        return { body: { ok: true, channel: 'website', current, latest, ...update } };
      },
    },
    { method: 'GET', path: '/login', handle: () => ({ page: FORGOTTEN }) },
    {
      method: 'GET',
      path: PACKAGE,
      // No phone installs it; it only shows that the download works.
      handle: () => ({
        file: { type: 'application/vnd.android.package-archive', content: Buffer.from('The local platform’s update') },
      }),
    },
  ];
}

/** The version after this one. */
function next(version: string): string {
  return version.replace(/\d*$/, (last) => String(Number(last) + 1));
}
