import { path } from '../path';
import { patch, post, read } from '../request';

/** Quiet mode: the platform holds notices back, and gives them out when asked. */
export const quiet = {
  fetchQuietPrefs: () => read<QuietPrefs>('/api/vorla/quiet'),
  /** Without an end it lasts until it is switched off. */
  saveQuietPrefs: (preferences: { enabled: boolean; until?: string | null }) =>
    patch<QuietPrefs>('/api/vorla/quiet', preferences),
  notifyQuiet: (notice: QuietNotice) => post('/api/vorla/quiet/notify', notice),
  fetchQuietDigest: () => read<{ deferredCount: number }>('/api/vorla/quiet/digest'),
  fetchDeferredNotifications: () => read<{ deferred: DeferredNotification[] }>('/api/vorla/quiet/deferred'),
  deliverDeferredNotification: (id: number) => post(path`/api/vorla/quiet/deferred/${id || ''}/deliver`),
};

export interface QuietPrefs {
  enabled: boolean;
  /** Whether it holds at this moment. */
  quietNow: boolean;
  /** When it ends by itself. Not every platform names it. */
  until?: string | null;
}

export interface QuietNotice {
  kind: string;
  title: string;
  body: string;
  source: string;
}

export interface DeferredNotification {
  id: number;
  kind: string;
  title: string;
  body: string;
}
