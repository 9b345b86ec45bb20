import { keepTyped } from '../store/kept-typed';
import type { LibraryItem } from './attachments';
import type { TicketAttachment, TicketCategory } from './ticket-record';
import { markRead } from './tickets';

/** What the support room shows. */
type View = { name: 'list' | 'new' } | { name: 'detail'; ticketId: string } | { name: 'page'; page: string };

/** A new ticket while it is written. */
export interface NewTicket {
  category: TicketCategory;
  title: string;
  body: string;
  attachments: TicketAttachment[];
  /** Picked files on their way into the device's library. */
  storing: Set<Promise<boolean>>;
  /** The device's files, once somebody wants to choose among them. */
  library?: LibraryItem[];
  /** From the moment it is on its way into the store. */
  isSent: boolean;
}

export let view: View = { name: 'list' };

/** What is typed into the new ticket and into the replies, by their tickets. Replies outlast the room's closing. */
export let newTicket = blankTicket();
export let replies = new Map<string, string>();

let draw = () => {};

/** Takes how the room draws itself again, in the place where it was last drawn. */
export function drawBy(drawAgain: () => void): void {
  draw = drawAgain;
}

export function redrawRoom(): void {
  draw();
}

export function showList(): void {
  view = { name: 'list' };
}

/** Opens a new form without files. What somebody wrote and didn't send stands in it again. */
export function showNew(): void {
  view = { name: 'new' };
  const { isSent, category, title, body } = newTicket;
  newTicket = { ...blankTicket(), ...(!isSent && { category, title, body }) };
}

export function showDetail(ticketId: string): void {
  view = { name: 'detail', ticketId };
}

export function showPage(page: string): void {
  view = { name: 'page', page };
}

/** Whether something stands on the screen that a late answer must not take away. */
export function isWriting(): boolean {
  if (view.name === 'detail') return Boolean(replies.get(view.ticketId)?.trim());
  return view.name === 'new' && isBegun();
}

function isBegun(): boolean {
  const { isSent, title, body, attachments } = newTicket;
  return !isSent && Boolean(title.trim() || body.trim() || attachments.length);
}

export function openTicket(id: string): void {
  markRead(id);
  showDetail(id);
  redrawRoom();
}

export function backToList(): void {
  showList();
  redrawRoom();
}

function blankTicket(): NewTicket {
  return { category: 'technical', title: '', body: '', attachments: [], storing: new Set(), isSent: false };
}

export const typedLeavesWith = keepTyped(
  'support',
  () => {
    const { category, title, body } = newTicket;
    const ticket = isBegun() ? { category, title, body } : undefined;
    return ticket || replies.size ? { ticket, replies: [...replies] } : undefined;
  },
  (left) => {
    newTicket = { ...blankTicket(), ...left?.ticket };
    replies = new Map(left?.replies);
    showList();
  },
);
