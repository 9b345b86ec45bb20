/*
 * Turns the state of an integration, its times and Arabic passages into texts and lit-html
 * fragments. A status is looked up twice, once for its words and once for its look, and both meet
 * in one badge. Times become plain strings first and are wrapped for mixed text only where markup
 * is wanted.
 */
import { html } from 'lit-html';
import { label } from '../../shell/kit/label';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import type { TextKey } from '../../shell/strings';
import { displayMoment } from '../../util/time';
import type { IntegrationServiceState } from './service-state';

type Status = IntegrationServiceState['status'];

/**
 * The Record type makes a status without words a type error. 'error' and 'unknown' share one text.
 */
const STATUS_TEXTS: Record<Status, TextKey> = {
  connected: 'intConnected',
  'not-connected': 'intNotConnected',
  'not-configured': 'intSocialNotConfigured',
  'waiting-platform': 'intWaitingPlatform',
  'no-endpoint': 'intNoEndpoint',
  'not-signed-in': 'intNotSignedInShort',
  'admin-only': 'intAdminOnly',
  disabled: 'intDisabled',
  available: 'intAvailable',
  error: 'intUnknown',
  unknown: 'intUnknown',
};

const GOOD: Status[] = ['connected', 'available'];
const MUTED: Status[] = ['not-connected', 'not-signed-in', 'error', 'unknown'];

export function statusBadge(status: Status) {
  // What is in neither list warns: 'connected' is good, 'unknown' is muted, 'disabled' falls
  // through to 'warn'.
  return badge(label(STATUS_TEXTS, status), GOOD.includes(status) ? 'good' : MUTED.includes(status) ? 'muted' : 'warn');
}

export function badge(text: string, look: 'good' | 'warn' | 'muted' | 'plain') {
  return html`<span class="status ${look}">${text}</span>`;
}

/** A text that is Arabic in both languages. */
export function arabic(text: string) {
  return html`<span lang="ar" dir="rtl">${text}</span>`;
}

/** A time of the platform on the device's clock; what is no time shows as it came. */
export function fmtTime(iso: string | null | undefined): string {
  return iso ? displayMoment(iso) || iso : t('intNever');
}

export function shownTime(iso: string | null | undefined) {
  return mixedText(fmtTime(iso));
}
