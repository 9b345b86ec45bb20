import { shownStage } from '../chat/stage';
import { isListening } from './listening';

/** Something has begun or ended: the avatar listens or works as long as either is under way, and else waits. */
export function settleAvatar(): void {
  const isWorking = ['thinking', 'executing'].includes(shownStage());
  window.BexaroAvatarUI?.setState(isListening() ? 'listening' : isWorking ? 'working' : 'waiting');
}
