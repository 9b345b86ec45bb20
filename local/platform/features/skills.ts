/*
 * Builds skills, lists them and asks for their installation. A request by an administrator is
 * built at once, while anybody else's waits as an approval whose act, skill.build, does the
 * building later. A skill has no stored status: lifecycleOf works it out from the trial and the
 * approval of the installation whenever it is needed. Skills belong to the account in askedBy, by
 * which skillsOf finds them, whoever had them built. Once the installation is executed,
 * activeSkills pairs the skill with the function that does its work.
 */
import kinds from '../../../public/app/assets/skills/kinds.json';
import { catalogFile } from '../../../src/agent/skills/catalog-file';
import { isForbiddenKind } from '../../../src/agent/skills/forbidden-kinds';
import { type Asked, type Feature, get, post } from '../feature';
import { readFields, trimmed } from '../fields';
import { forReader } from '../language-of';
import { table } from '../records';
import { Refusal } from '../refusal';
import { type Approval, acts, approvals, askApproval } from './approvals';
import { functionFor, NOT_BUILT, type SkillFunction, type Trial, tryToBuild } from './skill-factory';

interface Skill {
  id: number;
  createdAt: string;
  /** Under which the app knows the skill; that of a definition which the app ships is the definition's own. */
  key: string;
  name: string;
  description: string;
  kind: string;
  /**
   * Kept from the one run at building. Without a pending or executed installation it alone decides
   * whether the skill counts as tested or failed.
   */
  trial: Trial;
  /** The account whose skill it is. An administrator may have had it built. */
  askedBy: string;
  /**
   * The id of the latest approval asked for, absent until somebody wants to install the skill.
   */
  installApproval?: number;
}

const skills = table<Skill>('skills');
const definitions = catalogFile(kinds, 0).skills;

/** The account's skills. An administrator's are built at once, anybody else's after an administrator's word. */
export const skillFeatures: Feature[] = [
  get('/api/skills/', (asked) => ({ skills: skillsOf(asked).map((skill) => toClient(asked, skill)) })),
  post('/api/skills/:key/install', async (asked) => {
    const key = asked.param('key');
    refuseForbidden(key);
    // The account's own skill comes first. A definition is stored under its own key when first
    // installed, so a second try finds that record and builds no other.
    return requestInstall(asked, skillsOf(asked).find((skill) => skill.key === key) ?? fromDefinition(asked, key));
  }),

  post('/api/skills/real/request', async (asked) => {
    const { description, kindHint } = readFields(asked.body, { description: trimmed(2000), kindHint: trimmed(60) });
    // The length is that of the trimmed text, so spaces around it don't help: 9 characters are
    // refused and 10 pass.
    if (description.length < 10)
      throw new Refusal(
        400,
        'الوصف قصير — اكتب 10 أحرف على الأقل',
        'The description is short — write at least 10 characters',
      );
    refuseForbidden(kindHint);
    const wish = { description, kind: kindHint, askedBy: asked.account.id };
    // The owner is left out of the comparison. Partial is needed because the subject of an
    // approval may lack these fields.
    const isSame = (other: Partial<typeof wish>) => other.description === description && other.kind === kindHint;

    // Asking again with the same description and kind returns the skill already there, even one
    // whose trial failed, and builds no second.
    const known = skillsOf(asked).find(isSame);
    const skill = known ?? (asked.account.role === 'admin' ? build(asked, wish) : undefined);
    if (skill) return { skillKey: skill.key, ...lifecycleOf(asked, skill) };
    // A pending approval for the same wish is used again, so repeated requests don't put the same
    // question to an administrator twice.
    const waiting = asked
      .mine(approvals)
      .all()
      .find(({ action, status, subject }) => action === 'skill.build' && status === 'pending' && isSame(subject));
    const approval =
      waiting ??
      (await askApproval(asked, {
        action: 'skill.build',
        title: forReader(asked, {
          ar: `بناء مهارة: ${shortName(description)}`,
          en: `Build a skill: ${shortName(description)}`,
        }),
        summary: description,
        subject: wish,
        byAdministrator: true,
      }));
    return { approvalId: approval.id, stage: 'requested', status: 'pending_approval' };
  }),
  get('/api/skills/real/providers', () => ({ providers: [] })),
  get('/api/skills/real/pending-count', ({ mine }) => {
    const isPending = ({ action, status }: Approval) => action === 'skill.build' && status === 'pending';
    return { count: mine(approvals).all().filter(isPending).length };
  }),
  get('/api/skills/real/:key', (asked) => {
    const skill = skillOf(asked);
    return { skill: toClient(asked, skill), lifecycle: lifecycleOf(asked, skill), sandboxReport: skill.trial };
  }),
  post('/api/skills/real/:key/request-install', async (asked) => requestInstall(asked, skillOf(asked))),
];

const NOT_COPIED = {
  ar: 'المصنع المحلي لا ينسخ المواقع، فلم يُنسخ شيء.',
  en: 'The local factory copies no websites, so nothing was copied.',
};

acts['skill.build'] = async (asked, { subject: { description = '', kind = '', askedBy } }) => {
  // A website copy is filed under the same kind.
  if (!askedBy) throw new Error(forReader(asked, NOT_COPIED));
  // The owner comes from the wish and not from the account that runs this act, so the skill goes
  // to whoever asked for it.
  const { key, trial } = build(asked, { description, kind, askedBy });
  // The skill has been added by now, so one that failed its trial stays in its owner's list with
  // the stage failed.
  if (!trial.worked) throw new Error(forReader(asked, NOT_BUILT));
  return forReader(asked, {
    ar: `بُنيت المهارة ${key} واختُبرت على عيّنة`,
    en: `The skill ${key} was built and tested on a sample`,
  });
};

/** A skill that the account's assistant may use. */
export interface ActiveSkill extends SkillFunction {
  name: string;
}

/** Those whose installation the user has allowed. */
export function activeSkills(asked: Holder): ActiveSkill[] {
  return skillsOf(asked)
    .filter((skill) => lifecycleOf(asked, skill).status === 'activated')
    .flatMap(({ name, kind, description }) => {
      // The record holds no code, so the function is looked up again by kind, or by description
      // when the kind is empty. A skill for which none is found drops out through the empty array.
      const does = functionFor(kind, description);
      return does ? [{ name, ...does }] : [];
    });
}

type Holder = Pick<Asked, 'account' | 'everybodys' | 'mine'>;

function skillsOf({ everybodys, account }: Holder): Skill[] {
  // The filter runs over the records of all accounts, because a skill that an administrator had
  // built must still reach the account in askedBy.
  return everybodys(skills).filter(({ askedBy }) => askedBy === account.id);
}

function skillOf(asked: Asked): Skill {
  const skill = skillsOf(asked).find(({ key }) => key === asked.param('key'));
  if (!skill) throw new Refusal(404, 'لا مهارة بهذا المفتاح', 'There is no skill with this key');
  return skill;
}

function refuseForbidden(kind: string): void {
  if (isForbiddenKind(kind))
    throw new Refusal(403, 'هذا النوع مستثنى ولا يمكن طلبه', 'This kind is excluded and can’t be asked for');
}

function build({ mine }: Pick<Asked, 'mine'>, wish: Pick<Skill, 'description' | 'kind' | 'askedBy'>): Skill {
  const { description, kind } = wish;
  const trial = tryToBuild(kind, description);
  // The key needs the id, which exists only after adding. It starts empty and is set on the
  // returned record, so add must return the stored object itself; id 7 gives skill-7.
  const skill = mine(skills).add({ ...wish, key: '', name: shortName(description), trial });
  skill.key = `skill-${skill.id}`;
  return skill;
}

/** One of the definitions that the app ships is built when somebody wants to install it. */
function fromDefinition(asked: Asked, key: string): Skill {
  const definition = definitions.find(({ id }) => id === key);
  if (!definition) throw new Refusal(404, 'لا مهارة بهذا المفتاح', 'There is no skill with this key');
  const { name, description, kind } = definition;
  const trial = tryToBuild(kind, description);
  // Refused before anything is added, so a definition that can't be built here leaves no record,
  // unlike a failed trial in build.
  if (!trial.worked) throw new Refusal(409, NOT_BUILT.ar, NOT_BUILT.en);
  return asked.mine(skills).add({ key, name, description, kind, trial, askedBy: asked.account.id });
}

function shortName(description: string): string {
  return description.slice(0, 60);
}

async function requestInstall(asked: Asked, skill: Skill) {
  const { stage } = lifecycleOf(asked, skill);
  // This turns away failed skills and those already registered.
  if (stage !== 'sandbox_tested' && stage !== 'review')
    throw new Refusal(409, 'تُثبَّت المهارة بعد اختبارها فقط', 'A skill is installed only after it was tested');
  // During review the id of the open approval is returned again and no new one is asked for. If an
  // approval ended without being executed, the stage is back at sandbox_tested, and a new approval
  // replaces the old id.
  if (stage === 'sandbox_tested') {
    const title = forReader(asked, { ar: `تثبيت مهارة: ${skill.name}`, en: `Install a skill: ${skill.name}` });
    const approval = await askApproval(asked, { action: 'skill.install', title, summary: skill.description });
    skill.installApproval = approval.id;
  }
  return { approvalId: skill.installApproval };
}

/** How far a skill has come, as its trial and the user's word tell. */
function lifecycleOf({ mine }: Holder, { trial, installApproval }: Skill): { stage: string; status: string } {
  // An approval that is neither executed nor pending matches neither check below, so the skill
  // falls back to what its trial says.
  const install = installApproval ? mine(approvals).get(installApproval).status : undefined;
  if (install === 'executed') return { stage: 'registered', status: 'activated' };
  if (install === 'pending') return { stage: 'review', status: 'pending_approval' };
  return trial.worked ? { stage: 'sandbox_tested', status: 'tested' } : { stage: 'failed', status: 'disabled' };
}

function toClient(asked: Asked, skill: Skill) {
  const { key, name, description, kind } = skill;
  const { status } = lifecycleOf(asked, skill);
  const version = '1.0.0';
  // Null until the skill is activated; the client gets the same value as installed and active
  // version.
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
