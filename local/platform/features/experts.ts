import type {
  ExpertAppointment,
  ExpertCard,
  ExpertConsent,
  ExpertProgress,
  ExpertsNow,
  WaitingWork,
} from '../../../src/platform/endpoints/experts';
import { type Asked, type Feature, get, patch, post, remove } from '../feature';
import { flag, needed, readFields, trimmed, written } from '../fields';
import { forReader } from '../language-of';
import { single, table } from '../records';
import { Refusal } from '../refusal';
import { type Approval, type Asking, approvals, askApproval } from './approvals';
import { automations, due, titleOf } from './automations';

export interface ExpertTask {
  expertId: string;
  task: string;
}

interface Appointment extends ExpertTask {
  id: number;
  createdAt: string;
  approvalId: number;
}

const appointments = table<Appointment>('expert-appointments');
const consent = single<ExpertConsent>('expert-consent', () => ({ granted: null }));

const EXPERT_NAMES = new Map([
  ['architect', { ar: 'مهندس برمجيات معماري', en: 'software architect' }],
  ['fullstack', { ar: 'مطوّر Full-Stack', en: 'full-stack developer' }],
  ['mobile', { ar: 'مطوّر موبايل', en: 'mobile developer' }],
  ['security', { ar: 'خبير أمن سيبراني', en: 'cyber security expert' }],
  ['data', { ar: 'محلل بيانات', en: 'data analyst' }],
  ['research', { ar: 'خبير بحث', en: 'research expert' }],
  ['education', { ar: 'خبير تعليم', en: 'education expert' }],
  ['business', { ar: 'مستشار أعمال', en: 'business consultant' }],
  ['uiux', { ar: 'مصمم UI/UX', en: 'UI/UX designer' }],
  ['automation', { ar: 'مهندس أتمتة', en: 'automation engineer' }],
  ['marketing', { ar: 'استراتيجي تسويق', en: 'marketing strategist' }],
  ['web-builder', { ar: 'خبير بناء ويب', en: 'website building expert' }],
  ['code-writer', { ar: 'خبير كتابة كود', en: 'code writing expert' }],
  ['web-search', { ar: 'خبير بحث بالإنترنت', en: 'internet search expert' }],
  ['logic', { ar: 'خبير المنطق', en: 'logic expert' }],
]);

const APPOINTMENT_STATUS = {
  pending: 'pending',
  executing: 'approved',
  executed: 'approved',
  failed: 'failed',
  rejected: 'rejected',
  cancelled: 'cancelled',
} as const;

const CARD_STATUS = {
  pending: 'thinking',
  executing: 'working',
  executed: 'done',
  failed: 'failed',
  rejected: 'failed',
  cancelled: 'failed',
} as const;

/** What the experts do, and the tasks that they are given: each task waits for the user's approval. */
export const expertFeatures: Feature[] = [
  get<ExpertsNow>('/api/vorla/experts-now', (asked) => {
    const { requests, skillBuilds } = waiting(asked);
    return {
      pendingApprovals: requests.map(waitingWork),
      pendingSkillBuilds: skillBuilds.map(waitingWork),
      dueAutomations: due(asked.mine(automations).all()).map((one) => ({
        actionLabel: titleOf(asked, one),
        action: one.action,
        time: one.time,
      })),
    };
  }),
  get<{ rows: ExpertProgress[] }>('/api/vorla/experts-progress', (asked) => {
    const { requests, skillBuilds } = waiting(asked);
    const row = (
      expertType: ExpertProgress['expertType'],
      task: string,
      status: ExpertProgress['status'],
      level: number,
    ) => ({
      expertType,
      task,
      status,
      progress: 0,
      level,
    });
    return {
      rows: [
        ...skillBuilds.map(({ title }) => row('skill-build', title, 'pending', 3)),
        ...due(asked.mine(automations).all()).map((one) => row('automation', titleOf(asked, one), 'due', 1)),
        ...requests.map(({ title }) => row('approvals', title, 'pending', 3)),
      ],
    };
  }),
  get<{ cards: ExpertCard[] }>('/api/vorla/expert-cards', ({ mine }) => ({
    cards: mine(appointments)
      .all()
      .map((appointment) => cardOf(appointment, mine(approvals).get(appointment.approvalId)))
      .reverse(),
  })),

  get<{ appointments: ExpertAppointment[] }>('/api/vorla/expert-appointments', ({ mine }) => ({
    appointments: mine(appointments)
      .all()
      .map((appointment) => withStatus(appointment, mine(approvals).get(appointment.approvalId)))
      .reverse(),
  })),
  post<{ appointment: ExpertAppointment }>('/api/vorla/expert-appointments', async (asked) => {
    const fields = { expertId: needed(trimmed(60)), task: needed(written) };
    const { appointment, approval } = await appointExpert(asked, readFields(asked.body, fields));
    return { appointment: withStatus(appointment, approval) };
  }),
  remove('/api/vorla/expert-appointments/:id', ({ mine, param }) => {
    const { approvalId } = mine(appointments).get(param('id'));
    const approval = mine(approvals).get(approvalId);
    if (approval.status !== 'pending')
      throw new Refusal(409, 'حُسم هذا الطلب من قبل', 'This request is already decided');
    approval.status = 'cancelled';
  }),

  get<ExpertConsent>('/api/vorla/expert-consent', ({ my }) => my(consent)),
  patch<ExpertConsent>('/api/vorla/expert-consent', ({ my, body }) =>
    Object.assign(my(consent), readFields(body, { granted: flag })),
  ),
];

/** Whether the experts may know anything of who gave them a step. */
export function expertsMayKnow({ my }: Pick<Asked, 'my'>): boolean {
  return my(consent).granted === true;
}

/** An appointment goes on with what the expert asks for before the work is carried out. */
export function goOnWith({ mine }: Pick<Asked, 'mine'>, appointed: Approval, next: Approval): void {
  const appointment = mine(appointments)
    .all()
    .find(({ approvalId }) => approvalId === appointed.id);
  if (appointment) appointment.approvalId = next.id;
  appointed.next = next.id;
}

/** Gives an expert a task, which waits for the user's approval. */
export async function appointExpert(asked: Asking, { expertId, task }: ExpertTask) {
  const name = EXPERT_NAMES.get(expertId);
  if (!name) throw new Refusal(400, 'لا خبير بهذا الاسم', 'There is no expert of this name');
  const title = forReader(asked, { ar: `تكليف ${name.ar}`, en: `A task for the ${name.en}` });
  const approval = await askApproval(asked, { action: 'expert.appoint', title, summary: task });
  return { appointment: asked.mine(appointments).add({ expertId, task, approvalId: approval.id }), approval };
}

function waiting({ mine }: Asked) {
  const pending = mine(approvals)
    .all()
    .filter(({ status }) => status === 'pending');
  const isSkill = ({ action }: Approval) => action === 'skill.build' || action === 'skill.install';
  return { skillBuilds: pending.filter(isSkill), requests: pending.filter((approval) => !isSkill(approval)) };
}

function waitingWork({ id, title, action }: Approval): WaitingWork {
  return { id, title, action };
}

function withStatus({ id, expertId, task, approvalId }: Appointment, { status }: Approval): ExpertAppointment {
  const expertName = EXPERT_NAMES.get(expertId)?.ar ?? expertId;
  return { id, expertId, expertName, task, approvalId, status: APPOINTMENT_STATUS[status] };
}

function cardOf(appointment: Appointment, approval: Approval): ExpertCard {
  const { title, summary, status, decidedAt, executedAt, result, error } = approval;
  return {
    ...withStatus(appointment, approval),
    status: CARD_STATUS[status],
    approvalStatus: status,
    approvalTitle: title,
    approvalSummary: summary,
    decidedAt,
    executedAt,
    result,
    error,
  };
}
