/*
 * Shows for each of four platforms whether the account is connected and what notifications there
 * are, and lets the user mute them one by one. The links are put together on every request from
 * the saved connections; only the list of muted platforms is stored here. Muting changes
 * notificationsEnabled alone, and the notifications are still part of the answer.
 */
import type { SocialLink, SocialLinksResponse } from '../../../src/platform/endpoints/connections';
import { type Asked, type Feature, get, patch } from '../feature';
import { flag, needed, oneOf, readFields } from '../fields';
import { forReader } from '../language-of';
import { single } from '../records';
import { connectionTo } from './connections';

const PLATFORMS = ['facebook', 'instagram', 'whatsapp', 'youtube'] as const;

/**
 * Holds what is muted and not what is enabled, so an account that never chose anything has all
 * notifications on.
 */
const preferences = single('social-notifications', () => ({ muted: [] as string[] }));

/** The account's pages and channels, as far as its saved connections name them. */
export const socialLinkFeatures: Feature[] = [
  get<SocialLinksResponse>('/api/vorla/social-links', (asked) => {
    const { muted } = asked.my(preferences);
    return {
      links: PLATFORMS.map((platform) => ({
        ...linkTo(platform, asked),
        notificationsEnabled: !muted.includes(platform),
      })),
    };
  }),
  patch('/api/vorla/social-links/:platform/notifications', ({ my, param, body }) => {
    const platform = needed(oneOf(PLATFORMS, undefined))(param('platform'), 'platform');
    const { enabled } = readFields(body, { enabled: flag });
    // Taking the platform out first keeps it from being listed twice: muting youtube again turns
    // ['youtube'] into [] and back into ['youtube'].
    const others = my(preferences).muted.filter((name) => name !== platform);
    my(preferences).muted = enabled ? others : [...others, platform];
    return { enabled };
  }),
];

function linkTo(platform: (typeof PLATFORMS)[number], asked: Asked): SocialLink {
  // Facebook and Instagram share one connection. If it names a page but no Instagram account, both
  // are configured, but only Facebook is connected.
  const service = { facebook: 'meta', instagram: 'meta', whatsapp: '', youtube: 'youtube' }[platform];
  const connection = connectionTo(asked, service);
  const { page, instagram, channelId } = connection?.fields ?? {};
  const name = { facebook: page, instagram, whatsapp: '', youtube: channelId }[platform];
  const connectedAt = connection?.updatedAt;
  // Only Meta's pages tell of what happens there, and one thing has happened.
  const title = forReader(asked, { ar: `تعليق جديد على ${name}`, en: `A new comment on ${name}` });
  // The check of name also keeps out a title built around an undefined name.
  const notifications = name && service === 'meta' ? [{ title, at: connectedAt }] : [];
  return {
    platform,
    configured: connection !== undefined,
    connected: Boolean(name),
    account: name ? { ...(platform === 'instagram' ? { instagram: name } : { page: name }), connectedAt } : null,
    notificationsAvailable: notifications.length > 0,
    notifications,
  };
}
