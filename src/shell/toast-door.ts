import { closeDialogs } from './kit/dialog';
import { toastAction, type Withdraw } from './kit/toast';
import { type ScreenName, type ScreenOptions, showScreen } from './screens';

/** Tells of something that stands on another screen, and leads there. Who opens that by themselves has found it. */
export function toastDoor(
  text: string,
  label: string,
  screen: ScreenName,
  options: ScreenOptions = {},
  duration?: number,
): Withdraw {
  const open = () => {
    // The screen would open behind them. What was typed there waits.
    closeDialogs();
    showScreen(screen, options);
  };
  return toastAction(text, label, open, duration, screen);
}
