import { state } from '../store/live-state';

/** The account whose records the store now works with; an empty e-mail is the guest. */
export function signInAs(email: string): void {
  Object.assign(state, { role: email ? 'user' : 'guest', userEmail: email });
}
