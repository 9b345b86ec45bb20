import { html, nothing } from 'lit-html';
import { cardSection } from '../shell/kit/card-section';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { mixedText } from '../shell/kit/mixed-text';
import { emptyNote, listRow, rowList } from '../shell/kit/rows';
import { PAGE_ORDER, PAGES } from './pages';
import { channelNote, statusBadge } from './texts';
import type { SupportTicket } from './ticket-record';
import { listTickets, unreadCount } from './tickets';
import { openTicket, redrawRoom, showNew, showPage } from './view';

/** The room's first view: the user's tickets, and the pages about the app. */
export function ticketList() {
  const tickets = listTickets();
  const waiting = unreadCount();
  return html`
    ${channelNote()}
    <section class="card room-card" id="supportTickets">
      <h2 class="room-sec">
        ${t('supTickets')}
        ${waiting ? html`<span class="badge warn">${waiting} ${t('supUnread')}</span>` : nothing}
      </h2>
      ${tickets.length ? nothing : emptyNote(t('supNoTickets'))}
      <button class="btn main primary wide" @click=${() => open(showNew)}>${t('supNewTicket')}</button>
      ${tickets.length ? rowList(tickets, ticketRow) : nothing}
    </section>
    ${cardSection(
      { title: 'supPages' },
      html`<div id="supportPages">${rowList(PAGE_ORDER, (page) =>
        listRow({
          title: t(PAGES[page].titleKey),
          end: icon('forward', 'flip'),
          onTap: () => open(() => showPage(page)),
        }),
      )}</div>`,
    )}`;
}

function ticketRow(ticket: SupportTicket) {
  const { id, ref, title, unread } = ticket;
  return listRow({
    title: html`${mixedText(ref)} — <span class="support-whole">${mixedText(title)}</span>`,
    details: html`${statusBadge(ticket)}
      ${unread ? html`<span class="badge warn">${t('supUnread')}</span>` : nothing}`,
    onTap: () => openTicket(id),
  });
}

function open(show: () => void): void {
  show();
  redrawRoom();
}
