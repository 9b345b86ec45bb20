import { type Asked, type Feature, get, post } from '../feature';
import { oneOf, readFields, trimmed } from '../fields';
import { table } from '../records';
import { Refusal } from '../refusal';
import { type Approval, approvals, askApproval } from './approvals';

interface Skill {
  id: number;
  createdAt: string;
  /** Under which the app knows the skill; that of a definition which the app ships is the definition's own. */
  key: string;
  name: string;
  description: string;
  kind: string;
  /** Without one the skill is a ready definition. */
  buildApproval?: number;
  installApproval?: number;
}

const skills = table<Skill>('skills');

/** Kinds that nobody may ask for. */
const EXCLUDED = ['data-export', 'speaker-identification', 'domain-hosting-link', 'hosting-setup'] as const;

/** The account's skills. Building one and installing it each wait for a word of the user. */
export const skillFeatures: Feature[] = [
  get('/api/skills/', (asked) => ({
    skills: asked
      .mine(skills)
      .all()
      .map((skill) => toClient(asked, skill)),
  })),
  post('/api/skills/:key/install', async (asked) => {
    const key = asked.param('key');
    refuseExcluded(key);
    const known = asked
      .mine(skills)
      .all()
      .find((skill) => skill.key === key);
    return requestInstall(asked, known ?? asked.mine(skills).add({ key, name: key, description: '', kind: '' }));
  }),

  post('/api/skills/real/request', async (asked) => {
    const { description, kindHint } = readFields(asked.body, { description: trimmed(2000), kindHint: trimmed(60) });
    if (description.length < 10) throw new Refusal(400, 'الوصف قصير — اكتب 10 أحرف على الأقل');
    refuseExcluded(kindHint);
    const name = description.slice(0, 60);
    const { id: buildApproval } = await askApproval(asked, {
      action: 'skill.build',
      title: `بناء مهارة: ${name}`,
      summary: description,
    });
    const skill = asked
      .mine(skills)
      .add({ key: `skill-${buildApproval}`, name, description, kind: kindHint, buildApproval });
    return { skillKey: skill.key, approvalId: buildApproval, ...lifecycleOf(asked, skill) };
  }),
  get('/api/skills/real/providers', () => ({ providers: [] })),
  get('/api/skills/real/pending-count', ({ mine }) => {
    const isPending = ({ action, status }: Approval) => action === 'skill.build' && status === 'pending';
    return { count: mine(approvals).all().filter(isPending).length };
  }),
  get('/api/skills/real/:key', (asked) => {
    const skill = skillOf(asked);
    return {
      skill: toClient(asked, skill),
      lifecycle: lifecycleOf(asked, skill),
      sandboxReport: { note: 'منصة محلية: لم يُبنَ شيء ولم يُختبر.' },
    };
  }),
  post('/api/skills/real/:key/request-install', async (asked) => {
    const skill = skillOf(asked);
    const { stage } = lifecycleOf(asked, skill);
    if (stage !== 'sandbox_tested' && stage !== 'review') throw new Refusal(409, 'تُثبَّت المهارة بعد اختبارها فقط');
    return requestInstall(asked, skill);
  }),
];

function skillOf({ mine, param }: Asked): Skill {
  const skill = mine(skills)
    .all()
    .find(({ key }) => key === param('key'));
  if (!skill) throw new Refusal(404, 'لا مهارة بهذا المفتاح');
  return skill;
}

function refuseExcluded(kind: string): void {
  if (oneOf(EXCLUDED, undefined)(kind, 'kind')) throw new Refusal(403, 'هذا النوع مستثنى ولا يمكن طلبه');
}

async function requestInstall(asked: Asked, skill: Skill) {
  const isWaiting = lifecycleOf(asked, skill).stage === 'review';
  if (!isWaiting) {
    const title = `تثبيت مهارة: ${skill.name}`;
    const approval = await askApproval(asked, { action: 'skill.install', title, summary: skill.description });
    skill.installApproval = approval.id;
  }
  return { approvalId: skill.installApproval };
}

/** How far a skill has come, as its approvals tell. */
function lifecycleOf({ mine }: Asked, { buildApproval, installApproval }: Skill): { stage: string; status: string } {
  const decisionOn = (id?: number) => (id ? mine(approvals).get(id).status : undefined);
  const build = decisionOn(buildApproval);
  const install = decisionOn(installApproval);
  if (install === 'executed') return { stage: 'registered', status: 'activated' };
  if (install === 'pending') return { stage: 'review', status: 'pending_approval' };
  if (build === 'pending') return { stage: 'requested', status: 'pending_approval' };
  if (build === 'rejected' || build === 'cancelled') return { stage: 'failed', status: 'disabled' };
  return { stage: 'sandbox_tested', status: 'tested' };
}

function toClient(asked: Asked, skill: Skill) {
  const { key, name, description, kind } = skill;
  const { status } = lifecycleOf(asked, skill);
  const version = '1.0.0';
  const installed = status === 'activated' ? version : null;
  return {
    key,
    name,
    description,
    kind,
    status,
    latestVersion: version,
    installedVersion: installed,
    activeVersion: installed,
  };
}
