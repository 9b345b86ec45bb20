import { html, type TemplateResult } from 'lit-html';
import type { UserAsset, UserAssetsReply } from '../../platform/endpoints/assets';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { recordsOf } from '../../util/record';

/** What has expired or soon will, a line each. */
export function expiryAlerts({ alerts }: UserAssetsReply): TemplateResult[] {
  return recordsOf(alerts).map((asset) => html`<p>${mixedText(asset.name ?? '')} — ${assetExpiryText(asset)}</p>`);
}

/** How close something is to its end, as the platform has counted it. */
export function assetExpiryText({ expiryDate, status, daysLeft }: UserAsset): string {
  if (!expiryDate) return t('assetsNoExpiry');
  if (status === 'expired') return t('assetsExpired');
  const left = t('assetsDaysLeft', { n: daysLeft ?? '' });
  return status === 'soon' ? `${t('assetsExpiringSoon')} — ${left}` : left;
}
