import { html } from 'lit-html';
import type { ExpertProgress, ExpertsNow, WaitingWork } from '../../platform/endpoints/experts';
import { label } from '../../shell/kit/label';
import { t } from '../../shell/kit/language';
import { emptyNote, listRow, rowList } from '../../shell/kit/rows';
import type { TextKey } from '../../shell/strings';
import { isNumber } from '../../util/number';
import { asText } from '../../util/text';

/** What the platform tells of the experts' work. Its lists may be missing. */

type Now = Partial<ExpertsNow>;
type Progress = { rows?: ExpertProgress[] };

export interface CoordinatorSummary {
  pendingApprovals: number;
  pendingSkillBuilds: number;
  dueAutomations: number;
  activeRows: number;
  empty: boolean;
}

type Client = Pick<NonNullable<Window['BexaroPlatform']>, 'fetchExpertsNow' | 'fetchExpertsProgress'>;

export async function fetchExpertsNow(
  client: Partial<Client> | undefined = window.BexaroPlatform,
): Promise<Now | null> {
  if (!client?.fetchExpertsNow) throw new Error('expertsNowError');
  return client.fetchExpertsNow();
}

export async function fetchExpertsProgress(
  client: Partial<Client> | undefined = window.BexaroPlatform,
): Promise<Progress | null> {
  if (!client?.fetchExpertsProgress) throw new Error('expertsProgressError');
  return client.fetchExpertsProgress();
}

export async function fetchCoordinatorStatus(client?: Partial<Client>): Promise<CoordinatorSummary> {
  return coordinatorSummary(...(await Promise.all([fetchExpertsNow(client), fetchExpertsProgress(client)])));
}

export function coordinatorSummary(now?: Now | null, progress?: Progress | null): CoordinatorSummary {
  const pendingApprovals = now?.pendingApprovals?.length ?? 0;
  const pendingSkillBuilds = now?.pendingSkillBuilds?.length ?? 0;
  const dueAutomations = now?.dueAutomations?.length ?? 0;
  const activeRows = progress?.rows?.length ?? 0;
  const empty = pendingApprovals + dueAutomations + activeRows === 0;
  return { pendingApprovals, pendingSkillBuilds, dueAutomations, activeRows, empty };
}

export function coordinatorStatusText(summary?: CoordinatorSummary | null): string {
  if (!summary || summary.empty) return t('expCoordEmpty');
  const { pendingApprovals, dueAutomations, activeRows } = summary;
  return [
    `${t('expertsNowApprovals')}: ${pendingApprovals}`,
    `${t('expertsNowDue')}: ${dueAutomations}`,
    `${t('expCoordActive')}: ${activeRows}`,
  ].join(' · ');
}

export function expertsNowView({ pendingApprovals = [], pendingSkillBuilds = [], dueAutomations = [] }: Now) {
  const parts: [TextKey, string[]][] = [
    ['expertsNowApprovals', pendingApprovals.map(waitingText)],
    ['expertsNowSkillBuilds', pendingSkillBuilds.map(waitingText)],
    ['expertsNowDue', dueAutomations.map(({ actionLabel, action, time }) => joined(actionLabel || action, time))],
  ];
  const filled = parts.filter(([, rows]) => rows.length);
  if (filled.length === 0) return emptyNote(t('expertsNowEmpty'));
  return filled.map(
    ([title, rows]) => html`<h3>${t(title)} (${rows.length})</h3>
      ${rowList(rows, (title) => listRow({ title }))}`,
  );
}

function waitingText({ title, action, id }: WaitingWork): string {
  return [title || action, id && `#${id}`].filter(Boolean).join(' ');
}

const TYPES: Record<string, TextKey> = {
  'skill-build': 'expertsProgressTypeSkillBuild',
  automation: 'expertsProgressTypeAutomation',
  approvals: 'expertsProgressTypeApprovals',
};
const STATUSES: Record<string, TextKey> = {
  pending: 'expertsProgressStatusPending',
  executing: 'expertsProgressStatusExecuting',
  due: 'expertsProgressStatusDue',
};

export function expertsProgressView({ rows = [] }: Progress) {
  if (rows.length === 0) return emptyNote(t('expertsProgressEmpty'));
  return rowList(rows, ({ expertType, task, status, progress, level }) =>
    listRow({
      title: [label(TYPES, expertType), asText(task)],
      details: joined(
        label(STATUSES, status),
        isNumber(progress) && `${Math.round(progress)}%`,
        isNumber(level) && `${t('expertsProgressLevel')}: ${level}`,
      ),
    }),
  );
}

function joined(...parts: (string | false | undefined)[]): string {
  return parts.filter(Boolean).join(' · ');
}
