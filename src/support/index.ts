/*
 * Gathers the functions and constants of the support modules into one object and puts it on
 * `window`, so that code which does not import these modules can still reach them. Loading the
 * module is what sets the global, and no state is kept here.
 */
import { addFileAttachment, attachFromLibrary, removeAttachment, shareAttachment } from './attachments';
import { checkReplies, replyToTicket, sendTicket } from './channel';
import { PAGE_ORDER } from './pages';
import { render } from './room';
import { buildSupportMessage, mailtoFor } from './support-message';
import { CATEGORIES, STATUSES } from './ticket-record';
import {
  createTicket,
  deleteTicket,
  getTicket,
  LS_KEY,
  listTickets,
  markRead,
  setStatus,
  unreadCount,
} from './tickets';
import { showDetail, showList, showNew, showPage } from './view';

/** Support as the shell, the host app and tools reach it. */
export const published = {
  LS_KEY,
  STATUSES,
  CATEGORIES,
  PAGES: PAGE_ORDER,
  createTicket,
  getTicket,
  listTickets,
  deleteTicket,
  setStatus,
  markRead,
  unreadCount,
  buildSupportMessage,
  mailtoFor,
  // The wrapper hands on the id alone, so a further argument from a caller never reaches
  // `sendTicket`.
  sendTicket: (id: string) => sendTicket(id),
  replyToTicket: (id: string, text: string) => replyToTicket(id, text),
  checkReplies,
  attachFromLibrary,
  addFileAttachment,
  removeAttachment,
  shareAttachment,
  render,
  showList,
  showNew,
  showDetail,
  showPage,
};

window.BexaroSupport = published;
