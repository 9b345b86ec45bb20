import type { TextKey } from '../shell/strings';

/** An administrator's own request is answered with the skill, anybody else's with the decision on it. */
const OUTCOMES = new Map<string | undefined, TextKey>([
  ['approved', 'skillBuildDone'],
  ['executed', 'skillBuildDone'],
  ['tested', 'skillBuildDone'],
  ['failed', 'skillBuildUnbuilt'],
  ['disabled', 'skillBuildUnbuilt'],
  ['rejected', 'skillBuildRejected'],
  ['cancelled', 'skillBuildRejected'],
  ['expired', 'skillBuildRejected'],
]);

/** What became of a skill that somebody wished for. */
export function skillOutcomeText(status?: string): TextKey {
  return OUTCOMES.get(status) ?? 'skillBuildPending';
}

export function isSkillDecided(status: string): boolean {
  return OUTCOMES.has(status);
}
