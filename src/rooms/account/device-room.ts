import { html } from 'lit-html';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { pairs } from '../../shell/kit/pairs';
import { openRoom, rooms } from '../../shell/rooms';
import { redrawScreen } from '../../shell/screens';
import { APP_VERSION } from '../../store';
import { connectionCheck } from './connection-check';
import { deviceHealthCard, inMegabytes, refreshDeviceHealth } from './device-health';

/** In bytes, as far as the web view tells. */
let storageUsed: number | undefined;

/** This phone: its connection, the app on it, the room that takes, and how battery and memory are doing. */
rooms.device.content = () => html`
  ${cardSection(
    { title: 'deviceInfo' },
    html`${pairs([
      { label: t('platformStatus'), value: t(navigator.onLine ? 'online' : 'offline') },
      { label: t('appVersion'), value: APP_VERSION },
      {
        label: t('storageUse'),
        value: storageUsed === undefined ? t('storageUnknown') : inMegabytes(storageUsed),
        id: 'storageUse',
      },
    ])}${connectionCheck.view()}`,
  )}
  ${deviceHealthCard()}
  <button id="appsBySizeOpen" class="btn wide" @click=${() => openRoom('appsBySize')}>${t('appsBySizeTitle')}</button>`;

rooms.device.onOpen = () => {
  connectionCheck.forget();
  void measureStorage();
  // Once the room stands, so that its alerts have a place.
  queueMicrotask(refreshDeviceHealth);
};

async function measureStorage(): Promise<void> {
  const estimate = await navigator.storage?.estimate?.().catch(() => undefined);
  storageUsed = estimate?.usage;
  redrawScreen();
}
