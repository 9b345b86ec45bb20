import { html, nothing } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { busy, busyButton } from '../shell/kit/busy';
import { cardSection } from '../shell/kit/card-section';
import { confirmDialog } from '../shell/kit/dialogs';
import { field, refuseAloud } from '../shell/kit/field';
import { t } from '../shell/kit/language';
import { mixedLines, mixedText } from '../shell/kit/mixed-text';
import { pairs } from '../shell/kit/pairs';
import { emptyNote, listRow, rowButton, rowList } from '../shell/kit/rows';
import { toast } from '../shell/kit/toast';
import { accountMark } from '../store/account';
import { shareAttachment } from './attachments';
import { bringTicketOver, checkReplies, replyToTicket } from './channel';
import { excessOfReply, mailtoFor } from './support-message';
import { channelNote, deliveryLine, fileDetails, moment, statusBadge, tellOutcome } from './texts';
import {
  ALLOWED,
  CATEGORY_TEXTS,
  STATUS_TEXTS,
  type SupportTicket,
  type TicketMessage,
  type TicketStatus,
} from './ticket-record';
import { deleteTicket, setStatus } from './tickets';
import { backToList, redrawRoom, replies, showList, typedLeavesWith, view } from './view';

const replying = busy(redrawRoom);
const checking = busy(redrawRoom);
const saving = busy(redrawRoom);

/** One ticket with all that was said, and what can be done with it. */
export function ticketView(ticket: SupportTicket) {
  return html`
    ${channelNote()}
    ${summary(ticket)}
    ${cardSection(
      { title: 'supMessages' },
      html`<div class="support-messages">${repeat(ticket.messages, ({ id }) => id, messageView)}</div>`,
    )}
    ${cardSection({ title: 'supAttach', notes: ['supAttachStaysLocal'] }, attachments(ticket))}
    ${cardSection({ title: 'supReply' }, replyForm(ticket))}
    ${cardSection({ title: 'supHistory' }, history(ticket))}`;
}

function summary(ticket: SupportTicket) {
  const { id, ref, title, category, status, createdAt } = ticket;
  return html`<section class="card room-card" id="supportSummary">
    <h2 class="room-sec">${mixedText(ref)}</h2>
    ${pairs([
      { label: t('supTitle'), value: title },
      { label: t('supCategory'), value: t(CATEGORY_TEXTS[category]) },
      { label: t('supStatus'), value: statusBadge(ticket) },
      { label: t('supDelivery'), value: deliveryLine(ticket) },
      { label: t('supCreated'), value: moment(createdAt) },
    ])}
    <p class="meta sub">${t('supStateNote')}</p>
    <div class="buttons start">${ALLOWED[status].map((next) =>
      rowButton(t(STATUS_TEXTS[next]), () => moveTo(id, next)),
    )}</div>
  </section>`;
}

function moveTo(id: string, status: TicketStatus): void {
  const moved = setStatus(id, status);
  if (!moved.ok) toast(t(moved.error === 'not-stored' ? 'saveLocalFailed' : 'supTransitionDenied'));
  redrawRoom();
}

function messageView({ from, text, at, sent }: TicketMessage) {
  const isMine = from === 'user';
  return html`<article class="support-message ${from}">
    <b>${t(isMine ? 'supUserMsg' : 'supPlatformReply')} · ${moment(at)}${isMine && !sent ? ` — ${t('supNotSent')}` : nothing}</b>
    ${mixedLines(text)}
  </article>`;
}

function attachments({ id: ticketId, attachments: files }: SupportTicket) {
  if (files.length === 0) return emptyNote(t('supNoAttach'));
  return rowList(files, (file) => {
    const running = saving.isRunning(file.id);
    return listRow({
      title: file.name,
      details: fileDetails(file),
      controls: rowButton(t('supShareSave'), () => void saving.run(() => saveCopy(ticketId, file.id), file.id), {
        running,
        of: file.name,
      }),
    });
  });
}

async function saveCopy(ticketId: string, attachmentId: string): Promise<void> {
  const saved = await shareAttachment(ticketId, attachmentId);
  toast(t(saved.ok ? 'supSavedToDownloads' : 'supShareFailed'));
}

function replyForm(ticket: SupportTicket) {
  const { id } = ticket;
  const noteReply = ({ target }: Event) => replies.set(id, (target as HTMLTextAreaElement).value);
  const submit = (event: SubmitEvent) => {
    event.preventDefault();
    void replying.run(() => reply(ticket), id);
  };
  return html`<form id="supportReply" class="form" novalidate @input=${noteReply} @submit=${submit}>
    ${field({
      id: 'supReplyText',
      name: 'reply',
      label: t('supReply'),
      type: 'long',
      quiet: true,
      placeholder: t('supReplyPh'),
      shown: replies.get(id) ?? '',
    })}
    ${busyButton(replying, { id: 'supSendReply', label: t('supSendReply'), busyLabel: t('foundrySending'), key: id })}
    <div class="buttons start">
      ${rowButton(t('supCheckReplies'), () => void checking.run(() => check(id), id), { running: checking.isRunning(id) })}
      ${rowButton(t('supMailFallback'), () => location.assign(mailtoFor(ticket)))}
      ${rowButton(t('supDelete'), () => void remove(id), { look: 'danger' })}
      ${rowButton(t('back'), backToList)}
    </div>
  </form>`;
}

async function reply(ticket: SupportTicket): Promise<void> {
  const { id } = ticket;
  const typed = replies.get(id) ?? '';
  const text = typed.trim();
  const wrong = text ? excessOfReply(ticket, text) : 'required';
  if (wrong) {
    refuseAloud('supReplyText', wrong, redrawRoom);
    return;
  }
  const sameAccount = accountMark();
  const arrival = await bringTicketOver(id);
  if (!sameAccount()) return;
  if (!arrival.ok) {
    tellOutcome(arrival);
    return;
  }
  const result = await replyToTicket(id, text, () => {
    if (replies.get(id) === typed) replies.delete(id);
    typedLeavesWith();
    redrawRoom();
  });
  if (sameAccount()) tellOutcome(result);
}

async function check(id: string): Promise<void> {
  const sameAccount = accountMark();
  const result = await checkReplies(id);
  if (!sameAccount()) return;
  if (!result.ok) toast(t('supCheckFailed'));
  else toast(t(result.added ? 'supRepliesFound' : 'supNoNewReplies'));
}

async function remove(id: string): Promise<void> {
  if (!(await isSure())) return;
  deleteTicket(id);
  replies.delete(id);
  toast(t('supDeleted'));
  if (view.name === 'detail' && view.ticketId === id) showList();
  redrawRoom();
}

async function isSure(): Promise<boolean> {
  const question = t('supDeleteConfirm');
  try {
    if (window.confirm) return window.confirm(question);
  } catch {
    // A web view that shows no question of its own.
  }
  return confirmDialog(t('confirmTitle'), question, t('supDelete'), 'danger');
}

function history({ history: entries }: SupportTicket) {
  return html`<div id="supportHistory">${rowList(entries, ({ action, at, note }) =>
    listRow({
      title: action,
      details: html`${moment(at)}${note ? html` · <span class="support-whole">${mixedText(note)}</span>` : nothing}`,
    }),
  )}</div>`;
}
