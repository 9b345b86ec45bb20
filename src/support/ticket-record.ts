import type { TextKey } from '../shell/strings';
import type { Owned } from '../store/app-state';
import { defineBareRecord } from '../store/records/define';
import { choice, filledOr, flag, numOr, optionalText, text } from '../store/records/fields';
import { uid } from '../util/id';
import { recordsOf } from '../util/record';
import { nowIso } from '../util/time';

/** The longest title, and the longest text of one message. */
export const TITLE_LENGTH = 120;
export const TEXT_LENGTH = 4000;

export const STATUSES = ['open', 'in-progress', 'waiting-on-user', 'resolved', 'closed'] as const;
export type TicketStatus = (typeof STATUSES)[number];

export const CATEGORIES = ['technical', 'account', 'content', 'feature', 'other'] as const;
export type TicketCategory = (typeof CATEGORIES)[number];

export const STATUS_TEXTS: Record<TicketStatus, TextKey> = {
  open: 'supStatusOpen',
  'in-progress': 'supStatusInProgress',
  'waiting-on-user': 'supStatusWaiting',
  resolved: 'supStatusResolved',
  closed: 'supStatusClosed',
};

export const CATEGORY_TEXTS: Record<TicketCategory, TextKey> = {
  technical: 'supCatTechnical',
  account: 'supCatAccount',
  content: 'supCatContent',
  feature: 'supCatFeature',
  other: 'supCatOther',
};

/** Where the user may move a ticket. An answer of the platform leads to "waiting-on-user" from everywhere. */
export const ALLOWED: Record<TicketStatus, TicketStatus[]> = {
  open: ['in-progress', 'resolved', 'closed'],
  'in-progress': ['open', 'resolved', 'closed'],
  'waiting-on-user': ['in-progress', 'resolved', 'closed'],
  resolved: ['open', 'closed'],
  closed: ['open'],
};

const anyText = text(Number.POSITIVE_INFINITY);

/** A file that stays in the device's library: the ticket names it only. */
export const ticketAttachment = defineBareRecord({
  id: filledOr(uid),
  libraryId: optionalText(),
  name: filledOr(() => 'file'),
  size: (value) => numOr(value, 0),
  type: anyText,
});
export type TicketAttachment = ReturnType<typeof ticketAttachment>;

const ticketMessage = defineBareRecord({
  id: filledOr(uid),
  from: choice('user', 'platform'),
  text: text(TEXT_LENGTH),
  at: anyText,
  /** Whether it reached the platform. */
  sent: flag,
});
export type TicketMessage = ReturnType<typeof ticketMessage>;

const historyEntry = defineBareRecord({
  at: anyText,
  actor: choice('user', 'platform'),
  action: anyText,
  note: anyText,
});

/** A ticket as it is stored; what is broken in it is put in order, so that the others can still be read. */
export const supportTicket = defineBareRecord({
  id: filledOr(uid),
  ref: anyText,
  category: choice<TicketCategory>('other', ...CATEGORIES),
  title: text(TITLE_LENGTH),
  body: text(TEXT_LENGTH),
  status: choice<TicketStatus>('open', ...STATUSES),
  delivery: choice('not-sent', 'failed', 'sent', 'confirmed'),
  /** Why the last send failed, as it was told. */
  deliveryError: anyText,
  createdAt: anyText,
  updatedAt: anyText,
  attachments: (value) => recordsOf(value).map(ticketAttachment),
  messages: (value) => recordsOf(value).map(ticketMessage),
  history: (value) => recordsOf(value).map(historyEntry),
  /** An answer came that the user has not seen. */
  unread: flag,
});
export type SupportTicket = ReturnType<typeof supportTicket> & Owned;

export function message(from: TicketMessage['from'], words: string): TicketMessage {
  return ticketMessage({ from, text: words, at: nowIso(), sent: from === 'platform' });
}

export function note(ticket: SupportTicket, actor: 'user' | 'platform', action: string, words = ''): void {
  ticket.history.push({ at: nowIso(), actor, action, note: words });
}
