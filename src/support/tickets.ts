import { onAccountChange } from '../store/account';
import { audit } from '../store/audit';
import { storedText, storeText } from '../store/own-texts';
import { otherLists, owned, ownRecords } from '../store/owner';
import { guarded } from '../util/guard';
import { isRecord, parseJson, recordsOf } from '../util/record';
import { asText, cut, oneOf } from '../util/text';
import { deviceDay, nowIso } from '../util/time';
import {
  ALLOWED,
  CATEGORIES,
  message,
  note,
  STATUSES,
  type SupportTicket,
  supportTicket,
  TITLE_LENGTH,
  type TicketAttachment,
} from './ticket-record';

/*
 * The tickets stand on this device alone, also after a sign-out and a wipe. The stored text is the only copy: every
 * operation reads it anew, and what it gives away is a copy of its own.
 */

export const LS_KEY = 'bexaro.vorla.support.v1';

interface SupportTicketStore {
  /** How many tickets were ever made here. */
  seq: number;
  tickets: SupportTicket[];
}

export interface TicketInput {
  category?: unknown;
  title?: unknown;
  body?: unknown;
  attachments?: TicketAttachment[];
}

export type TicketChange<Refusal extends string = never> =
  { ok: true; ticket: SupportTicket } | { ok: false; error: Refusal | 'not-found' | 'not-stored' };

/** A new ticket that is nowhere yet; undefined without a title or a text. */
export function draftTicket({ category, title, body, attachments }: TicketInput, ref = ''): SupportTicket | undefined {
  const [heading, words] = [asText(title).trim(), asText(body).trim()];
  if (!heading || !words) return undefined;
  const now = nowIso();
  const ticket = supportTicket({
    ref,
    category: oneOf(category, CATEGORIES, 'other'),
    title: heading,
    body: words,
    createdAt: now,
    updatedAt: now,
    attachments: recordsOf(attachments).map((attachment) => ({ ...attachment })),
    messages: [{ ...message('user', words), at: now }],
    history: [{ at: now, actor: 'user', action: 'created', note: ref }],
  });
  return owned(ticket);
}

export function createTicket(
  input: TicketInput = {},
): { ok: true; ticket: SupportTicket } | { ok: false; error: 'required' | 'not-stored' } {
  const store = loadAll();
  const ticket = draftTicket(input, nextRef(store));
  if (!ticket) return { ok: false, error: 'required' };
  store.tickets.push(ticket);
  if (!saveAll(store)) return { ok: false, error: 'not-stored' };
  guarded(() => {
    audit('تذكرة دعم', ticket.ref);
    if (ticket.category === 'content') audit('بلاغ محتوى', cut(ticket.title, TITLE_LENGTH));
  });
  return { ok: true, ticket };
}

/** Finds a ticket whoever made it. */
export function getTicket(id: string): SupportTicket | null {
  return loadAll().tickets.find((ticket) => ticket.id === id) ?? null;
}

/** The tickets of who uses the app now, the newest first. */
export function listTickets(): SupportTicket[] {
  return ownRecords(loadAll().tickets).sort((one, other) => compare(other.createdAt, one.createdAt));
}

/** How many answers wait for who uses the app now. */
export function unreadCount(): number {
  return ownRecords(loadAll().tickets).filter(({ status, unread }) => status === 'waiting-on-user' && unread).length;
}

export function deleteTicket(id: string): true {
  const store = loadAll();
  saveAll({ ...store, tickets: store.tickets.filter((ticket) => ticket.id !== id) });
  return true;
}

export function setStatus(id: string, status: string): TicketChange<'bad-status' | 'transition-not-allowed'> {
  const next = oneOf(status, STATUSES, undefined);
  if (!next) return { ok: false, error: 'bad-status' };
  const ticket = getTicket(id);
  if (!ticket) return { ok: false, error: 'not-found' };
  if (ticket.status === next) return { ok: true, ticket };
  if (!ALLOWED[ticket.status].includes(next)) return { ok: false, error: 'transition-not-allowed' };
  return updateTicket(id, (stored) => {
    stored.status = next;
    if (next === 'resolved' || next === 'closed') stored.unread = false;
    note(stored, 'user', `status:${next}`);
  });
}

export function markRead(id: string): void {
  if (!getTicket(id)?.unread) return;
  updateTicket(id, (ticket) => {
    ticket.unread = false;
  });
}

/** Changes a ticket as it stands now. One that was deleted meanwhile stays deleted. */
export function updateTicket(id: string, change: (ticket: SupportTicket) => void): TicketChange {
  const store = loadAll();
  const ticket = store.tickets.find((stored) => stored.id === id);
  if (!ticket) return { ok: false, error: 'not-found' };
  change(ticket);
  ticket.updatedAt = nowIso();
  return saveAll(store) ? { ok: true, ticket } : { ok: false, error: 'not-stored' };
}

function loadAll(): SupportTicketStore {
  const stored = parseJson(storedText(LS_KEY));
  if (!isStore(stored)) return { seq: 0, tickets: [] };
  return { seq: Number(stored.seq) || 0, tickets: recordsOf(stored.tickets).map(supportTicket) };
}

/** False when the device refuses to keep it. */
function saveAll(store: SupportTicketStore): boolean {
  const before = storedText(LS_KEY);
  const isUnreadable = before !== '' && !isStore(parseJson(before));
  if (isUnreadable && storeText(`${LS_KEY}.corrupt`, before)) return false;
  return !storeText(LS_KEY, JSON.stringify(store));
}

function isStore(stored: unknown): stored is { seq?: unknown; tickets: unknown[] } {
  return isRecord(stored) && Array.isArray(stored.tickets);
}

function nextRef(store: SupportTicketStore): string {
  store.seq++;
  return ['KQ', deviceDay().replaceAll('-', ''), String(store.seq).padStart(4, '0').slice(-4)].join('-');
}

function compare(one: string, other: string): number {
  return one < other ? -1 : Number(one > other);
}

// Who signs in takes over what a guest wrote.
let handedOver: SupportTicketStore | undefined;
otherLists.push(() => {
  handedOver = loadAll();
  return handedOver.tickets;
});
onAccountChange(() => {
  if (handedOver?.tickets.length) saveAll(handedOver);
  handedOver = undefined;
});
