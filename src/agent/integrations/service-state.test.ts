/*
 * Checks which status serviceState gives each service for different sets of platform replies. A
 * case lays its replies over the live state as imported, runs all of SERVICES through, and
 * compares one line of short words in the order of that list. Adding or moving a service therefore
 * means changing the expected line of every case.
 */
import { expect, test } from 'vitest';
import { type IntegrationLiveState, live as nothingRead } from './live-state';
import { serviceState } from './service-state';
import { SERVICES } from './services';

/**
 * Stands for a failed reply in any of the four places, because the code under test knows a failure
 * by its 'error' key.
 */
const FAILED = { error: 'HTTP 500' };
const linked = { connected: true, configured: true, account: null, notificationsAvailable: false, notifications: [] };
/**
 * `more` is spread last and so overrides the defaults. Facebook is listed twice below, first
 * connected and then unconfigured; the expected 'unset' shows that the last entry counts.
 */
const social = (platform: string, more = {}) => ({ ...linked, platform, ...more });
/**
 * Also listed twice, unconnected and then connected, which is why Telegram is expected to be 'on'.
 */
const telegram = { provider: 'telegram', label: 'Telegram', connected: false, saved: null };
/**
 * One available need is enough for Calendar to be 'on' with calendar.write alone. Gmail stays
 * 'off' with gmail.send, which is its extra need and does not connect it.
 */
const need = (key: string, available = true) => ({ key, available });

/** What the platform tells of somebody who has connected some of it. */
const SOME: Partial<IntegrationLiveState> = {
  signedIn: true,
  google: { enabled: true, accounts: [], needs: [need('drive.app'), need('calendar.write'), need('gmail.send')] },
  authConfig: { github: true },
  connections: { providers: [telegram, { ...telegram, connected: true }] },
  socialLinks: {
    links: [
      social('facebook'),
      social('facebook', { connected: false, configured: false }),
      social('instagram', { connected: false }),
      social('whatsapp', { connected: false, configured: false }),
    ],
  },
};

// In the order of the services: three of Google, GitHub, Facebook, Instagram, Notion, Telegram, WhatsApp, YouTube, 365.
test.each<[name: string, read: Partial<IntegrationLiveState>, states: string]>([
  ['nothing was read', {}, '? ? ? waiting ? ? none ? ? ? none'],
  ['nobody is signed in', { ...SOME, signedIn: false }, 'out out out out out out out out out out out'],
  ['some is connected', SOME, 'on on off there unset off none on off ? none'],
  [
    'Google data is switched off',
    { google: { enabled: false, accounts: [], needs: [] } },
    'cut cut cut waiting ? ? none ? ? ? none',
  ],
  ['Google’s state failed', { ...SOME, google: FAILED }, 'failed failed failed there unset off none on off ? none'],
  ['the ways to sign in failed', { ...SOME, authConfig: FAILED }, 'on on off ? unset off none on off ? none'],
  [
    'the social links failed',
    { ...SOME, socialLinks: FAILED },
    'on on off there failed failed none on failed failed none',
  ],
  ['the catalogue failed', { ...SOME, connections: FAILED }, 'on on off there unset off none failed off ? none'],
  [
    'the catalogue is for others',
    { connections: { ...FAILED, adminOnly: true } },
    '? ? ? waiting ? ? none others ? ? none',
  ],
  [
    'replies are empty',
    { google: {}, authConfig: {}, connections: {}, socialLinks: {} } as typeof SOME,
    'off off off waiting ? ? none off ? ? none',
  ],
])('the services where %s', (_, read, states) => {
  // Each status has one word without a space, so the joined line has one word for each service. A
  // status without an entry here would leave a gap and fail the comparison.
  const short = new Map([
    ['unknown', '?'],
    ['waiting-platform', 'waiting'],
    ['no-endpoint', 'none'],
    ['not-signed-in', 'out'],
    ['connected', 'on'],
    ['not-connected', 'off'],
    ['not-configured', 'unset'],
    ['available', 'there'],
    ['disabled', 'cut'],
    ['error', 'failed'],
    ['admin-only', 'others'],
  ]);
  // The spread makes a new object, so no case alters the shared live state or carries over into
  // the next.
  const now = { ...nothingRead, ...read };
  expect(SERVICES.map((service) => short.get(serviceState(service, now).status)).join(' ')).toBe(states);
});
