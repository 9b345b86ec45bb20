import { sessionMark } from '../../store/account';
import { isGuest } from '../../store/roles';
import { redrawScreen } from '../screens';

/** The platform knew of no session when it was last asked. Holds until somebody signs in. */
let isSignedOut = () => false;

/** The app still shows its user, but can reach nothing of their account any more. */
export function sessionHasEnded(): boolean {
  return !isGuest() && isSignedOut();
}

/** Whether the controls that open an account are shown. Who is signed in needs none. */
export function offersSignUp(): boolean {
  return isGuest() || isSignedOut();
}

/** Asks the platform whether somebody is signed in: the app's own copy may be behind. Without an answer nothing changes. */
export async function refreshSignupVisibilityFromPlatform(): Promise<void> {
  const sameSession = sessionMark();
  const session = await window.BexaroPlatform?.checkSessionSignedIn();
  if (!session || session.unknown || !sameSession()) return;
  isSignedOut = session.signedIn ? () => false : sameSession;
  redrawScreen();
}
