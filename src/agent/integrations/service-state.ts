/*
 * Turns the platform's raw replies into one status for each service, with the further fields that
 * its kind can show. Being signed out settles it for all; otherwise each kind reads its own part
 * of the live state. For Google, the catalogue and the social links, a reply that is missing or
 * failed is sorted out before its content is looked at, so that it does not pass for 'not
 * connected'. Nothing is stored here: callers work the state out again from the live state
 * whenever they need it.
 */
import type { GoogleStatusResponse, SocialLink } from '../../platform/endpoints/connections';
import { t } from '../../shell/kit/language';
import { type AnyRecord, isRecord, recordsOf } from '../../util/record';
import { textOf, textsOf } from '../../util/text';
import type { Failed, IntegrationLiveState } from './live-state';
import type { IntegrationService } from './services';

/** What is known of one service; the further fields as far as its kind has them. */
export interface IntegrationServiceState {
  /**
   * Some values belong to one kind only: 'disabled' to Google, 'available' and 'waiting-platform'
   * to the pending sign-in, 'admin-only' to the catalogue, 'not-configured' to the social links.
   */
  status:
    | 'connected'
    | 'not-connected'
    | 'not-configured'
    | 'waiting-platform'
    | 'no-endpoint'
    | 'not-signed-in'
    | 'admin-only'
    | 'disabled'
    | 'available'
    | 'error'
    | 'unknown';
  /**
   * Comes with 'unknown' and 'admin-only' as well as with 'error', so its presence does not tell
   * the status.
   */
  error?: string;
  detail?: string;
  /** What the platform lacks. */
  missing?: string;

  /** The granted needs of a Google service, in the platform's order. */
  permissions?: string[];
  /**
   * All needs that the reply lists, not just those of this service, because allowsExtra looks for
   * the extra need among them. They are there for an unconnected service too.
   */
  needs?: GoogleStatusResponse['needs'];
  /**
   * Null for a connected service when no account in the reply holds one of its needs.
   */
  accountId?: number | null;
  lastUsed?: string | null;
  /** An e-mail at Google; pages and channels have a record. */
  account?: string | SocialLink['account'];

  hint?: string;
  fields?: Record<string, string>;
  lastUpdated?: string | null;

  /**
   * The platform's own word. For WhatsApp it can be false while the status is 'not-connected'.
   */
  configured?: boolean;
  notificationsEnabled?: boolean;
  notificationsAvailable?: boolean;
  notifications?: SocialLink['notifications'];
}

/** What the platform's answers mean for a service. It never shows as connected unless they say so. */
export function serviceState(service: IntegrationService, live: IntegrationLiveState): IntegrationServiceState {
  // Only an explicit false counts. As long as the sign-in is not known, each kind is judged by its
  // own reply.
  if (live.signedIn === false) return { status: 'not-signed-in' };
  switch (service.platform) {
    case 'google':
      return googleState(service.needs, live.google);
    case 'oauth-pending':
      return signInState(live.authConfig);
    case 'connections':
      return connectionState(service.provider, live.connections);
    case 'social-links':
      return socialState(service.provider, live.socialLinks);
    case 'none':
      return { status: 'no-endpoint', missing: t(service.missingKey) };
  }
}

/** What the catalogue tells of a provider. Where it names one twice, the last counts. */
export function connectionOf(catalogue: IntegrationLiveState['connections'], provider: string): AnyRecord | undefined {
  return recordsOf((catalogue as AnyRecord | null)?.providers).findLast((entry) => entry.provider === provider);
}

function googleState(wanted: string[], google: IntegrationLiveState['google']): IntegrationServiceState {
  if (!google) return { status: 'unknown' };
  if (hasFailed(google)) return { status: 'error', error: google.error };
  // Must come before the needs are read: a switched-off reply with an empty list would otherwise
  // show as 'not-connected'.
  if (google.enabled === false) return { status: 'disabled' };
  const needs = recordsOf(google.needs);
  // Filtering the platform's list keeps its order. One granted need is enough: with only
  // calendar.write available, Calendar is connected and its permissions are ['calendar.write'].
  const permissions = needs.filter(({ key, available }) => available && wanted.includes(key)).map(({ key }) => key);
  if (permissions.length === 0) return { status: 'not-connected', permissions, needs };
  const accounts = recordsOf(google.accounts);
  // Needs and accounts are separate lists, so there may be no holder at all even though a need is
  // granted. The e-mail is then empty and the id null.
  const holders = accounts.filter((account) => textsOf(account.needs).some((need) => wanted.includes(need)));
  // E-mail and id come from the first holder, the last use from all of them. The times are sorted
  // as text, which is right for times written alike from the year down: '2024-11-01' comes after
  // '2024-05-01'. Empty texts sort first, and if there is nothing else the result is null.
  return {
    status: 'connected',
    permissions,
    account: holders[0]?.email ?? '',
    accountId: holders[0]?.id ?? null,
    lastUsed:
      holders
        .map(({ lastUsedAt }) => textOf(lastUsedAt))
        .sort()
        .at(-1) || null,
    needs,
  };
}

/** Whether the user has given the consent that is asked for by itself. The service may be unconnected all the same. */
export function allowsExtra(service: IntegrationService, { needs = [] }: IntegrationServiceState): boolean {
  // A service without an extra need gets false, since its undefined equals no key that is a text.
  return service.platform === 'google' && needs.some(({ key, available }) => key === service.extraNeed && available);
}

function signInState(config: IntegrationLiveState['authConfig']): IntegrationServiceState {
  // A failed reply gives 'unknown' here, not 'error' as for the other kinds, but its message is
  // kept. A reply that was never read goes on to 'waiting-platform'.
  if (hasFailed(config)) return { status: 'unknown', error: config.error };
  return config?.github === true
    ? { status: 'available', detail: 'نقطة دخول GitHub منشورة على المنصة' }
    : { status: 'waiting-platform', detail: t('intGithubWaiting') };
}

function connectionState(provider: string, catalogue: IntegrationLiveState['connections']): IntegrationServiceState {
  if (!catalogue) return { status: 'unknown' };
  if (hasFailed(catalogue)) {
    return { status: catalogue.adminOnly ? 'admin-only' : 'error', error: catalogue.error };
  }
  const entry = connectionOf(catalogue, provider);
  // A provider that the catalogue does not list counts as unconnected, whereas socialState calls a
  // link that is not listed unknown.
  if (!entry?.connected) return { status: 'not-connected' };
  // `saved` can be null. An empty record in its place keeps the reads below from throwing.
  const saved = isRecord(entry.saved) ? entry.saved : {};
  return {
    status: 'connected',
    hint: textOf(saved.hint),
    fields: isRecord(saved.fields) ? (saved.fields as Record<string, string>) : {},
    lastUpdated: textOf(entry.savedAt) || textOf(saved.updatedAt) || null,
  };
}

function socialState(provider: string, answer: IntegrationLiveState['socialLinks']): IntegrationServiceState {
  if (!answer) return { status: 'unknown' };
  if (hasFailed(answer)) return { status: 'error', error: answer.error };
  const links = recordsOf(answer.links);
  const link = links.findLast(({ platform }) => platform === provider);
  if (!link) return { status: 'unknown' };
  const { connected, configured, account, notificationsEnabled, notificationsAvailable, notifications } = link;
  // Nobody configures WhatsApp for one user.
  const canConnect = configured || provider === 'whatsapp';
  // Being connected wins over everything else, even where `configured` is false. With both false,
  // WhatsApp is 'not-connected' and Facebook 'not-configured'.
  return {
    status: connected ? 'connected' : canConnect ? 'not-connected' : 'not-configured',
    configured: Boolean(configured),
    account: account ?? null,
    notificationsEnabled: notificationsEnabled !== false,
    notificationsAvailable: Boolean(notificationsAvailable),
    notifications: recordsOf(notifications),
  };
}

/**
 * Only the key counts, not its value. Callers ask this before they read other fields, and the type
 * is narrowed by it as well.
 */
function hasFailed(answer: unknown): answer is Failed {
  return isRecord(answer) && 'error' in answer;
}
