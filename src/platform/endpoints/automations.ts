import type { Automation, AutomationAction, AutomationRun, Owned } from '../../store/app-state';
import { asText, cut } from '../../util/text';
import { path } from '../path';
import { post, readList, remove } from '../request';

/** The account's automations. The device runs them, and reports how it went. */
export const automations = {
  fetchAutomations: () => readList<PlatformAutomation>('/api/automations', 'automations'),
  fetchDueAutomations: () => readList<PlatformAutomation>('/api/automations/due', 'automations'),
  createAutomation,
  deleteAutomation: (id: string) => remove(path`/api/automations/${id || ''}`),
  reportAutomationRun: (id: string, status: AutomationRun['status'], detail?: string) =>
    post(path`/api/automations/${id || ''}/ran`, { status, detail: cut(asText(detail), 300) }),
};

/** A daily one at a time in Amman, or with `once` one that runs at a moment. Only a reminder has a note. */
function createAutomation(
  action: AutomationAction,
  time: string,
  note?: string,
  once?: { kind?: 'once'; runAt?: string },
) {
  const runsOnce = once?.kind === 'once';
  return post<{ automation: PlatformAutomation }>('/api/automations', {
    action: asText(action),
    time: runsOnce ? '' : asText(time),
    ...(runsOnce && { kind: 'once', runAt: asText(once.runAt) }),
    ...(action === 'chat_reminder' && { note: asText(note) }),
  });
}

export type PlatformAutomation = Omit<Automation, keyof Owned>;
