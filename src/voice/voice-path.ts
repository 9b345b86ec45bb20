import { isModelReady } from '../chat/turn';
import { isReady } from './voice-providers';

/** Whether there is a way to talk, as far as it is known without trying. */
export function hasVoicePath(operation: 'startCall' | 'startVoiceInput'): boolean {
  return isReady() || (isModelReady() && window.BexaroModel?.[operation] !== undefined);
}
