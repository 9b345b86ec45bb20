import type { AvatarOutfitState } from '../../../src/platform/endpoints/assistant';
import { ammanDay } from '../../../src/util/time';
import { type Asked, type Feature, get, post } from '../feature';
import { Refusal } from '../refusal';
import { type Approval, approvals, askApproval } from './approvals';

const OUTFITS = [
  { label: 'قميص كتان أبيض', reason: 'خفيف ليوم عمل طويل' },
  { label: 'سترة زرقاء', reason: 'تناسب يومًا فيه مواعيد' },
  { label: 'كنزة صوف رمادية', reason: 'دافئة لمساء بارد' },
];

/** What the avatar wears today. An administrator proposes it, and it waits for a word as any other act. */
export const outfitFeatures: Feature[] = [
  get<AvatarOutfitState>('/api/vorla/avatar-outfit', (asked) => stateOf(proposalToday(asked))),
  post<AvatarOutfitState>('/api/vorla/avatar-outfit/propose', async (asked) => {
    if (asked.account.role !== 'admin') throw new Refusal(403, 'هذا للمدير فقط');
    const { label, reason } = outfitOf(ammanDay());
    const proposal =
      proposalToday(asked) ??
      (await askApproval(asked, {
        action: 'avatar.outfit',
        title: label,
        summary: reason,
        subject: { day: ammanDay() },
      }));
    return stateOf(proposal);
  }),
];

function proposalToday({ mine }: Asked): Approval | undefined {
  return mine(approvals)
    .all()
    .findLast(({ action, subject, status }) => {
      const stands = status === 'pending' || status === 'executed';
      return action === 'avatar.outfit' && subject.day === ammanDay() && stands;
    });
}

/** No weather: the local platform doesn't know it. */
function stateOf(proposal: Approval | undefined): AvatarOutfitState {
  const date = ammanDay();
  if (!proposal) return { date, status: 'unavailable', weather: null, outfit: null };
  const status = proposal.status === 'pending' ? 'proposed' : 'approved';
  return { date, status, weather: null, outfit: outfitOf(date), approvalId: proposal.id };
}

function outfitOf(date: string) {
  const [first, ...others] = OUTFITS;
  return [first, ...others][Number(date.slice(-2)) % OUTFITS.length] ?? { label: '', reason: '' };
}
