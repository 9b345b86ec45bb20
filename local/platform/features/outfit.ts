import type { AvatarOutfitState } from '../../../src/platform/endpoints/assistant';
import { ammanDay } from '../../../src/util/time';
import { type Asked, type Feature, get, post } from '../feature';
import { Refusal } from '../refusal';
import { weatherOf } from '../weather';
import { type Approval, approvals, askApproval } from './approvals';

/** The warmest day on which each is worn. */
const OUTFITS = [
  { upTo: 11, label: 'معطف صوف كحلي', reason: 'دافئ ليوم بارد' },
  { upTo: 17, label: 'سترة زرقاء فوق كنزة رمادية', reason: 'تناسب نهارًا معتدلًا ومساءً باردًا' },
  { upTo: 23, label: 'بدلة خفيفة بلا ربطة عنق', reason: 'مريحة ليوم معتدل فيه مواعيد' },
  { upTo: Number.POSITIVE_INFINITY, label: 'قميص كتان أبيض', reason: 'خفيف ليوم حار' },
];

/**
 * What the avatar wears today, by the weather. An administrator proposes it, it waits for a word as any other act, and
 * everybody sees what became of it.
 */
export const outfitFeatures = (isWeatherKnown: () => boolean): Feature[] => [
  get<AvatarOutfitState>('/api/vorla/avatar-outfit', (asked) => today(asked, isWeatherKnown())),
  post<AvatarOutfitState>('/api/vorla/avatar-outfit/propose', async (asked) => {
    if (asked.account.role !== 'admin') throw new Refusal(403, 'هذا للمدير فقط');
    if (!isWeatherKnown()) throw new Refusal(503, 'طقس عمّان غير متوفر الآن');
    if (!proposalToday(asked)) {
      const { label: title, reason: summary } = outfitOf(ammanDay());
      await askApproval(asked, { action: 'avatar.outfit', title, summary, subject: { day: ammanDay() } });
    }
    return today(asked, true);
  }),
];

function today(asked: Asked, isWeatherKnown: boolean): AvatarOutfitState {
  const date = ammanDay();
  const weather = isWeatherKnown ? weatherOf(date) : null;
  const proposal = proposalToday(asked);
  if (!proposal) return { date, status: 'unavailable', weather, outfit: null };
  const status = proposal.status === 'pending' ? 'proposed' : 'approved';
  return { date, status, weather, outfit: outfitOf(date), approvalId: proposal.id };
}

function proposalToday({ everybodys }: Asked): Approval | undefined {
  return everybodys(approvals).findLast(({ action, subject, status }) => {
    const stands = status === 'pending' || status === 'executed';
    return action === 'avatar.outfit' && subject.day === ammanDay() && stands;
  });
}

function outfitOf(day: string): { label: string; reason: string } {
  const { temperatureC } = weatherOf(day);
  const { label = '', reason = '' } = OUTFITS.find(({ upTo }) => temperatureC <= upTo) ?? {};
  return { label, reason };
}
