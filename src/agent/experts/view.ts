import { showFromTop } from '../../shell/kit/page';
import { onAccountChange } from '../../store/account';
import { redrawExperts } from './runs';

/** The run whose page is open; without one, the main page is. */
export let shownRun: string | undefined;
onAccountChange(toMainPage);

export function toMainPage(): void {
  shownRun = undefined;
}

export function showRun(id: string | undefined): void {
  shownRun = id;
  redrawExperts();
  showFromTop(document.getElementById('expertsBody'));
}
