/*
 * Chooses an outfit from the day's temperature and carries it through approval. Proposing stores
 * an approval whose subject holds the day; reading searches the approvals of all accounts for that
 * day and derives the status from what it finds. The outfit itself isn't stored there as a choice
 * to read back: it is worked out again from the weather of the day.
 */
import type { AvatarOutfitState } from '../../../src/platform/endpoints/assistant';
import type { Lang } from '../../../src/store/app-state';
import { ammanDay } from '../../../src/util/time';
import { type Asked, type Feature, get, post } from '../feature';
import { forReader } from '../language-of';
import { Refusal } from '../refusal';
import { weatherOf } from '../weather';
import { type Approval, approvals, askApproval } from './approvals';

interface Outfit {
  label: Record<Lang, string>;
  reason: Record<Lang, string>;
}

/** The warmest day on which each is worn. */
const OUTFITS: (Outfit & { upTo: number })[] = [
  {
    upTo: 11,
    label: { ar: 'معطف صوف كحلي', en: 'A navy wool coat' },
    reason: { ar: 'دافئ ليوم بارد', en: 'Warm for a cold day' },
  },
  {
    upTo: 17,
    label: { ar: 'سترة زرقاء فوق كنزة رمادية', en: 'A blue jacket over a grey jumper' },
    reason: { ar: 'تناسب نهارًا معتدلًا ومساءً باردًا', en: 'Fits a mild day and a cold evening' },
  },
  {
    upTo: 23,
    label: { ar: 'بدلة خفيفة بلا ربطة عنق', en: 'A light suit without a tie' },
    reason: { ar: 'مريحة ليوم معتدل فيه مواعيد', en: 'Comfortable for a mild day with appointments' },
  },
];
/**
 * Worn above the last upTo, so from anything warmer than 23 degrees.
 */
const OF_HOT_DAYS: Outfit = {
  label: { ar: 'قميص كتان أبيض', en: 'A white linen shirt' },
  reason: { ar: 'خفيف ليوم حار', en: 'Light for a hot day' },
};

/**
 * What the avatar wears today, by the weather. An administrator proposes it, it waits for a word as any other act, and
 * everybody sees what became of it.
 */
export const outfitFeatures = (isWeatherKnown: () => boolean): Feature[] => [
  get<AvatarOutfitState>('/api/vorla/avatar-outfit', (asked) => today(asked, isWeatherKnown())),
  post<AvatarOutfitState>('/api/vorla/avatar-outfit/propose', async (asked) => {
    if (asked.account.role !== 'admin') throw new Refusal(403, 'هذا للمدير فقط', 'Only the admin can do this');
    // This comes before the proposal because the outfit is chosen by temperature.
    if (!isWeatherKnown())
      throw new Refusal(503, 'طقس عمّان غير متوفر الآن', 'The weather in Amman is not known right now');
    // A proposal that is pending or executed today is left as it is, so asking twice doesn't put a
    // second request before the administrator.
    if (!proposalToday(asked)) {
      const { label, reason } = outfitOf(ammanDay());
      // The request is written in the language of whoever proposes, unlike the card of the outfit.
      const request = { title: forReader(asked, label), summary: forReader(asked, reason) };
      // The action and the day are what proposalToday looks for; changing either here alone would
      // hide the proposal from every reader.
      await askApproval(asked, { action: 'avatar.outfit', ...request, subject: { day: ammanDay() } });
    }
    return today(asked, true);
  }),
];

function today(asked: Asked, isWeatherKnown: boolean): AvatarOutfitState {
  const date = ammanDay();
  const weather = isWeatherKnown ? weatherOf(date) : null;
  const proposal = proposalToday(asked);
  if (!proposal) return { date, status: 'unavailable', weather, outfit: null };
  // proposalToday lets through only 'pending' and 'executed', so anything not pending here has
  // been carried out.
  const status = proposal.status === 'pending' ? 'proposed' : 'approved';
  const { label, reason } = outfitOf(date);
  // The card of the outfit is Arabic for everybody.
  return { date, status, weather, outfit: { label: label.ar, reason: reason.ar }, approvalId: proposal.id };
}

function proposalToday({ everybodys }: Asked): Approval | undefined {
  // Approvals in any other status are passed over, which lets an administrator propose again on
  // the same day.
  return everybodys(approvals).findLast(({ action, subject, status }) => {
    const stands = status === 'pending' || status === 'executed';
    return action === 'avatar.outfit' && subject.day === ammanDay() && stands;
  });
}

function outfitOf(day: string): Outfit {
  const { temperatureC } = weatherOf(day);
  // The first match wins, so OUTFITS must stay sorted by rising upTo. At 17 degrees the coat fails
  // (17 > 11) and the jacket is taken; 18 gives the light suit, and 24 matches none and gives the
  // shirt.
  return OUTFITS.find(({ upTo }) => temperatureC <= upTo) ?? OF_HOT_DAYS;
}
