import { openAppSettings } from '../../shell/app-settings';
import { type BlockedCard, showBlockedCard } from '../../shell/kit/dialogs';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import type { TextKey } from '../../shell/strings';

/* The host app opens the camera, and tells the page here when it could not. */

window.__onCameraDenied = () =>
  explain('cameraFailed', 'cameraDeniedWhy', [{ label: t('openAppSettings'), run: openAppSettings }]);
window.__onCameraCreateFailed = () => explain('cameraCreateFailed', 'cameraCreateFailedWhy');
window.__onCameraMissing = () => explain('cameraFailed', 'cameraMissing');

/** The field that was tapped last, and so the one that has asked for the camera. */
let asking: HTMLInputElement | undefined;
document.addEventListener(
  'click',
  ({ target }) => {
    if (target instanceof HTMLInputElement && target.type === 'file') asking = target;
  },
  true,
);

/** The same field takes a photo from the device. */
function choosePhoto(): void {
  const input = asking ?? (byId('cameraInput') as HTMLInputElement);
  const camera = input.getAttribute('capture');
  input.removeAttribute('capture');
  input.click();
  if (camera !== null) input.setAttribute('capture', camera);
}

function explain(title: TextKey, why: TextKey, more: NonNullable<BlockedCard['alternatives']> = []): void {
  const photos = { label: t('attachPhotos'), run: choosePhoto };
  showBlockedCard({ title: t(title), why: t(why), when: t('cameraDeniedWhen'), alternatives: [photos, ...more] });
}
