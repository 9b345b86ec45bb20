/*
 * Tests a service by reading anew the one source that tells of it, then judging the service on
 * that reply. The outcome goes back to the caller as a message ready to show; it is also kept as
 * the service's last test and, if it failed, logged. Both records are skipped when the account
 * changed meanwhile.
 */
import { t } from '../../shell/kit/language';
import type { TextKey } from '../../shell/strings';
import { accountMark, onAccountChange } from '../../store/account';
import { textOf } from '../../util/text';
import { nowIso } from '../../util/time';
import { logError } from './check-log';
import { live, readAnew, type SourceName, wordsOf } from './live-state';
import { connectionOf, serviceState } from './service-state';
import { type IntegrationService, needLabel } from './services';

export interface IntegrationTestResult {
  ok: boolean;
  message: string;
}

/** The last test of each service since the page was loaded. */
export const lastTests = new Map<string, IntegrationTestResult & { at: string }>();
onAccountChange(() => lastTests.clear());

/**
 * Services without an endpoint read the connections as well. That reply does not alter their
 * verdict, but if the reading fails, its error is told instead of the missing endpoint.
 */
const READ_FROM = {
  google: 'google',
  'oauth-pending': 'authConfig',
  'social-links': 'socialLinks',
  connections: 'connections',
  none: 'connections',
} as const satisfies Record<IntegrationService['platform'], SourceName>;

/** Asks the platform how a service stands, and notes a failure in the log. Never rejects. */
export async function testConnection(service: IntegrationService): Promise<IntegrationTestResult> {
  if (!window.BexaroPlatform) return { ok: false, message: 'NO_PLATFORM' };
  // Must be taken before waiting, or it would mark the account that is there after the answer.
  const sameAccount = accountMark();
  const result = await read(service);
  if (sameAccount()) {
    lastTests.set(service.id, { at: nowIso(), ...result });
    if (!result.ok) logError(service.id, 'test', result.message);
  }
  return result;
}

async function read(service: IntegrationService): Promise<IntegrationTestResult> {
  const source = READ_FROM[service.platform];
  try {
    const reply = await readAnew(source);
    // Judges on the fresh reply laid over a copy of the live state. `readAnew` may leave `live` as
    // it was, for instance when a newer load is running, and the verdict would then rest on older
    // data.
    return judge(service, { ...live, [source]: reply });
  } catch (error) {
    return { ok: false, message: wordsOf(error) };
  }
}

function judge(service: IntegrationService, now: typeof live): IntegrationTestResult {
  const { status, permissions = [] } = serviceState(service, now);
  switch (service.platform) {
    case 'google':
      if (status === 'connected') return passed(permissions.map(needLabel).join('، '));
      return status === 'disabled' ? failed('intGoogleDisabled') : failed('intNotConnected', 'intTestNoGrant');
    case 'oauth-pending':
      // The answer may be null or a noted failure without this key, and neither counts as
      // published.
      return now.authConfig && 'github' in now.authConfig && now.authConfig.github === true
        ? passed('GitHub منشور')
        : failed('intGithubWaiting');
    case 'social-links':
      if (status === 'connected') return passed(service.name);
      // Not configured and not linked are told apart, since the second argument picks a different
      // reason for providers without one of their own.
      return status === 'not-configured'
        ? failed('intSocialNotConfigured', whyNotLinked(service.provider, false))
        : failed('intNotConnected', whyNotLinked(service.provider));
    case 'connections': {
      const entry = connectionOf(now.connections, service.provider);
      // A blank label falls back to the provider's id, so the message does not end after the dash.
      return entry?.connected ? passed(textOf(entry.label) || service.provider) : failed('intNotConnected');
    }
    case 'none':
      return failed('intNoEndpoint', service.missingKey);
  }
}

/** Why a page or a channel is not linked. */
export function whyNotLinked(provider: string, isConfigured = true): TextKey {
  // These two have their own reason, whether or not the platform is configured; `isConfigured`
  // decides only for the rest.
  if (provider === 'youtube') return 'intYoutubeNotLinked';
  if (provider === 'whatsapp') return 'intWhatsappNotLinked';
  return isConfigured ? 'intSocialNoAccount' : 'intMissingMeta';
}

function passed(what: string): IntegrationTestResult {
  return { ok: true, message: `${t('intTestOk')} — ${what}` };
}

function failed(...reasons: TextKey[]): IntegrationTestResult {
  // Two reasons become one line, the general one first, joined by a dash.
  return { ok: false, message: reasons.map((reason) => t(reason)).join(' — ') };
}
