import type { SocialLink, SocialLinksResponse } from '../../../src/platform/endpoints/connections';
import { type Feature, get, patch } from '../feature';
import { flag, needed, oneOf, readFields } from '../fields';
import { single } from '../records';
import { type Connection, connectionTo } from './connections';

const PLATFORMS = ['facebook', 'instagram', 'whatsapp', 'youtube'] as const;

const preferences = single('social-notifications', () => ({ muted: [] as string[] }));

/** The account's pages and channels, as far as its saved connections tell. No notices come in here. */
export const socialLinkFeatures: Feature[] = [
  get<SocialLinksResponse>('/api/vorla/social-links', (asked) => {
    const { muted } = asked.my(preferences);
    const meta = connectionTo(asked, 'meta');
    const youtube = connectionTo(asked, 'youtube');
    const connected = { facebook: meta, instagram: meta, whatsapp: undefined, youtube };
    return { links: PLATFORMS.map((platform) => linkTo(platform, connected[platform], !muted.includes(platform))) };
  }),
  patch('/api/vorla/social-links/:platform/notifications', ({ my, param, body }) => {
    const platform = needed(oneOf(PLATFORMS, undefined))(param('platform'), 'platform');
    const { enabled } = readFields(body, { enabled: flag });
    const others = my(preferences).muted.filter((name) => name !== platform);
    my(preferences).muted = enabled ? others : [...others, platform];
    return { enabled };
  }),
];

/** Only a channel names its account itself; pages would have to be asked for at their service. */
function linkTo(platform: string, connection: Connection | undefined, notificationsEnabled: boolean): SocialLink {
  const page = connection?.fields.channelId;
  return {
    platform,
    configured: connection !== undefined,
    connected: Boolean(page),
    account: page ? { page, connectedAt: connection?.updatedAt } : null,
    notificationsEnabled,
    notificationsAvailable: false,
    notifications: [],
  };
}
