import type {
  ActivityLog,
  ActivityLogDetail,
  ActivityLogItem,
  MorningSection,
  MorningSummary,
  WorkLogReport,
  WorkLogTask,
} from '../../../src/platform/endpoints/activity';
import type { BrowserStatus } from '../../../src/platform/endpoints/assistant';
import type { Automation } from '../../../src/store/app-state';
import { automationIsDue, automationNextRunAt, automationTurnAt } from '../../../src/store/automation-schedule';
import { isNumber } from '../../../src/util/number';
import { textOf } from '../../../src/util/text';
import { AMMAN_OFFSET_MS, ammanDay } from '../../../src/util/time';
import { isStep } from '../assistant/rules';
import { dayAfter } from '../days';
import { type Asked, type Feature, get } from '../feature';
import type { Switches } from '../switches';
import { answeredTurns, type Turn } from '../turns';
import { type Approval, named, outcomeOf, ownApprovals } from './approvals';
import { automations, titleOf } from './automations';
import { lettersOf } from './mailbox';

const DAYS_BACK = new Map([
  ['today', 0],
  ['yesterday', 1],
  ['twoDays', 2],
]);
const LONGEST_LOG = 100;
/** Who gives words alone. */
const WRITERS = new Set<unknown>(['words', 'introduction', 'model']);
const APPROVAL_STATUS = {
  pending: 'pending',
  executing: 'running',
  executed: 'done',
  failed: 'failed',
  rejected: 'rejected',
  cancelled: 'rejected',
} as const;

const STATUS_OF_OUTCOME = { waiting: 'pending', running: 'running', done: 'done', failed: 'failed' } as const;

type Entry = ActivityLogItem & ActivityLogDetail;

/** What the assistant has done for the account, told from its turns, approvals and automations. */
export const activityFeatures = (agentBrowser: Switches['agentBrowser']): Feature[] => [
  get<ActivityLog>('/api/vorla/activity-log', (asked) => {
    const { query } = asked;
    const offset = Number(query.get('tzOffset') ?? 0) * 60_000;
    const dayOf = (time: string | number) => new Date(new Date(time).getTime() + offset).toISOString().slice(0, 10);
    const back = DAYS_BACK.get(query.get('filter') ?? '');
    const wanted = back === undefined ? undefined : dayAfter(dayOf(Date.now()), -back);
    const entries = entriesOf(asked).filter(({ createdAt }) => !wanted || dayOf(createdAt) === wanted);
    const limit = Math.min(LONGEST_LOG, Number(query.get('limit')) || LONGEST_LOG);
    return { items: entries.slice(0, limit).map(({ groups, ...item }) => item), total: entries.length };
  }),
  get<{ item?: ActivityLogDetail }>('/api/vorla/activity-log/:id', (asked) => ({
    item: entriesOf(asked).find(({ id }) => id === asked.param('id')),
  })),

  get<WorkLogReport>('/api/vorla/work-log', (asked) => {
    const { mine } = asked;
    const today = ammanDay();
    const yesterday = dayAfter(today, -1);
    const isRecent = ({ day }: WorkLogTask) => day === today || day === yesterday;
    const all = ownApprovals(asked).reverse();
    const isSkill = ({ action }: Approval) => action === 'skill.build' || action === 'skill.install';
    const ran = mine(automations)
      .all()
      .filter(({ lastRunAt }) => lastRunAt);
    return {
      today,
      yesterday,
      groups: [
        { key: 'skill-build', tasks: all.filter(isSkill).map(approvalTask).filter(isRecent) },
        {
          key: 'approvals',
          tasks: all
            .filter((one) => !isSkill(one))
            .map(approvalTask)
            .filter(isRecent),
        },
        { key: 'automation', tasks: ran.map((one) => automationTask(asked, one)).filter(isRecent) },
      ],
    };
  }),

  /** The local assistant uses no browser. */
  get<BrowserStatus>('/api/vorla/browser-status', agentBrowser),

  get<MorningSummary>('/api/vorla/morning-summary', (asked) => {
    const date = ammanDay();
    const letters = lettersOf(asked);
    const turns = turnsOf(asked).filter(({ createdAt }) => ammanDay(Date.parse(createdAt)) === date);
    const open = asked.shared.all('task').filter(({ data }) => !data.done && (!data.date || textOf(data.date) <= date));
    // Also those still to come. The summary is nothing to do itself, and what was missed is told with its own day.
    const isToday = (one: Automation) => {
      const turn = automationIsDue(one) ? automationTurnAt(one) : Date.parse(automationNextRunAt(one) ?? '');
      return one.action === 'chat_reminder' && turn > 0 && ammanDay(turn) === date;
    };
    const reminders = asked.mine(automations).all().filter(isToday);
    return {
      date,
      sections: {
        received: section(letters, ({ subject, time }) => ({ text: subject, time })),
        answered: section(turns, ({ command, createdAt }) => ({ text: command, time: clockIn(createdAt) })),
        talkedWith: section(
          letters?.filter(({ unread }) => !unread),
          ({ from, time }) => ({ text: from, time }),
        ),
        todo: section(
          [
            ...open.map(({ data }) => ({ title: textOf(data.title) })),
            ...reminders
              .map((one) => ({ title: titleOf(asked, one), time: one.time || clockIn(one.runAt) }))
              .sort((one, other) => one.time.localeCompare(other.time)),
          ],
          (item) => item,
        ),
      },
    };
  }),
];

/** Newest first. */
function entriesOf(asked: Asked): Entry[] {
  const { mine } = asked;
  const entries = [
    ...turnsOf(asked)
      .filter((turn) => !isOnlyWords(turn))
      .map((turn) => turnEntry(turn, mine)),
    ...ownApprovals(asked).map((approval) => approvalEntry(asked, approval)),
    ...mine(automations)
      .all()
      .flatMap((automation) => runEntries(asked, automation)),
  ];
  return entries.sort((one, other) => other.createdAt.localeCompare(one.createdAt));
}

/** The experts keep a log of their own steps. */
function turnsOf({ mine }: Pick<Asked, 'mine'>): Turn[] {
  return mine(answeredTurns)
    .all()
    .filter(({ command }) => !isStep(command));
}

/** Only of a queued task it is known that words were all it asked for: whoever writes "book a table" gets some, too. */
function isOnlyWords({ messageId, reply }: Turn): boolean {
  return WRITERS.has(reply.source) && !messageId.startsWith('queue-');
}

function turnEntry({ id, command, reply, createdAt, durationMs }: Turn, mine: Asked['mine']): Entry {
  const steps = reply.thinking?.steps ?? [];
  const outcome =
    reply.requests &&
    outcomeOf(
      { mine },
      reply.requests.map(({ id }) => Number(id)),
    );
  const commands = steps.map(({ label, status }) => ({ label, ok: status === 'done', durationMs: 0 }));
  return {
    id: `turn-${id}`,
    title: command,
    description: outcome?.result?.replyExcerpt ?? reply.reply.slice(0, 200),
    status: outcome ? STATUS_OF_OUTCOME[outcome.status] : commands.every(({ ok }) => ok) ? 'done' : 'partial',
    source: 'chat',
    createdAt,
    durationMs: isNumber(durationMs) ? durationMs : 0,
    groups: commands.length ? [{ key: 'MAIN', commands }] : [],
  };
}

function approvalEntry(asked: Asked, approval: Approval): Entry {
  const { id, action, title, summary, status, createdAt, decidedAt, error } = approval;
  const shown = APPROVAL_STATUS[status];
  const commands = named(asked, [action]).map(({ label }) => ({
    label,
    ok: shown === 'done',
    detail: error,
    durationMs: 0,
  }));
  return {
    id: `approval-${id}`,
    title,
    description: summary,
    status: shown === 'rejected' ? 'failed' : shown,
    source: 'platform',
    createdAt,
    groups: decidedAt ? [{ key: 'MAIN', commands }] : [],
  };
}

function runEntries(asked: Asked, automation: Automation): Entry[] {
  const title = titleOf(asked, automation);
  return automation.runs.map(({ at, status, detail }) => ({
    id: `run-${automation.id}-${at}`,
    title,
    status: status === 'ok' ? 'done' : 'failed',
    source: 'platform',
    createdAt: at,
    groups: [{ key: 'MAIN', commands: [{ label: title, ok: status === 'ok', detail, durationMs: 0 }] }],
  }));
}

function approvalTask({ title, status, createdAt, decidedAt, executedAt, error }: Approval): WorkLogTask {
  return {
    title,
    status: APPROVAL_STATUS[status],
    ...dated(createdAt),
    steps: [
      { name: 'requested', at: inUtc(createdAt), ok: true },
      { name: 'decided', at: decidedAt && inUtc(decidedAt), ok: decidedAt !== undefined },
      ...(executedAt ? [{ name: 'executed' as const, at: inUtc(executedAt), ok: !error, detail: error }] : []),
    ],
  };
}

function automationTask(asked: Asked, automation: Automation): WorkLogTask {
  const { time, lastRunAt, lastRunStatus, lastRunDetail } = automation;
  const ok = lastRunStatus === 'ok';
  const at = textOf(lastRunAt);
  return {
    title: titleOf(asked, automation),
    status: ok ? 'done' : 'failed',
    ...dated(at),
    time,
    steps: [{ name: 'lastRun', at: inUtc(at), ok, detail: lastRunDetail }],
  };
}

function dated(at: string): { day: string; createdAt: string } {
  return { day: ammanDay(Date.parse(at)), createdAt: inUtc(at) };
}

/** As YYYY-MM-DD HH:MM:SS. */
function inUtc(at: string): string {
  return at.slice(0, 19).replace('T', ' ');
}

function clockIn(at: string): string {
  return new Date(Date.parse(at) + AMMAN_OFFSET_MS).toISOString().slice(11, 16);
}

function section<Item>(
  items: Item[] | undefined,
  shown: (item: Item) => MorningSection['items'][number],
): MorningSection {
  return { hasData: items !== undefined, count: items?.length ?? 0, items: items?.map(shown) ?? [] };
}
