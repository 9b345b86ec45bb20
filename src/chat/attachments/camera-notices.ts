import { openAppSettings } from '../../shell/app-settings';
import { type BlockedCard, showBlockedCard } from '../../shell/kit/dialogs';
import { t } from '../../shell/kit/language';
import type { TextKey } from '../../shell/strings';
import { pickFile } from './attach-menu';

/* The host app opens the camera, and tells the page here when it could not. */

window.__onCameraDenied = () =>
  explain('cameraFailed', 'cameraDeniedWhy', [{ label: t('openAppSettings'), run: openAppSettings }]);
window.__onCameraCreateFailed = () => explain('cameraCreateFailed', 'cameraCreateFailedWhy');
window.__onCameraMissing = () => explain('cameraFailed', 'cameraMissing');

function explain(title: TextKey, why: TextKey, more: NonNullable<BlockedCard['alternatives']> = []): void {
  const photos = { label: t('attachPhotos'), run: () => pickFile('image/*') };
  showBlockedCard({ title: t(title), why: t(why), when: t('cameraDeniedWhen'), alternatives: [photos, ...more] });
}
