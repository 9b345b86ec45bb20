import { showFromTop } from '../../shell/kit/page';
import { onAccountChange } from '../../store/account';

/** The page of the centre that is open. */
export const view: { page: 'list' | 'detail'; serviceId: string | null } = { page: 'list', serviceId: null };
onAccountChange(showList);

let openings = 0;

export function showList(): void {
  openings++;
  Object.assign(view, { page: 'list', serviceId: null });
}

function showService(serviceId: string): void {
  openings++;
  Object.assign(view, { page: 'detail', serviceId });
}

/** Holds until another page of the centre is opened, or the same one anew. */
export function pageMark(): () => boolean {
  const asked = openings;
  return () => asked === openings;
}

let draw = () => {};

/** Names what draws the centre where it was last shown. */
export function drawCentreBy(next: () => void): void {
  draw = next;
}

export function redrawCentre(): void {
  draw();
}

export function openService(serviceId: string): void {
  showService(serviceId);
  redrawCentre();
  showFromTop(document.getElementById('integrationsBody'));
}

/** Leads back to the place in the list from which the page was opened. */
export function backToList(): void {
  const { serviceId } = view;
  showList();
  redrawCentre();
  document.querySelector<HTMLElement>(`[data-service="${serviceId}"] button`)?.focus();
}
