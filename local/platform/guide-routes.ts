import type { UsageGuide } from '../../src/platform/endpoints/assistant';
import { appCommands } from './assistant/app-commands';
import { demos } from './assistant/demos';
import type { Route } from './route';

/** What people can ask for: what the app does by itself, and the kinds of reply that the local assistant can show. A guest may read it too. */
export const guideRoutes: Route[] = [
  {
    method: 'GET',
    path: '/api/vorla/guide',
    handle({ visitor }) {
      const commands = appCommands().map(({ example, ...command }) => ({
        route: 'chat',
        ...command,
        example: example.ar,
      }));
      const replies = demos.flatMap(serviceOf);
      const guide: UsageGuide = {
        personalized: visitor !== undefined,
        userName: visitor?.name ?? '',
        total: commands.length + replies.length,
        sections: [
          { area: 'ينفّذه التطبيق بنفسه', services: commands },
          { area: 'أنواع الردود', services: replies },
        ],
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
