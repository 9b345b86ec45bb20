import { randomUUID } from 'node:crypto';
import { AUTOMATION_ACTIONS, type Automation } from '../../../src/store/app-state';
import { automationIsDue } from '../../../src/store/automation-schedule';
import { NOTE_LENGTH } from '../../../src/store/stored/automations';
import { ammanDay } from '../../../src/util/time';
import { removing } from '../collection';
import { type Asked, type Feature, get, post } from '../feature';
import { always, clock, moment, needed, oneOf, readFields, trimmed } from '../fields';
import { forReader } from '../language-of';
import { table } from '../records';

const RUNS_KEPT = 20;
const ACTION_LABELS = {
  morning_summary: { ar: 'عرض الملخص الصباحي', en: 'Show the morning summary' },
  refresh_guide: { ar: 'تحديث الدليل', en: 'Refresh the guide' },
  chat_reminder: { ar: 'تذكير بالشات', en: 'Remind in the chat' },
};
const path = '/api/automations';

/** The account's automations. Its devices run them, and report how it went. */
export const automations = table<Automation>('automations', randomUUID);

export const automationFeatures: Feature[] = [
  get<{ automations: Automation[] }>(path, ({ mine }) => ({ automations: mine(automations).all() })),
  get<{ automations: Automation[] }>(`${path}/due`, ({ mine }) => ({ automations: due(mine(automations).all()) })),
  post<{ automation: Automation }>(path, ({ mine, body }) => {
    const { action, kind } = readFields(body, {
      action: needed(oneOf(AUTOMATION_ACTIONS, undefined)),
      kind: oneOf(['once', 'recurring'], 'recurring'),
    });
    const timing =
      kind === 'once' ? readFields(body, { runAt: needed(moment) }) : readFields(body, { time: needed(clock) });
    const { note } = readFields(body, { note: action === 'chat_reminder' ? needed(trimmed(NOTE_LENGTH)) : always('') });
    return { automation: mine(automations).add(newAutomation({ action, kind, ...timing, note })) };
  }),
  removing({ table: automations, path }),
  post(`${path}/:id/ran`, ({ mine, param, body }) => {
    const run = readFields(body, { status: needed(oneOf(['ok', 'failed'], undefined)), detail: trimmed(300) });
    const at = new Date().toISOString();
    const automation = mine(automations).get(param('id'));
    // Two devices that lie open carry it out in the same second.
    if (automation.lastRunStatus === 'ok' && !automationIsDue(automation)) return { automation };
    return {
      automation: Object.assign(automation, {
        runs: [...automation.runs, { at, ...run }].slice(-RUNS_KEPT),
        lastRunStatus: run.status,
        lastRunAt: at,
        lastRunDate: ammanDay(),
        lastRunDetail: run.detail,
      }),
    };
  }),
];

/** What an automation does, as its user would say it. */
export function titleOf(asked: Pick<Asked, 'shared'>, { note, action }: Automation): string {
  return note || forReader(asked, ACTION_LABELS[action]);
}

export function due(all: Automation[]): Automation[] {
  return all.filter((automation) => automationIsDue(automation));
}

export function newAutomation(
  fields: Pick<Automation, 'action' | 'kind'> & Partial<Automation>,
): Omit<Automation, 'id' | 'createdAt'> {
  return {
    time: '',
    runAt: '',
    note: '',
    runs: [],
    lastRunStatus: null,
    lastRunAt: null,
    lastRunDate: null,
    lastRunDetail: '',
    ...fields,
  };
}
