/*
 * Answers what people can ask for, in three sections: requests, app commands and kinds of reply.
 * The first two come with their own texts, while a reply's summary is taken from running its demo.
 * Everything is told in the one language found for the visitor, and nothing is stored.
 */
import type { UsageGuide } from '../../src/platform/endpoints/assistant';
import type { Lang } from '../../src/store/app-state';
import { type AppCommand, appCommands } from './assistant/app-commands';
import { type Demo, demos, sentenceFor } from './assistant/demos';
import { REQUESTS } from './assistant/requests';
import { readerOf } from './language-of';
import type { Route } from './route';
import type { Store } from './store';

type Service = UsageGuide['sections'][number]['services'][number];

const AREAS = {
  requests: { ar: 'اطلبها بكلماتك', en: 'Ask in your own words' },
  commands: { ar: 'ينفّذه التطبيق بنفسه', en: 'Done by the app itself' },
  replies: { ar: 'أنواع الردود', en: 'Kinds of replies' },
};

/** What people can ask for. The kinds of reply that the local assistant can show come last. A guest may read it too. */
export function guideRoute(store: Store): Route {
  return {
    method: 'GET',
    path: '/api/vorla/guide',
    handle({ visitor }) {
      const language = readerOf(store, visitor);
      const told = ({ title, summary, example }: AppCommand) =>
        service({ title: title[language], summary: summary[language], example: example[language] });
      const [requests, commands] = [REQUESTS.map(told), appCommands().map(told)];
      // A demo without a reply text gives an empty list here, so it is missing from both the
      // section and the total.
      const replies = demos.flatMap((demo) => serviceOf(demo, language));
      // A guest has no visitor record, so the guide is marked as not personal and the name stays
      // empty.
      const guide: UsageGuide = {
        personalized: visitor !== undefined,
        userName: visitor?.name ?? '',
        total: requests.length + commands.length + replies.length,
        sections: [
          { area: AREAS.requests[language], services: requests },
          { area: AREAS.commands[language], services: commands },
          { area: AREAS.replies[language], services: replies },
        ],
      };
      return { body: { ok: true, ...guide } };
    },
  };
}

/** Told by the first line of its own reply. */
function serviceOf(demo: Demo, language: Lang): Service[] {
  // The demo is run with an empty question; from a reply of `A`, a line break and `B`, only `A` is
  // kept.
  const [summary] = demo.answer(language, '').reply?.reply.split('\n') ?? [];
  return summary ? [service({ title: demo.name[language], summary, example: sentenceFor(demo, language) })] : [];
}

/**
 * Callers can't give a route, as the type leaves it out, so each service leads to the chat.
 */
function service(told: Omit<Service, 'route'>): Service {
  return { route: 'chat', ...told };
}
