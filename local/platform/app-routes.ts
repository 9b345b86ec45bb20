import type { Route } from './route';

/** What the app asks before anybody is signed in. */
export const appRoutes: Route[] = [
  { method: 'GET', path: '/api/v1/health', handle: () => ({ body: { ok: true } }) },
  {
    method: 'GET',
    path: '/api/vorla/app/latest-version',
    handle({ query }) {
      const current = query.get('current') ?? '';
      const none = { updateAvailable: false, force: false, apkReady: false, apkUrl: '' };
      return { body: { ok: true, channel: 'website', current, latest: current, ...none } };
    },
  },
];
