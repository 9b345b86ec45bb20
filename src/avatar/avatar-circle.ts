import type { AvatarSize } from '../store/app-state';
import { state } from '../store/live-state';
import { save } from '../store/persistence';

/** The assistant's figure in the corner. Its state shows as a ring around it. */
export const avatarCircle = {
  state: 'idle',
  setState(next: string): void {
    avatarCircle.state = next;
    const circle = document.getElementById('avatarWrap');
    if (circle) circle.dataset.state = next;
  },
  get size(): AvatarSize {
    return state.avatarSize;
  },
  setSize(size: AvatarSize): void {
    state.avatarSize = size;
    save();
  },
  /** A paper that needs the user's word must not lie behind a large figure. */
  shrinkForApproval(): void {
    if (state.avatarSize !== 'small') avatarCircle.setSize('small');
  },
};
window.BexaroAvatarUI = avatarCircle;
