import { openRoom } from '../../shell/rooms';
import { showScreen } from '../../shell/screens';
import type { CustomButton } from '../../store/app-state';
import { requestSend } from '../composer';

export function runCustomButton({ action }: CustomButton): void {
  if (action.kind === 'guide') openRoom('guide');
  else if (action.kind === 'room') openRoom(action.roomId);
  else {
    // The answer comes there.
    showScreen('home');
    void requestSend(action.text, { fromButton: true });
  }
}
