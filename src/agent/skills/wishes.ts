import { isSkillDecided } from '../../chat/skill-outcomes';
import type { AssistantRequest } from '../../platform/endpoints/approvals';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { redrawScreen } from '../../shell/screens';
import { accountMark } from '../../store/account';
import { owned } from '../../store/owner';
import { isGuest } from '../../store/roles';
import { webAddress } from '../../util/address';
import { recordsOf } from '../../util/record';
import { fetchFactorySkill } from './factory';
import { fetchLiveInstalled, keyOfSkill } from './live-skills';
import { foundryRequest, getFoundryRequest, trackRequest } from './tracked-requests';

const BUILT = 'executed';

const requests = remoteSource(() => window.BexaroPlatform?.assistantRequests?.(), redrawScreen);

/** The skills that the account has asked an administrator for and that are not built, or not yet. */
export function wishes(): AssistantRequest[] {
  return asked().filter(({ status }) => status !== BUILT);
}

/** Whether an administrator has already decided on a request, of which the list tells more. */
export function isDecided(approvalId: unknown): boolean {
  return asked().some(({ id, status = '' }) => id === approvalId && isSkillDecided(status));
}

function asked(): AssistantRequest[] {
  const all = [...recordsOf(requests.reply?.requests), ...recordsOf(requests.reply?.recent)];
  // The copy of a website is such a request too, about an address.
  return all.filter(({ action, summary }) => action === 'skill.build' && !webAddress(summary, ''));
}

/** Reads which skills the account has, and what became of its wishes. Those that were built are followed by their keys. */
export async function loadWishes(platform: unknown): Promise<void> {
  const sameAccount = accountMark();
  await fetchLiveInstalled(platform);
  if (isGuest() || !(await requests.load())) return;
  for (const { status, summary: description = '' } of asked()) {
    const key = status === BUILT && keyOfSkill(description);
    if (!key || getFoundryRequest(key) || !sameAccount()) continue;
    trackRequest(owned(foundryRequest({ key, description })));
    await fetchFactorySkill(platform, key).catch(() => {});
    redrawScreen();
  }
}
