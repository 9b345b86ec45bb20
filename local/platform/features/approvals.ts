import { setTimeout as pause } from 'node:timers/promises';
import type {
  ApprovalPref,
  AssistantRequests,
  PlatformApprovalRequest,
  PlatformApprovals,
} from '../../../src/platform/endpoints/approvals';
import type { Lang } from '../../../src/store/app-state';
import { cut } from '../../../src/util/text';
import { type Asked, type Feature, get, post, remove } from '../feature';
import { needed, oneOf, readFields } from '../fields';
import { forReader, languageOf } from '../language-of';
import { single, table } from '../records';
import { Refusal } from '../refusal';

/** What waits for the user's word before it happens, and what became of it. */
export interface Approval {
  id: number;
  createdAt: string;
  action: ActionKind;
  title: string;
  summary: string;
  /** What the act needs to know. */
  subject: Record<string, string>;
  /** Not the account that asked decides, but an administrator. */
  byAdministrator?: boolean;
  status: 'pending' | 'executing' | 'executed' | 'failed' | 'rejected' | 'cancelled';
  decidedAt?: string;
  executedAt?: string;
  result?: string;
  error?: string;
  /** Another request that it has led to, and ends with. */
  next?: number;
}

export type ApprovalRequest = Pick<Approval, 'action' | 'title' | 'summary'> &
  Partial<Pick<Approval, 'subject' | 'byAdministrator'>>;

export type Asking = Pick<Asked, 'mine' | 'my' | 'everybodys' | 'shared' | 'account' | 'save'>;
type Act = (asked: Asking, approval: Approval) => Promise<string | undefined>;

export const approvals = table<Approval>('approvals');
export const approvalPreferences = single('approval-preferences', () => ({ always: [] as ActionKind[] }));

type Texts = Record<Lang, string>;

export type ActionKind =
  | 'gmail.send'
  | 'calendar.create'
  | 'browser.download'
  | 'skill.build'
  | 'skill.install'
  | 'expert.appoint'
  | 'avatar.outfit'
  | 'memory.save';

/** What the kinds of act are called. One with a warning is asked about every time. */
const ACTION_KINDS: Record<ActionKind, { label: Texts; warning?: Texts }> = {
  'gmail.send': {
    label: { ar: 'إرسال بريد', en: 'Send an email' },
    warning: {
      ar: 'يخرج البريد من حسابك ولا يمكن استرجاعه بعد إرساله.',
      en: 'The email is sent from your account and cannot be taken back.',
    },
  },
  'calendar.create': { label: { ar: 'موعد في التقويم', en: 'Add to the calendar' } },
  'browser.download': {
    label: { ar: 'تنزيل ملف من مصدر موثّق', en: 'Download a file from a documented source' },
    warning: {
      ar: 'يُنزَّل ملف من خارج المنصة ويُحفظ عليها.',
      en: 'A file from outside the platform is downloaded and kept on it.',
    },
  },
  'skill.build': {
    label: { ar: 'بناء مهارة', en: 'Build a skill' },
    warning: {
      ar: 'تُكتب مهارة جديدة وتُختبر قبل تثبيتها.',
      en: 'A new skill is written, and tested before it is installed.',
    },
  },
  'skill.install': {
    label: { ar: 'تثبيت مهارة', en: 'Install a skill' },
    warning: {
      ar: 'تعمل المهارة بعد تثبيتها على بيانات حسابك.',
      en: 'Once installed, the skill works on your account’s data.',
    },
  },
  'expert.appoint': {
    label: { ar: 'تكليف خبير', en: 'Give an expert a task' },
    warning: {
      ar: 'يعمل الخبير على المهمة كاملة باسمك.',
      en: 'The expert works on the whole task in your name.',
    },
  },
  'avatar.outfit': {
    label: { ar: 'لباس بكسارو', en: 'Dress Bexaro' },
    warning: { ar: 'يظهر اللباس الجديد لكل المستخدمين.', en: 'Everybody who uses Bexaro sees the new outfit.' },
  },
  'memory.save': { label: { ar: 'حفظ بطاقة في الذاكرة', en: 'Save a card in the memory' } },
};

/** How long an approval waits for what it has allowed. */
const PATIENCE_MS = 1000;

const kinds = Object.keys(ACTION_KINDS) as ActionKind[];

/** What is really done after an approval, filled by whoever can do it. It tells its result; a failure is kept too. */
export const acts: Partial<Record<ActionKind, Act>> = {};

/** Files a request to act. One of a kind that the user always allows is carried out at once. */
export async function askApproval(asked: Asking, { subject = {}, ...request }: ApprovalRequest): Promise<Approval> {
  const approval = asked.mine(approvals).add({ ...request, subject, status: 'pending' });
  if (asked.my(approvalPreferences).always.includes(request.action)) await carryOut(asked, approval);
  return approval;
}

export const approvalFeatures: Feature[] = [
  get<PlatformApprovals>('/api/approvals', (asked) => {
    const { account } = asked;
    const { pending, decided } = sorted(deskOf(asked));
    return {
      pending: pending.map((approval) => toClient(asked, approval)),
      recent: decided.map((approval) => toClient(asked, approval)),
      counts: { pending: pending.length },
      canApprove: !account.readOnly,
    };
  }),
  post('/api/approvals/:id/approve', async (asked) => ({ approval: await carryOut(asked, pendingOne(asked)) })),
  post('/api/approvals/:id/reject', (asked) => ({ approval: close(pendingOne(asked), 'rejected') })),

  get<{ prefs: ApprovalPref[] }>('/api/approvals/prefs', (asked) => ({
    prefs: named(asked, asked.my(approvalPreferences).always),
  })),
  post('/api/approvals/prefs', ({ my, body }) => {
    const { action } = readFields(body, { action: needed(oneOf(kinds, undefined)) });
    if (ACTION_KINDS[action].warning)
      throw new Refusal(403, 'هذا النوع يحتاج موافقتك في كل مرة', 'This kind needs your approval every time');
    const preferences = my(approvalPreferences);
    preferences.always = [...new Set([...preferences.always, action])];
    return {};
  }),
  remove('/api/approvals/prefs/:action', ({ my, param }) => {
    const preferences = my(approvalPreferences);
    preferences.always = preferences.always.filter((action) => action !== param('action'));
  }),

  get<AssistantRequests>('/api/assistant/requests', (asked) => {
    const { pending, decided } = sorted(ownApprovals(asked));
    return { requests: pending, recent: decided };
  }),
  post('/api/assistant/requests/:id/resume', ({ mine, param }) => {
    const { result, error } = mine(approvals).get(param('id'));
    if (!result)
      throw new Refusal(409, error ?? 'لم يوافق أحد على هذا الطلب', error ?? 'Nobody has approved this request');
    return { reply: result };
  }),
  post('/api/assistant/requests/:id/cancel', (asked) => ({ request: close(pendingOne(asked), 'cancelled') })),
];

/** The kinds as the account's user reads them. */
export function named(asked: Pick<Asked, 'shared'>, actions: ActionKind[]): ApprovalPref[] {
  return actions.map((action) => ({ action, label: forReader(asked, ACTION_KINDS[action].label) }));
}

/** The kinds that are asked about every time. */
export const neverAutomatic = kinds.filter((action) => ACTION_KINDS[action].warning);

/** All that the account was asked for. What has led to another request is done when that is. */
export function ownApprovals({ mine }: Pick<Asked, 'mine'>): Approval[] {
  const all = mine(approvals).all();
  return all.map((approval) => {
    const next = all.find(({ id }) => id === approval.next);
    return next ? { ...approval, status: next.status === 'pending' ? 'executing' : next.status } : approval;
  });
}

/** What waits, and what has come to its end, newest first. */
export function sorted(all: Approval[]): { pending: Approval[]; decided: Approval[] } {
  const newest = [...all].reverse();
  return {
    pending: newest.filter(({ status }) => status === 'pending'),
    decided: newest.filter(({ status }) => status !== 'pending' && status !== 'executing').slice(0, 100),
  };
}

/** What an account decides: its own requests, but for those that wait for an administrator. */
export function deskOf({ mine, everybodys, account }: Pick<Asked, 'mine' | 'everybodys' | 'account'>): Approval[] {
  const own = mine(approvals)
    .all()
    .filter(({ byAdministrator }) => !byAdministrator);
  const others = account.role === 'admin' ? everybodys(approvals).filter(({ byAdministrator }) => byAdministrator) : [];
  return [...own, ...others].sort((one, other) => one.id - other.id);
}

function pendingOne(asked: Asked): Approval {
  const approval = deskOf(asked).find(({ id }) => String(id) === asked.param('id'));
  if (!approval) throw new Refusal(404, 'السجل غير موجود', 'This record does not exist');
  if (approval.status !== 'pending') throw new Refusal(409, 'حُسم هذا الطلب من قبل', 'This request is already decided');
  return approval;
}

export function close(approval: Approval, status: Approval['status']): Approval {
  return Object.assign(approval, { status, decidedAt: new Date().toISOString() });
}

/** Nobody goes on with what was being carried out when the platform ended. */
export function endBrokenOff(all: Approval[]): void {
  for (const approval of all.filter(({ status }) => status === 'executing')) {
    const error = { ar: 'توقّفت المنصة قبل أن يكتمل هذا.', en: 'The platform stopped before this was done.' };
    Object.assign(approval, { status: 'failed', error: error[languageOf(approval.summary)] });
  }
}

/** What has become of all that one task asked for. It waits until everything is decided. */
export function outcomeOf({ mine }: Pick<Asked, 'mine'>, ids: number[]) {
  const asked = ids.map((id) => mine(approvals).get(id));
  const isAny = (...wanted: Approval['status'][]) => asked.some(({ status }) => wanted.includes(status));
  if (isAny('pending')) return { status: 'waiting' } as const;
  if (isAny('executing')) return { status: 'running' } as const;
  const status = isAny('failed', 'rejected', 'cancelled') ? ('failed' as const) : ('done' as const);
  return { status, result: { status, replyExcerpt: cut(asked.map(endOf).join('\n'), 200) } };
}

function endOf({ result, error, summary }: Approval): string {
  return (
    result ??
    error ??
    { ar: `لم توافق عليه: ${summary}`, en: `You did not approve it: ${summary}` }[languageOf(summary)]
  );
}

async function carryOut(asked: Asking, approval: Approval): Promise<Approval> {
  close(approval, 'executing');
  await Promise.race([act(asked, approval), pause(PATIENCE_MS, undefined, { ref: false })]);
  return approval;
}

async function act(asked: Asking, approval: Approval): Promise<void> {
  try {
    approval.result = (await acts[approval.action]?.(asked, approval)) ?? onlyNoted(asked, approval);
    approval.status = 'executed';
  } catch (error) {
    Object.assign(approval, { status: 'failed', error: error instanceof Error ? error.message : String(error) });
  }
  approval.executedAt = new Date().toISOString();
  asked.save();
}

function onlyNoted(asked: Asking, { title }: Approval): string {
  return forReader(asked, {
    ar: `سُجّلت موافقتك على «${title}». هذه منصة محلية للتجربة، فلم يخرج منها شيء.`,
    en: `Your approval of “${title}” is noted. This is a local platform for trying things out, so nothing has left it.`,
  });
}

function toClient(asked: Asked, { id, action, title, summary }: Approval): PlatformApprovalRequest {
  const texts = ACTION_KINDS[action].warning;
  const isSensitive = texts !== undefined;
  const warning = texts ? forReader(asked, texts) : '';
  return { id, action, title, summary, sensitiveCheck: { sensitive: isSensitive, warning, neverAuto: isSensitive } };
}
