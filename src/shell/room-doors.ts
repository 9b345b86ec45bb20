import { openRoom } from './rooms';
import { showScreen } from './screens';

/** A place of the house that other modules and the host app can open. */
export interface RoomDoor {
  open(): void;
}

window.BexaroGuideRoom = { open: () => openRoom('guide') };
window.BexaroSupportRoom = { open: () => openRoom('support') };
window.BexaroIntegrationsRoom = { open: () => showScreen('integrations') };
window.BexaroExpertsRoom = { open: () => showScreen('experts') };
