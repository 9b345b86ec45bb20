import { render as draw } from 'lit-html';
import { showFromTop } from '../shell/kit/page';
import { currentScreen, redrawScreen } from '../shell/screens';
import { infoPage } from './info-page';
import { newTicketForm } from './new-ticket';
import { ticketList } from './ticket-list';
import { ticketView } from './ticket-view';
import { getTicket, markRead } from './tickets';
import { drawBy, showList, view } from './view';

/** Where the room was last drawn, and where its late answers draw. */
let place: HTMLElement | undefined;
let drawn = view;

/** Draws the support room's present view. */
export function render(body: HTMLElement | null | undefined): void {
  if (!body) return;
  const isOpening = body !== place;
  if (isOpening) body.classList.add('stack');
  place = body;
  draw(content(body), body);
  if (!isOpening && view !== drawn) showFromTop(body);
  drawn = view;
}
drawBy(() => {
  render(place);
  // The house counts the answers that wait.
  if (currentScreen === 'settings') redrawScreen();
});

function content(body: HTMLElement) {
  if (view.name === 'new') return newTicketForm();
  if (view.name === 'page') return infoPage(view.page);
  if (view.name === 'detail') {
    // An answer that comes while another screen is shown has not been seen.
    if (!body.closest('.screen:not(.active)')) markRead(view.ticketId);
    const ticket = getTicket(view.ticketId);
    if (ticket) return ticketView(ticket);
    showList();
  }
  return ticketList();
}
