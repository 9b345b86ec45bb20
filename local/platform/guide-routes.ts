import type { UsageGuide } from '../../src/platform/endpoints/assistant';
import { demos } from './assistant/demos';
import type { Route } from './route';

/** What people can ask the local assistant for: the kinds of reply that it can show. A guest may read it too. */
export const guideRoutes: Route[] = [
  {
    method: 'GET',
    path: '/api/vorla/guide',
    handle({ visitor }) {
      const services = demos.flatMap(serviceOf);
      const guide: UsageGuide = {
        personalized: visitor !== undefined,
        userName: visitor?.name ?? '',
        total: services.length,
        sections: [{ area: 'أنواع الردود', services }],
      };
      return { body: { ok: true, ...guide } };
    },
  },
];

/** Told by the first line of its own reply. */
function serviceOf({ name, answer }: (typeof demos)[number]): UsageGuide['sections'][number]['services'] {
  const [summary] = answer('ar', '').reply?.reply.split('\n') ?? [];
  return summary ? [{ route: 'chat', title: name.ar, summary, example: name.ar }] : [];
}
