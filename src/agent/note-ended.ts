import { toast } from '../shell/kit/toast';
import { currentScreen, type ScreenName } from '../shell/screens';
import { state } from '../store/live-state';
import { cut } from '../util/text';

/** Tells that work has ended which the user had left to itself. */
export function noteEnded(screen: ScreenName, outcome: string, title: string): void {
  if (state.settings.notifyOnDone && currentScreen !== screen) toast(`${outcome}: ${cut(title, 60)}`);
}
