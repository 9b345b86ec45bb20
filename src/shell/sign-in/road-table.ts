import type { SignInMode } from '../../platform/browser-sign-in';
import type { OpenResult } from '../../platform/openers';
import type { Readiness } from '../../platform/readiness';
import type { TextKey } from '../strings';

export type PlatformClient = NonNullable<Window['BexaroPlatform']>;

/** Google has a line that tells how it stands; Facebook and GitHub share one. */
export type Line = 'google' | 'provider';

/** One way to sign in through the phone's browser. */
export interface Road {
  line: Line;
  isReady: (platform: PlatformClient) => Promise<Readiness>;
  open: (platform: PlatformClient, mode: SignInMode) => OpenResult;
  texts: Record<'missing' | 'opening' | 'failed', TextKey>;
  /** What its line says of the platform's answer. */
  ready: Partial<Record<Readiness, TextKey>>;
  /** The card that explains to a tap why the road is closed; without one the tap only learns that it failed. */
  closed: Partial<Record<Readiness, { why: TextKey; when?: TextKey }>>;
}

export type RoadId = 'google' | 'facebook' | 'github';

export const roads: Record<RoadId, Road> = {
  google: {
    line: 'google',
    isReady: (platform) => platform.googleMobileReady(),
    open: (platform, mode) => platform.loginWithGoogle(mode),
    texts: { missing: 'googleUnavailable', opening: 'googleOpening', failed: 'googleBrowserFailed' },
    ready: { available: 'googleAvailable', unavailable: 'googleMobilePending', unknown: 'googleUnknown' },
    closed: {
      unavailable: { why: 'blockedGoogleWhy', when: 'blockedGoogleWhen' },
      unknown: { why: 'googleUnknown' },
    },
  },
  facebook: provider('facebook', 'providerFacebookNotConfigured'),
  github: provider('github', 'providerGithubNotConfigured'),
};

function provider(name: 'facebook' | 'github', notConfigured: TextKey): Road {
  return {
    line: 'provider',
    isReady: (platform) => platform.providerAvailable(name),
    open: (platform, mode) => platform.loginWithProvider(name, mode),
    texts: { missing: notConfigured, opening: 'providerOpening', failed: 'providerFailed' },
    ready: { unavailable: notConfigured },
    closed: { unavailable: { why: notConfigured, when: 'blockedProviderWhen' } },
  };
}
