import type { DeferredNotification, QuietNotice, QuietPrefs } from '../../../src/platform/endpoints/quiet';
import { type Feature, get, patch, post } from '../feature';
import { flag, moment, needed, readChanges, readFields, trimmed } from '../fields';
import { single, table } from '../records';

interface QuietSettings {
  enabled: boolean;
  /** Without an end it lasts until it is switched off. */
  until: string | null;
}

const settings = single<QuietSettings>('quiet', () => ({ enabled: false, until: null }));
/** Reaches the user at once in any case. */
const URGENT = /^(?:approval|security|payment)/i;

const deferred = table<DeferredNotification>('deferred-notices');

/** Notices that come while the user wants quiet wait here until they are asked for. */
export const quietFeatures: Feature[] = [
  get<QuietPrefs>('/api/vorla/quiet', ({ my }) => state(my(settings))),
  patch<QuietPrefs>('/api/vorla/quiet', ({ my, body }) =>
    state(Object.assign(my(settings), { until: null }, readChanges(body, { enabled: flag, until: moment }))),
  ),
  post<{ deferred: boolean }>('/api/vorla/quiet/notify', ({ my, mine, body }) => {
    const notice: QuietNotice = readFields(body, {
      kind: needed(trimmed(60)),
      title: needed(trimmed(200)),
      body: trimmed(1000),
      source: trimmed(60),
    });
    const { quietNow } = state(my(settings));
    const isDeferred = quietNow && !URGENT.test(notice.kind);
    // Every start of the app hands over what it would have shown.
    const isKept = mine(deferred)
      .all()
      .some(({ kind, title }) => kind === notice.kind && title === notice.title);
    if (isDeferred && !isKept) mine(deferred).add(notice);
    return { deferred: isDeferred };
  }),
  get('/api/vorla/quiet/digest', ({ mine }) => ({ deferredCount: mine(deferred).all().length })),
  get<{ deferred: DeferredNotification[] }>('/api/vorla/quiet/deferred', ({ mine }) => ({
    deferred: mine(deferred).all(),
  })),
  post('/api/vorla/quiet/deferred/:id/deliver', ({ mine, param }) => {
    const notification = mine(deferred).get(param('id'));
    mine(deferred).remove(notification.id);
    return { notification };
  }),
];

function state({ enabled, until }: QuietSettings): QuietPrefs {
  const quietNow = enabled && (!until || Date.parse(until) > Date.now());
  return { enabled: quietNow, until: quietNow ? until : null, quietNow };
}
