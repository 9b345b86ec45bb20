import { html } from 'lit-html';
import { isTechErrText, readableReason } from '../shell/kit/failure-text';
import { t } from '../shell/kit/language';
import { mixedText } from '../shell/kit/mixed-text';
import { facts } from '../shell/kit/row-texts';
import { toast } from '../shell/kit/toast';
import { formatFileSize } from '../util/file-size';
import { displayMoment } from '../util/time';
import type { Delivery } from './channel';
import { STATUS_TEXTS, type SupportTicket, type TicketAttachment, type TicketStatus } from './ticket-record';

/** How the support room says what it knows of a ticket. */

const STATUS_LOOKS: Partial<Record<TicketStatus, string>> = {
  resolved: 'good',
  closed: 'muted',
  'waiting-on-user': 'warn',
};

export function channelNote() {
  return html`<p class="note note-box">${t('supChannelNote')}</p>`;
}

export function statusBadge({ status }: SupportTicket) {
  return html`<span class="status ${STATUS_LOOKS[status] ?? ''}">${t(STATUS_TEXTS[status])}</span>`;
}

export function deliveryLine({ delivery, deliveryError }: SupportTicket): string {
  if (delivery === 'confirmed') return t('supSentConfirmed');
  if (delivery === 'sent') return t('supSent');
  return notSent(delivery === 'failed' ? deliveryError : '');
}

export function fileDetails({ size, type }: Pick<TicketAttachment, 'size' | 'type'>) {
  return facts(formatFileSize(size), type);
}

/** The device's day and clock at a stored time. */
export function moment(iso: string) {
  return mixedText(displayMoment(iso));
}

/** What became of a message. */
export function tellOutcome(result: Delivery, withConfirmation = false): void {
  if (!result.ok) toast(result.error === 'not-stored' ? t('saveLocalFailed') : notSent(result.error));
  else if (withConfirmation && result.delivery === 'confirmed') toast(`${t('supSent')} — ${t('supSentConfirmed')}`);
  else toast(t('supSent'));
}

/** The platform's own words follow, unless they speak to engineers. */
function notSent(error: string): string {
  const why = isTechErrText(error) ? t('genericFailNote') : readableReason(error);
  return [t('supNotSent'), why].filter(Boolean).join(' — ');
}
