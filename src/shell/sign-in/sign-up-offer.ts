import { onAccountChange, sessionMark } from '../../store/account';
import { isGuest } from '../../store/roles';
import { redrawScreen } from '../screens';

/** The app still shows its user, but the platform knows of no session any more. */
let sessionHasEnded = false;
onAccountChange(() => {
  sessionHasEnded = false;
});

/** Whether the controls that open an account are shown. Who is signed in needs none. */
export function offersSignUp(): boolean {
  return isGuest() || sessionHasEnded;
}

/** Asks the platform whether somebody is signed in: the app's own copy may be behind. Without an answer nothing changes. */
export async function refreshSignupVisibilityFromPlatform(): Promise<void> {
  const sameSession = sessionMark();
  const session = await window.BexaroPlatform?.checkSessionSignedIn();
  if (!session || session.unknown || !sameSession()) return;
  sessionHasEnded = !session.signedIn;
  redrawScreen();
}
